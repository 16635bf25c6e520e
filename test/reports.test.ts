import { formatTime } from '../backoffice/model/time.ts'
import { ErrorReply } from '../backoffice/reply.ts'
import { delay, expect, test } from './app.ts'

test('the bestseller ranking always matches its filters, also on later pages and after late responses', async ({
  app,
}) => {
  await app.open('/pages/report_alone/bestSellerList')
  const rows = app.screen.locator('tbody tr')
  await expect.poll(() => rows.count()).toBe(20)
  const api = 'getBestSellersGoodsInfoAlone'
  expect(app.sent(api)).toMatchObject([{ sort: '1', keyWord: '', goodsTypeId: '', isShelve: '', pageSize: '20' }])

  const release = app.holdReplies(api)
  await app.button('仅看上架商品').click()
  await expect.poll(() => rows.count()).toBe(0)
  app.office.reply(api)
  await app.screen.locator('input').fill('0ml')
  await app.button('销售数量降序').click()
  await app.page.getByText('销售金额升序').click()
  await expect.poll(() => rows.count()).toBe(20)
  release()
  await app.pause() // the late response is ignored
  await rows.last().scrollIntoViewIfNeeded()
  await expect.poll(() => rows.count()).toBeGreaterThan(20)
  expect(await rows.nth(20).locator('td').first().innerText()).toBe('21')
  expect(app.sent(api).at(-1)).toMatchObject({ keyWord: '0ml', sort: '4', isShelve: 'true', pageNum: '2' })
  for (const name of await rows.locator('.name').allTextContents()) expect(name).toContain('0ml')

  await app.button('分类').click()
  await app.text('商品分类').waitFor()
  const requestCount = app.sent(api).length
  await app.page.touchscreen.tap(20, 400) // closes the drawer: the list reloads
  const hasReloaded = () =>
    app
      .sent(api)
      .slice(requestCount)
      .some(({ goodsTypeId, pageNum }) => !goodsTypeId && pageNum === '1')
  await expect.poll(hasReloaded).toBe(true)
  await app.button('销售金额升序').click()
  await app.page.getByRole('menuitem', { name: '销售数量降序' }).waitFor()
  await app.page.goBack()
  await app.text('畅销榜').waitFor()
})

test('a trend reloads for every filter; old data is marked as outdated until the response arrives', async ({ app }) => {
  const api = 'getOrderTrendInfoDetailDock'
  await app.open('/pages/report/orderTrend', {}, { searchInfo: { branchInfo: { branchNo: '0002' } } })
  await app.text('订单总额(万元)').waitFor()
  expect(app.sent(api)).toMatchObject([{ branchNo: '', orderMan: '', dataType: '3' }])

  await app.button('全部仓库').click()
  await app.text('萧山分仓').click()
  await app.button('确定').click()
  await app.button('业务员').click()
  await app.text('陈晓燕').waitFor()
  await app.page.reload()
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
    throw new ErrorReply(400, '统计繁忙')
  })
  await app.button('订单总额').click()
  await app.toast('统计繁忙')
  await expect.poll(() => app.screen.locator('.outdated').count()).toBe(3)
  app.office.reply(api, () => ({ tradeVolume: 9999.99, orderSum: 0, dateSet: null, dataDetailList: null }))
  await app.button('重试').click()
  await expect
    .poll(() => app.screen.locator('.figures').innerText())
    .toMatch(/^订单总额\(元\)\s+9999.99\s+订单总数\s+0\s+订单人数\s+--$/)
  expect(await app.screen.getByText('暂无相关数据').count()).toBe(2)
})

test.for(['dock', 'alone'] as const)(
  'a new sale appears on the home tab, the dashboard, the board and the trend: %s',
  async (mode, { app }) => {
    const { model } = app.office
    for (const order of model.orders) if (order.time > formatTime().slice(0, 10)) order.status = 8
    const [line] = model.orders.at(-1)!.lines
    const sell = (id: number, price: number) =>
      model.orders.push({
        ...model.orders[0],
        id,
        status: 7,
        time: formatTime(),
        payments: [],
        lines: [{ ...line, num: 1, price }],
      })
    sell(1, 1200)
    await app.open(
      '/pages/home/home',
      {},
      { zqSysUserInfo: model.users.find(({ dock }) => dock === (mode === 'dock')) },
    )
    const showsFigure = (label: string, figure: string) =>
      app.screen.locator('.lead, .card', { hasText: label }).getByText(figure, { exact: true }).first().waitFor()
    await showsFigure('今日交易额(元)', '1200.00')
    await app.text('分析').click()
    await showsFigure(mode === 'dock' ? '今日销售额' : '今日实销', '￥1200.00')
    sell(2, 345)
    await app.button('营业分析').click()
    await showsFigure('今日交易额(元)', '1545.00')
    await app.button('数据详情').click()
    await showsFigure('订单总额(元)', '1545.00')
    await app.page.goBack()
    await app.button('返回').click()
    await showsFigure(mode === 'dock' ? '今日销售额' : '今日实销', '￥1545.00')
  },
)

