import type { SortOrder } from '../backoffice/model/sorting.ts'
import { stamp } from '../backoffice/model/time.ts'
import type { UserInfo } from '../src/store/storage'
import { type App, expect, test } from './app.ts'

const list = '/pages/pickeProcess/pickeTaskList'
const [me, colleague] = [111, 112]

/** The orders of this month are just these, each with the state and the picker that it is given. */
function orders(app: App, states: [status: number, pickerId?: number][]) {
  const { model } = app.office
  const open = model.orders.filter(({ status }) => status === 2)
  model.sortOrders = states.map(([status, pickerId], index): SortOrder => {
    const one = model.sortOrders.find(({ orderId }) => orderId === open[index].id)!
    return { ...one, status, pickerId, time: stamp(), isFirst: false, trip: index + 1 }
  })
  return model.sortOrders
}

/** In company 100853 picked goods are reviewed, in the other one they aren't. */
async function openAs(app: App, companyId: '100853' | '200001', user: Partial<UserInfo>) {
  const picker = app.office.model.users.find(({ userName }) => userName === 'pick')!
  await app.open(list, {}, { zqSysUserInfo: { ...picker, companyId, ...user } })
  await app.text(/单号/).waitFor()
}

/** What can be done with each order of a tab. */
async function deedsOf(app: App, tab: string) {
  await app.text(new RegExp(`^${tab}\\(`)).click()
  await app.text(/单号/).waitFor()
  const cards = await app.screen.locator('.card').all()
  return Promise.all(cards.map(async (card) => (await card.getByRole('button').allTextContents()).join(' ')))
}

test('whoever comes first picks an order and may go on, others help; a done one can only be printed', async ({
  app,
}) => {
  app.office.model.config.sortingRules = 2
  // The newest stands first: done, put aside, picked in part by a colleague, being picked by him, nobody's, mine.
  orders(app, [[1, me], [1], [2, colleague], [8, colleague], [6, me], [3, colleague]])
  await openAs(app, '100853', {})
  expect(await deedsOf(app, '全部')).toEqual(['', '继续拣货', '辅助分拣', '辅助分拣', '开始拣货', '开始拣货'])
  expect(await deedsOf(app, '部拣')).toEqual(['打印 辅助分拣'])
  expect(await deedsOf(app, '暂存')).toEqual(['打印 继续拣货'])
  expect(await deedsOf(app, '已拣')).toEqual(['打印'])
})

test('a manager says who picks what: one order, those that are ticked, or all that there are', async ({ app }) => {
  const { model } = app.office
  model.config.sortingRules = 1
  const [first, second, third] = orders(app, [[1], [1], [1, colleague]])
  const choose = async (name: string) => {
    await app.page.locator('.search-sheet').getByText(name).click()
    await app.page.locator('.search-sheet').getByText('确定').click()
    await app.toast('操作成功')
  }
  await openAs(app, '200001', { isDefault: true, roleId: 11 })
  expect(await deedsOf(app, '未拣')).toEqual(['修改拣货员', '分配拣货员', '分配拣货员'])
  await app.button('修改拣货员').click()
  await choose('冯大勇')
  expect([first, second, third].map(({ pickerId }) => pickerId)).toEqual([undefined, undefined, me])

  // What the user has looked for is meant by "all", also what he hasn't scrolled to, but not what others may have to do.
  const copies = Array.from({ length: 24 }, (_, id) => ({ ...second, id, sheetNo: `${second.sheetNo}-${id}` }))
  model.sortOrders.push(...copies)
  await app.button('批量选择').click()
  const search = app.screen.getByPlaceholder('请输入分拣单号/客户名称/客户编号')
  await search.fill(second.sheetNo)
  await search.press('Enter')
  await app.text('未拣(25)').waitFor()
  await app.text('全选').click()
  await app.screen.locator('.bottom-bar').getByText('分配拣货员').click()
  await choose('沈国平')
  const pickers = () => [first, second, ...copies].map(({ pickerId }) => pickerId)
  await expect.poll(pickers).toEqual([undefined, ...Array(25).fill(colleague)])
  expect(app.sent('updateAllSortPickerInfo')).toEqual([])
})

test('the orders of one trip are picked together', async ({ app }) => {
  orders(app, [[1], [1], [1]])
  await openAs(app, '100853', {})
  await app.button('筛选').click()
  await app.text('今天第2车').click()
  await app.button('确定').click()
  await app.text('未拣(1)').waitFor()
  expect(app.sent('getAllSortingInfoList').at(-1)).toMatchObject({
    dateDay: stamp().slice(0, 10),
    trainNumber: '第2车',
  })
  await app.button('筛选').click()
  await app.button('重置').click()
  await app.button('确定').click()
  await app.text('未拣(3)').waitFor()
})
