import { expect, test } from './app.ts'

test('the stock report applies its filters to rows and totals, and reloads after a warehouse was chosen', async ({
  app,
}) => {
  const api = 'getStockAnalysisInfoList'
  const summary = 'getStockAnalysisSumDataInfo'
  const searches = () => app.sent(api).filter(({ pageNum }) => pageNum === '1')
  const goods = app.screen.locator('article').first()
  await app.open('/pages/report/stockAnalysis', {}, { searchInfo: { branchInfo: { branchNo: '0003' } } })
  await goods.click()
  await app.text('库存详情').waitFor()
  await app.button('返回').click()
  await app.button('上架状态').click()
  await app.page.getByRole('menuitem', { name: '上架', exact: true }).click()
  await expect.poll(() => app.sent(summary).length).toBe(2)
  await expect
    .poll(searches)
    .toMatchObject([{ branchNo: '0001', keyWord: '', goodsTypeId: '', sort: '' }, { isShelve: '1' }])
  expect(searches()[0]).not.toHaveProperty('isShelve')

  await app.button('总仓库').click()
  await app.text('萧山分仓').click()
  await app.button('确定').click()
  await app.screen.locator('input').fill('饮用')
  await app.button('排序').click()
  await app.page.getByText('实际库存升序').click()
  const query = { branchNo: '0002', keyWord: '饮用', isShelve: '1', sort: '2' }
  await expect.poll(() => app.sent(summary).at(-1)).toMatchObject(query)
  await expect.poll(() => searches().at(-1)).toMatchObject(query)

  await goods.click()
  await app.text('库存详情').waitFor()
  await app.button('返回').click()
  await expect.poll(() => searches().length).toBe(5)
  await app.takeCall()
  await app.button('萧山分仓').click()
  await app.button('重置').click()
  await app.button('确定').click()
  await app.button('总仓库').waitFor()
  await expect.poll(() => searches().at(-1)).toMatchObject({ branchNo: '0001' })
  await expect.poll(() => app.sent(summary).length).toBe(6)
  expect(searches()).toHaveLength(6)
})

test.for([
  [
    '/pages/report/stockAnalysisDetail',
    'getGoodsStockDetailInfoDock',
    { total: 'totalStockQty', warehouse: 'branchName', stock: 'stockQty' },
    ['0', '1.00', '实际库存：0', '实际库存：0'],
  ],
  [
    '/pages/report_alone/stockAnalysisDetail',
    'getStockGoodsDetailInfoAlone',
    { total: 'totalStockNum', warehouse: 'warehouseName', stock: 'stockNum' },
    ['0', '--', '1.00', '实际库存：-5 可用库存：0', '实际库存：0 可用库存：0'],
  ],
] as const)(
  'missing stock is shown as 0; only standalone companies see negative stock: %s',
  async ([path, api, names, shown], { app }) => {
    app.office.reply(api, () => ({
      [names.total]: 0,
      totalCostAmount: 10000.01,
      list: [
        { [names.warehouse]: '总仓', [names.stock]: -5, unitCost: '2.5', subtotalCost: -12.5 },
        { [names.warehouse]: '冷链仓' },
      ],
    }))
    await app.open(path, { goodsName: '纯牛奶' })
    await app.text('库存成本(万元)').waitFor()
    const texts = [...(await app.screen.locator('.figures b').allInnerTexts())]
    for (const text of await app.screen.locator('article > p:nth-child(2)').allInnerTexts()) {
      texts.push(text.trim().replace(/\s+/g, ' '))
    }
    expect(texts).toEqual(shown)
    expect(await app.screen.locator('article > p:nth-child(3)').allInnerTexts()).toEqual([
      expect.stringMatching(/单件成本：￥2.50\s*成本小计：￥0$/),
      expect.stringMatching(/单件成本：￥0\s*成本小计：￥0$/),
    ])
  },
)