test('the dashboard shows what the user has rights for; failed parts offer a retry and don’t look empty', async ({
  app,
}) => {
  const { office } = app
  const refuse = () => {
    throw new ErrorReply(400, '稍后再试')
  }
  office.reply('getPhonePowerInfoByUserDock', () => null)
  office.reply('getTodaySalesInfoDock', refuse)
  office.reply('getSalemanRankingAndProcurementInfo', refuse)
  office.reply('getArrearsTotalDataInfoDock', () => ({ orderNum: 0, custNoNum: 0, arrearsTotalAmount: 10000 }))
  await app.open('/pages/analysis/analysis')
  await app.text('欠款总额(元)').waitFor()
  await app.text('10000.00').waitFor()
  await app.button('库存分析').click()
  await app.toast('您没有查看库存分析的权限！')
  expect(await app.screen.getByText(/暂无|加载中/).count()).toBe(0)
  await expect.poll(() => app.screen.getByRole('button', { name: '重试' }).count()).toBe(3)
  for (const api of ['getTodaySalesInfoDock', 'getSalemanRankingAndProcurementInfo'] as const) office.reply(api)
  await app.button('重试').click()
  await app.text('今日销售额').waitFor()
  await app.text('采购花费(万元)').waitFor()

  const release = app.holdReplies('getPowerInfoByUserAlone', () => ({ goodsAnalysis: true }))
  await app.store('zqSysUserInfo', { ...(await app.stored('zqSysUserInfo')), dock: false })
  await app.page.reload()
  await app.text('加载中...').waitFor()
  release()
  await app.text('暂无权限查看').waitFor()
  await expect.poll(() => app.screen.locator('.tiles > *').allInnerTexts()).toEqual(['商品分析'])
})

test('a late response for another class level is ignored', async ({ app }) => {
  const api = 'getGoodsAnalysisInfoDock'
  app.office.reply(api, async ({ typeLevel }) => {
    if (typeLevel === '2') await delay(1500)
    return { activityGoodsNum: 0, topFiveTypeInfo: [{ typeName: `第${typeLevel}级的饮料` }], topFiveBrandInfo: null }
  })
  await app.open('/pages/report/goodsReport')
  await app.text('第1级的饮料').waitFor()
  for (const [from, to] of [
    ['一级分类', '二级分类'],
    ['二级分类', '三级分类'],
  ]) {
    await app.button(from).click()
    await app.page.getByRole('menuitem', { name: to }).click()
  }
  await app.text('第3级的饮料').waitFor()
  await app.page.waitForTimeout(1500)
  await app.text('第3级的饮料').waitFor()
  expect(app.sent(api).map(({ typeLevel }) => typeLevel)).toEqual(['1', '2', '3'])
})

test('unsalable goods are filtered by tags only after the tags are confirmed', async ({ app }) => {
  const api = 'getUnsalableGoodsInfoListAlone'
  app.office.reply('getGoodsPromoInfoListAlone', () => {
    throw new ErrorReply(400, '标签查询失败')
  })
  await app.open('/pages/report_alone/unsalableGoods')
  await app.toast('标签查询失败')
  app.office.reply('getGoodsPromoInfoListAlone')
  await app.button('滞销标签').click()
  await app.button('重试').click()
  await app.button('进口').click()
  await app.page.goBack()
  await app.button('滞销标签').click()
  await app.button('热销').click()
  await app.button('新品').click()
  await app.button('确定').click()
  await expect.poll(() => app.sent(api).length).toBe(2)
  const [first, second] = app.sent(api)
  expect(first).not.toHaveProperty('sort')
  expect(first).not.toHaveProperty('goodsPromoIdList')
  expect(second).toMatchObject({ goodsPromoIdList: ['321', '322'], goodsTypeId: '' })
})

test('sales by class: another customer reloads everything, another sorting only the rows', async ({ app }) => {
  const summary = 'getGoodsReportSummaryAlone'
  const table = 'getGoodsClassificationSalesProportionAloneList'
  const folder = '/pages/report_alone/goodsReport_alone'
  const release = app.holdReplies('getWarehouseListInfo')
  await app.open(`${folder}/goodsReport_alone`, {}, { searchInfo: { branchInfo: { id: 206 } } })
  const [first, second] = app.office.model.customers
  await app.button(first.businessName).click()
  await app.text(second.businessName).click()
  release() // the default warehouse arrives after the customer was chosen
  await app.text('汇总数据').waitFor()
  const query = { warehouseId: '201', userId: String(second.id), sortClass: '2', sortType: '2' }
  await expect.poll(() => app.sent(table)).toMatchObject([query])

  await app.button('毛利率').click()
  await expect.poll(() => app.sent(table).at(-1)).toMatchObject({ ...query, sortClass: '3' })
  await app.button('毛利率').click()
  await expect.poll(() => app.sent(table).at(-1)).toMatchObject({ ...query, sortClass: '3', sortType: '1' })
  expect(app.sent(summary)).toHaveLength(1)
  await app.button(/月.+月/).click()
  await app.button('月').click()
  await app.button('确定').click()
  await expect.poll(() => app.sent(summary).at(-1)?.startTime).toBe(`${formatTime().slice(0, 7)}-01 00:00:00`)
  await app.takeCall()
  await app.button(second.businessName).click()
  await app.button('返回').click()
  await expect.poll(() => app.sent(summary)).toHaveLength(3)
})
