import type { PickingOrder } from '../backoffice/model/pickingOrders.ts'
import { formatTime } from '../backoffice/model/time.ts'
import { ErrorReply } from '../backoffice/reply.ts'
import type { UserInfo } from '../src/store/storage'
import { type App, enterText, expect, test } from './app.ts'

const list = '/pages/pickeProcess/pickeTaskList'
const [me, colleague] = [111, 112]

/** Replaces all picking orders with new ones in these states. */
function setOrders(app: App, states: [status: number, pickerId?: number][]) {
  const { model } = app.office
  const open = model.orders.filter(({ status }) => status === 2)
  model.pickingOrders = states.map(([status, pickerId], index): PickingOrder => {
    const pickingOrder = model.pickingOrders.find(({ orderId }) => orderId === open[index].id)!
    return { ...pickingOrder, status, pickerId, time: formatTime(), isFirst: false, trip: index + 1 }
  })
  return model.pickingOrders
}

/** Company 100853 reviews picked goods, 200001 doesn't. */
async function openAs(app: App, companyId: '100853' | '200001', user: Partial<UserInfo>) {
  const picker = app.office.model.users.find(({ userName }) => userName === 'pick')!
  await app.open(list, {}, { zqSysUserInfo: { ...picker, companyId, ...user } })
  await app.text(/单号/).waitFor()
}

/** The buttons on each order of a tab. */
async function actionsOf(app: App, tab: string) {
  await app.text(new RegExp(`^${tab}\\(`)).click()
  await app.text(/单号/).waitFor()
  const cards = await app.screen.locator('.card').all()
  return Promise.all(cards.map(async (card) => (await card.getByRole('button').allTextContents()).join(' ')))
}

test('the first picker can continue an order, others can help; finished orders can only be printed', async ({
  app,
}) => {
  app.office.model.config.sortingRules = 2
  // Shown in reverse: finished, suspended, partly picked by a colleague, being picked by a colleague, unassigned, mine.
  setOrders(app, [[1, me], [1], [2, colleague], [8, colleague], [6, me], [3, colleague]])
  await openAs(app, '100853', {})
  expect(await actionsOf(app, '全部')).toEqual(['', '继续拣货', '辅助分拣', '辅助分拣', '开始拣货', '开始拣货'])
  expect(await actionsOf(app, '部拣')).toEqual(['打印 辅助分拣'])
  expect(await actionsOf(app, '暂存')).toEqual(['打印 继续拣货'])
  expect(await actionsOf(app, '已拣')).toEqual(['打印'])
})

test('a manager assigns a picker to one order, or to all loaded ones that match the search', async ({ app }) => {
  const { model } = app.office
  model.config.sortingRules = 1
  const [first, second, third] = setOrders(app, [[1], [1], [1, colleague]])
  const choose = async (name: string, message = '操作成功') => {
    await app.page.locator('.search-sheet').getByText(name).click()
    await app.page.locator('.search-sheet').getByText('确定').click()
    await app.toast(message)
  }
  await openAs(app, '200001', { isDefault: true, roleId: 11 })
  expect(await actionsOf(app, '未拣')).toEqual(['修改拣货员', '分配拣货员', '分配拣货员'])
  await app.button('修改拣货员').click()
  await choose('冯大勇')
  expect([first, second, third].map(({ pickerId }) => pickerId)).toEqual([undefined, undefined, me])

  const copies = Array.from({ length: 24 }, (_, id) => ({ ...second, id, sheetNo: `${second.sheetNo}-${id}` }))
  model.pickingOrders.push(...copies)
  await app.button('批量选择').click()
  const search = app.screen.getByPlaceholder('请输入分拣单号/客户名称/客户编号')
  await enterText(search, second.sheetNo)
  await app.text('未拣(25)').waitFor()
  await app.text('全选').click()
  app.office.reply('getSortingAddPickerInfo', () => {
    throw new ErrorReply(400, '系统繁忙')
  })
  await app.screen.locator('.bottom-bar').getByText('分配拣货员').click()
  await choose('沈国平', '系统繁忙')
  app.office.reply('getSortingAddPickerInfo')
  expect(app.sent('getSortingAddPickerInfo')[0].sortingIdList).toHaveLength(20)
  await app.screen.locator('.list-end').scrollIntoViewIfNeeded()
  await expect.poll(() => app.screen.getByText(/单号：/).count()).toBe(25)
  await choose('沈国平')
  const assigned = () => [second, ...copies].filter(({ pickerId }) => pickerId === colleague)
  await expect.poll(() => assigned().length).toBe(25)
  expect(first.pickerId).toBeUndefined()
  expect(app.sent('updateAllSortPickerInfo')).toEqual([])
})

test('picking orders can be filtered by trip', async ({ app }) => {
  setOrders(app, [[1], [1], [1]])
  await openAs(app, '100853', {})
  await app.button('筛选').click()
  await app.text('今天第2车').click()
  await app.button('确定').click()
  await app.text('未拣(1)').waitFor()
  expect(app.sent('getAllSortingInfoList').at(-1)).toMatchObject({
    dateDay: formatTime().slice(0, 10),
    trainNumber: '第2车',
  })
  await app.button('筛选').click()
  await app.button('重置').click()
  await app.button('确定').click()
  await app.text('未拣(3)').waitFor()
})
