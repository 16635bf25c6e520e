import { stamp } from '../backoffice/model/time.ts'
import { Refuse } from '../backoffice/reply.ts'
import { expect, test } from './app.ts'

test('a ranking is narrowed step by step; rows, ranks and later pages belong to what stands above them', async ({
  app,
}) => {
  await app.open('/pages/report_alone/bestSellerList')
  const rows = app.screen.locator('tbody tr')
  await expect.poll(() => rows.count()).toBe(20)
  const api = 'getBestSellersGoodsInfoAlone'
  expect(app.sent(api)).toMatchObject([{ sort: '1', keyWord: '', goodsTypeId: '', isShelve: '', pageSize: '20' }])

  let isLate = true
  app.office.reply(api, async (_params, _model, usual) => {
    if (isLate) await new Promise((resolve) => setTimeout(resolve, 1500))
    return usual()
  })
  await app.button('仅看上架商品').click()
  await expect.poll(() => rows.count()).toBe(0)
  isLate = false
  await app.screen.locator('input').fill('0ml')
  await app.button('销售数量降序').click()
  await app.page.getByText('销售金额升序').click()
  await expect.poll(() => rows.count()).toBe(20)
  await app.page.waitForTimeout(1600) // the first answer has come too late
  await rows.last().scrollIntoViewIfNeeded()
  await expect.poll(() => rows.count()).toBeGreaterThan(20)
  expect(await rows.nth(20).locator('td').first().innerText()).toBe('21')
  expect(app.sent(api).at(-1)).toMatchObject({ keyWord: '0ml', sort: '4', isShelve: 'true', pageNum: '2' })
  for (const name of await rows.locator('.name').allInnerTexts()) expect(name).toContain('0ml')

  await app.button('分类').click()
  await app.page.touchscreen.tap(20, 400) // beside the drawer: the same class is asked for again
  await expect.poll(() => app.sent(api).at(-1)).toMatchObject({ goodsTypeId: '', pageNum: '1' })
  await app.button('销售金额升序').click()
  await app.page.goBack()
  await app.text('畅销榜').waitFor()
})

test('a trend asks again for every choice, and what it shows is told to be old until the answer comes', async ({
  app,
}) => {
  const api = 'getOrderTrendInfoDetailDock'
  await app.open('/pages/report/orderTrend', {}, { searchInfo: { branchInfo: { branchNo: '0002' } } })
  await app.text('订单总额(万元)').waitFor()
  expect(app.sent(api)).toMatchObject([{ branchNo: '', orderMan: '', dataType: '3' }])

  await app.button('全部仓库').click()
  await app.text('萧山分仓').click()
  await app.button('确定').click()
  await app.button('业务员').click()
  await app.text('陈晓燕').click()
  await app.button('确定').click()
  await expect.poll(() => app.sent(api).at(-1)).toMatchObject({ branchNo: '0002', orderMan: '1002' })
  await app.button('萧山分仓').click()
  await app.button('重置').click()
  await app.button('确定').click()
  await app.button('全部仓库').waitFor()
  await expect.poll(() => app.sent(api).length).toBe(4)
  expect(app.sent(api).at(-1)).not.toHaveProperty('branchNo')

  app.office.reply(api, () => {
    throw new Refuse(400, '统计繁忙')
  })
  await app.button('订单总额').click()
  await app.toast('统计繁忙')
  await expect.poll(() => app.screen.locator('.outdated').count()).toBe(3)
  app.office.reply(api, () => ({ tradeVolume: 9999.99, orderSum: 0, dateSet: null, dataDetailList: null }))
  await app.button('重试').click()
  await expect
    .poll(() => app.screen.locator('.figures').innerText())
    .toMatch(/^订单总额\(元\)\s+9999.99\s+订单总数\s+0\s+订单人数\s+加载中...$/)
  expect(await app.screen.getByText('暂无相关数据').count()).toBe(2)
})

for (const dock of [true, false]) {
  test(`a new sale moves the home tab, the dashboard, the board and the trend alike (${dock ? 'connected' : 'standalone'})`, async ({
    app,
  }) => {
    const { model } = app.office
    for (const order of model.orders) if (order.time > stamp().slice(0, 10)) order.status = 8
    const [line] = model.orders.at(-1)!.lines
    const sell = (id: number, price: number) =>
      model.orders.push({
        ...model.orders[0],
        id,
        status: 7,
        time: stamp(),
        payments: [],
        lines: [{ ...line, num: 1, price }],
      })
    sell(1, 1200)
    await app.open('/pages/home/home', {}, { zqSysUserInfo: model.users.find((one) => one.dock === dock) })
    const reads = (label: string, figure: string) =>
      app.screen.locator('.lead, .card', { hasText: label }).getByText(figure, { exact: true }).first().waitFor()
    await reads('今日交易额(元)', '1200.00')
    await app.text('分析').click()
    await reads(dock ? '今日销售额' : '今日实销', '￥1200.00')
    sell(2, 345)
    await app.button('营业分析').click()
    await reads('今日交易额(元)', '1545.00')
    await app.button('数据详情').click()
    await reads('订单总额(元)', '1545.00')
    await app.page.goBack()
    await app.button('返回').click()
    await reads(dock ? '今日销售额' : '今日实销', '￥1545.00')
  })
}
