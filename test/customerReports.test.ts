import { ErrorReply } from '../backoffice/reply.ts'
import { expect, test } from './app.ts'

test('a failed reload keeps the old figures, marked as outdated, until a retry succeeds', async ({ app }) => {
  const api = 'getUserReportInfoAlone'
  await app.open('/pages/report_alone/customerSituate')
  await app.text(/^环比/).waitFor()
  const figures = () => app.screen.locator('.figures b').allInnerTexts()
  const first = await figures()
  expect(app.sent(api)).toMatchObject([{ sortByType: '1', sortType: '2', pageNum: '1' }])
  await app.button('活跃客户').click()

  app.office.reply(api, () => {
    throw new ErrorReply(400, '统计繁忙')
  })
  await app.button('排序方式').click()
  await app.page.getByText('新增客户降序').click()
  await app.toast('统计繁忙')
  expect(app.sent(api)).toHaveLength(2)
  expect(app.sent(api)[1]).toMatchObject({ sortByType: '2', sortType: '2' })
  await expect.poll(() => app.screen.locator('.outdated').count()).toBe(2)
  expect(await figures()).toEqual(first)

  app.office.reply(api, (_params, _model, defaultReply) => ({
    ...(defaultReply() as object),
    activeUserNum: 0,
    list: null,
  }))
  await app.button('重试').click()
  await app.text('暂无相关数据').waitFor()
  expect(await figures()).toEqual([first[0], '0'])
  expect(await app.screen.locator('.outdated').count()).toBe(0)
  expect(await app.button('活跃客户').getAttribute('aria-pressed')).toBe('true')
})

test.for(['/pages/report', '/pages/report_alone'] as const)(
  'the customer analysis shows the same figures as its detail reports: %s',
  async (folder, { app }) => {
    const card = (title: string) => app.screen.locator('section', { hasText: title }).first()
    const figures = (title: string) => card(title).locator('.figures').innerText()
    await app.open(`${folder}/customerRport`)
    await expect
      .poll(() => figures('客户情况'))
      .toMatch(/^新增客户\s+\d+\s+\S+%[↑↓]\s+活跃客户\s+\d+\s+\S+%[↑↓]\s+总客户数\s+300$/)
    const warnings = await figures('客户预警')
    await card('客户预警').getByText('详细数据').click()
    await app.text(/^当前共/).waitFor()
    expect(await figures('客户预警')).toBe(warnings)
    await app.button('返回').click()
    await card('客户情况').getByText('详细数据').click()
    await expect
      .poll(() => figures('客户情况'))
      .toMatch(/^新增客户\s+\d+\s+环比 \S+%[↑↓]\s+活跃客户\s+\d+\s+环比 \S+%[↑↓]$/)
  },
)

test('the repurchase report filters by new or old customers and by type; the type can be cleared', async ({ app }) => {
  const api = 'getUserRepurchaseReportInfoDock'
  const last = () => app.sent(api).at(-1)
  await app.open('/pages/report/customerRePurchase', {}, { searchInfo: { customerTypeInfo: { supTypeNo: '03' } } })
  await app.button('新老客户').click()
  await app.page.getByRole('menuitem', { name: '老客户' }).click()
  await expect.poll(last).toMatchObject({ cusType: '2', supTypeNo: '' })
  await app.button('客户类型').click()
  await app.button('返回').click()
  await app.button('客户类型').click()
  await app.text('连锁超市').click()
  await app.button('确定').click()
  await expect.poll(last).toMatchObject({ cusType: '2', supTypeNo: '02' })
  await app.button('连锁超市').click()
  await app.button('重置').click()
  await app.button('确定').click()
  await app.button('客户类型').waitFor()
  await expect.poll(last).toMatchObject({ cusType: '2', supTypeNo: '' })
  expect(app.sent(api)).toHaveLength(4)
})

test('the report of lost customers shows no figures before they have loaded', async ({ app }) => {
  const api = 'getUserWarningReportInfoDock'
  app.office.reply(api, () => {
    throw new ErrorReply(400, '统计繁忙')
  })
  await app.open('/pages/report/customerWarning')
  await app.toast('统计繁忙')
  expect(await app.screen.locator('.figures b').count()).toBe(0)
  app.office.reply(api, () => ({
    allUserSum: 3,
    lastActiveUserSumBy90Days: 2,
    list: [{ userName: '好邻居', lossDuration: 95 }],
  }))
  await app.button('90天未交易').click()
  await expect.poll(() => app.screen.locator('.figures b').allInnerTexts()).toEqual(['0', '2', '0'])
  await expect.poll(() => app.screen.locator('td').allInnerTexts()).toEqual(['好邻居\n价格等级：', '--', '95天'])
  expect(app.sent(api).map(({ type }) => type)).toEqual(['1', '2'])
})

test.for([
  {
    path: '/pages/report/customerConsumRank',
    api: 'getUserConsumptionRankingReportInfoDock',
    levelKey: 'custLevel',
    levelId: '2',
    regionKey: 'supRegionNo',
    regionId: 'R1',
  },
  {
    path: '/pages/report_alone/customerConsumRank',
    api: 'getUserConsumptionRanking',
    levelKey: 'levelId',
    levelId: '2',
    regionKey: 'regionId',
    regionId: '541',
  },
] as const)(
  'the customer ranking uses a filter only after it is confirmed: $path',
  async ({ path, api, levelKey, levelId, regionKey, regionId }, { app }) => {
    const level = '二级批发价'
    const searches = () => app.sent(api).filter(({ pageNum }) => pageNum === '1')
    const last = () => searches().at(-1)
    const region = app.office.model.regions[0].regionName
    await app.open(path)
    await app.screen.locator('input').fill('超市')
    await app.button('排序').click()
    await app.page.getByText('销售数量降序').click()
    await expect.poll(last).toMatchObject({ keyWord: '超市', sortType: '2' })
    expect(last()).not.toHaveProperty(levelKey)

    await app.button('筛选').click()
    await app.text('客户等级').click()
    await app.text(level).click()
    await app.button('确定').click()
    await app.button('确定').click()
    await expect.poll(last).toMatchObject({ keyWord: '超市', sortType: '2', [levelKey]: levelId })
    expect(last()).not.toHaveProperty(regionKey)

    await app.button('筛选').click()
    await app.text('客户区域').click()
    await app.text(region).click()
    await app.button('确定').click()
    await app.text(region).waitFor()
    await app.button('返回').click()
    await app.button('筛选').click()
    await app.text(level).waitFor()
    expect(await app.screen.getByText(region).count()).toBe(0) // it was never confirmed
    expect(searches()).toHaveLength(3)
    await app.text('客户区域').click()
    await app.text(region).click()
    await app.button('确定').click()
    await app.button('确定').click()
    await expect.poll(last).toMatchObject({ [levelKey]: levelId, [regionKey]: regionId })
    await app.button('筛选').click()
    await app.button('重置').click()
    await expect.poll(() => searches().length).toBe(5)
    expect(last()).toMatchObject({ keyWord: '超市', sortType: '2' })
    expect(last()).not.toHaveProperty(levelKey)
  },
)
