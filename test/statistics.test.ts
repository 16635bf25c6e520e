import { expect, test } from './app.ts'

test('each type of purchase statistics has its own sorting and filter; a new period counts once confirmed', async ({
  app,
}) => {
  const api = 'getMobileAdminPurchaseAndSalesStatisticsAlone'
  const summary = 'getMobileAdminPurchaseAndSalesStatisticsSummaryAlone'
  const last = () => app.sent(summary).at(-1)
  const choose = async (from: string, to: string) => {
    await app.button(from).click()
    await app.page.getByRole('menuitem', { name: to, exact: true }).click()
  }
  await app.open('/pages/report_alone/purchaseAndSalesStatistics')
  await app.text('未付金额(元)').waitFor()
  const defaults = { selectType: '1', sortType: '1', dateType: '1', supplierId: '' }
  await expect.poll(() => app.sent(summary)).toMatchObject([defaults])
  await expect.poll(() => app.sent(api)[0]).toMatchObject(defaults)

  await app.button('筛选').click()
  await app.text('供应商').click()
  await app.text('禾香源米业').click()
  await app.button('确定').click()
  await app.button('返回').click()
  await app.button('筛选').click()
  await app.text('禾香源米业').waitFor() // kept, although it was never confirmed
  expect(app.sent(summary)).toHaveLength(1)
  await app.button('确定').click()
  await expect.poll(last).toMatchObject({ supplierId: '302' })

  await choose('进货金额排序', '未付金额排序')
  await expect.poll(last).toMatchObject({ sortType: '2', supplierId: '302' })
  await choose('按供应商', '按商品')
  await expect.poll(last).toMatchObject({ selectType: '2', sortType: '1', goodsTypeId: '', goodsId: '' })
  expect(last()).not.toHaveProperty('supplierId')
  expect(await app.screen.getByText(/未付/).count()).toBe(0)
  await app.button('筛选').click()
  expect(await app.screen.locator('.van-cell').allInnerTexts()).toEqual([
    '商品分类',
    '商品标签',
    '商品品牌',
    '选择商品',
  ])
  await app.button('返回').click()

  await choose('本月', '自定义')
  const wheel = app.page.locator('.van-picker:visible')
  await wheel.getByText('确定').click()
  await app.page.locator('.date-pick').getByText('确定').click()
  await app.toast('请选择时间')
  await app.button('结束时间').click()
  await wheel.getByText('取消').click()
  await app.button('本月').waitFor()
  const requestCount = app.sent(summary).length
  await choose('本月', '自定义')
  await app.button('结束时间').click()
  await wheel.getByText('确定').click()
  expect(app.sent(summary)).toHaveLength(requestCount)
  await app.page.locator('.date-pick').getByText('确定').click()
  await expect.poll(last).toMatchObject({ dateType: '5', endTime: expect.stringMatching(/^\d{4}-\d\d-\d\d 23:59:59$/) })
  await choose('自定义', '近七天')
  await expect.poll(last).toMatchObject({ dateType: '3' })
  expect(last()).not.toHaveProperty('startTime')
})

test('delivery statistics match the dashboard, whether grouped by salesman, customer or order', async ({ app }) => {
  const { model } = app.office
  for (const order of model.outbounds) order.status = 3
  Object.assign(model.outbounds.at(-1)!, { status: 5, time: new Date().toLocaleString('sv') })
  await app.open('/pages/analysis/analysis', {}, { zqSysUserInfo: model.users.find(({ dock }) => !dock) })
  const figure = app.screen.locator('.figures > div', { hasText: '配送金额' }).first().locator('b')
  await expect.poll(() => figure.innerText()).toMatch(/￥[1-9]/)
  const amount = (await figure.innerText()).slice(1)
  await app.text('配送统计').click()
  await app.text(amount).waitFor()
  for (const [from, to] of [
    ['按业务员', '按客户'],
    ['按客户', '按单'],
  ]) {
    await app.text(`￥${amount}`).waitFor()
    await app.button(from).click()
    await app.page.getByRole('menuitem', { name: to, exact: true }).click()
  }
  await app.text(new RegExp(model.outbounds.at(-1)!.sheetNo)).waitFor()
  await app.text(`￥${amount}`).waitFor()
  await app.button('返回').click()
  await app.text('报表中心').waitFor()
})
