import { expect, test } from './app.ts'

const modes = {
  dock: {
    folder: '/pages/order/sortList',
    lists: ['getSortingGoodsInfoDock', 'getSortingGoodsInfoByOrderDock', 'getSortingGoodsInfoByIntelligence'],
    exports: 'exportSortingGoodsInfoDock',
    purchase: 'addSortingGoodsToPurchaseOrderDock',
    filter: { branchNo: '0001', businessCode: '1002' },
    exported: {},
    region: { regionNo: 'R1' },
    kind: 'fromType',
  },
  alone: {
    folder: '/pages/order/sortList_alone',
    lists: ['getSortingGoodsInfoAlone', 'getSortingGoodsInfoByOrderAlone', 'getSortingGoodsInfoByIntelligentAlone'],
    exports: 'exportSortingGoodsInfoAlone',
    purchase: 'addSortingGoodsToOrderPurchaseAlone',
    filter: { warehouseId: '201', searchSysUserId: '102' },
    exported: { searchUserId: '102' },
    region: { regionId: '541' },
    kind: 'sortingType',
  },
} as const

test.for(Object.values(modes))(
  'sales statistics are filtered, exported and turned into a purchase as shown: $folder',
  async (mode, { app }) => {
    const [hub, orders, goods] = mode.lists
    const choose = async (control: string, choice: string) => {
      await app.button(control).click()
      await app.text(choice).click()
      await app.button('确定').click()
    }
    // Two orders match the filters below.
    const { model } = app.office
    const [first, second] = model.orders.filter(({ status }) => status === 7).slice(-2)
    for (const order of [first, second]) Object.assign(order, { warehouseId: 201, salesmanId: 102 })
    const customer = model.customers.find(({ id }) => id === first.customerId)!
    customer.regionId = 541

    await app.open(`${mode.folder}/salesGoodStatic`)
    await choose('全部仓库', '总仓')
    await choose('业务员', '陈晓燕')
    await expect.poll(() => app.sent(hub).at(-1)).toMatchObject({ ...mode.filter, pageNum: '1', pageSize: '20' })
    const { startTime, endTime } = app.sent(hub).at(-1)!

    await app.button('单据分拣').click()
    await choose('客户区域', model.regions[0].regionName)
    await expect
      .poll(() => app.sent(orders).at(-1))
      .toMatchObject({ ...mode.filter, ...mode.region, startTime, endTime, keyWord: '' })

    // The export includes the typed search text, so the list is searched first.
    await app.screen.getByPlaceholder('请输入单据编号').fill(first.sheetNo)
    const opened = app.context.waitForEvent('page')
    await app.button('导出').click()
    const file = await opened
    const soldNames = first.lines.map(({ goodsId }) => model.goods.find(({ id }) => id === goodsId)!.goodsName)
    expect(await file.locator('body').innerText()).toContain(soldNames[0])
    await file.close()
    const query = { ...mode.filter, ...mode.region, startTime, endTime, keyWord: first.sheetNo }
    expect(app.sent(orders).at(-1)).toMatchObject(query)
    expect(app.sent(mode.exports)).toMatchObject([{ ...query, ...mode.exported, [mode.kind]: '2' }])

    const { length } = model.purchases
    await app.loseAnswer(mode.purchase)
    await app.button('生成采购单').click()
    await app.page.getByText('是否确定生成采购单?').waitFor()
    await app.button('确定').dblclick()
    await app.page.getByText('请先到“采购订货”中核对').waitFor()
    await app.button('确定').click()
    expect(app.sent(mode.purchase)).toMatchObject([{ ...query, [mode.kind]: '2' }])
    const purchasedLines = model.purchases.slice(length).flatMap(({ lines }) => lines)
    expect(purchasedLines.map(({ packId }) => packId).sort()).toEqual(
      [...new Set(first.lines.map(({ packId }) => packId))].sort(),
    )

    // The other statistics start without a region and keep the other filters.
    await app.page.goBack()
    await app.button('总仓').waitFor()
    await app.button('智能分拣').click()
    await app.button('选择分类').click()
    await app.page.locator('.drawer').getByText('促销赠品', { exact: true }).click()
    await app.button('确定').click()
    const classId = String(model.classes.find(({ name }) => name === '促销赠品')!.id)
    await expect.poll(() => app.sent(goods).at(-1)).toMatchObject({ ...mode.filter, goodsTypeId: classId, keyWord: '' })
  },
)

test('the region filter is kept for the next customer statistics; an empty result isn’t exported', async ({ app }) => {
  const { regions } = app.office.model
  await app.open('/pages/order/sortList_alone/salesGoodStatic')
  await app.button('客户分拣').click()
  await app.button('客户区域').click()
  await app.text(regions[0].regionName).click()
  await app.button('确定').click()
  await app.button(regions[0].regionName).waitFor()
  await app.page.goBack()
  await app.button('客户分拣').click()
  await app.button(regions[0].regionName).waitFor()
  await expect.poll(() => app.sent('getSortingGoodsInfoByUserAlone').at(-1)).toMatchObject({ regionId: '541' })

  await app.button('导出').waitFor()
  await app.screen.getByPlaceholder('输入商户名称').fill('没有这家店')
  await app.button('导出').click()
  await app.text('暂无相关数据').waitFor()
  expect(app.sent('exportSortingGoodsInfoAlone')).toEqual([])
})
