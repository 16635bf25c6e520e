import { type SortOrder, sortOrderFor } from '../backoffice/model/sorting.ts'
import { stamp } from '../backoffice/model/time.ts'
import { Refuse } from '../backoffice/reply.ts'
import { type App, expect, test } from './app.ts'

const folder = '/pages/pickeProcess'
const picker = (app: App) => app.office.model.users.find(({ userName }) => userName === 'pick')!

/** An order of this moment, of goods that are there in plenty: 2 pieces of each, at 10. */
function newOrder(app: App, count: number): SortOrder {
  const { orders, sortOrders, goods, storageAreas } = app.office.model
  const order = { ...orders.find(({ status }) => status === 2)!, id: 29001, time: stamp(), isShortageRefunded: false }
  const plain = goods.filter(({ isSpecification, supportNegative }) => !isSpecification && !supportNegative)
  order.lines = plain.slice(0, count).map(({ id: goodsId, packs: [{ id: packId, stock }] }, index) => {
    stock[order.warehouseId] = 500
    return { id: 2900100 + index, goodsId, packId, num: 2, price: 10, isGift: false, outNum: 0 }
  })
  orders.push(order)
  const made = sortOrderFor(order, 139001, storageAreas[0].locations)
  sortOrders.push(made)
  return made
}

async function pick(app: App, count: number) {
  const order = newOrder(app, count)
  await app.open(`${folder}/pickeTaskList`, {}, { zqSysUserInfo: picker(app) })
  await app.button('开始拣货').click()
  await app.text(`未拣(${count})`).waitFor()
  return order
}

const card = (app: App, goodsName: string) => app.screen.locator('.card', { hasText: goodsName }).first()
/** Answers the question that is open. */
const confirm = (app: App) => app.page.locator('.van-dialog__confirm').click()
const boxes = (app: App) => app.screen.getByPlaceholder('输入已拣数量')

test('a picker takes fifty lines with a colleague’s help: result, variance, record and report agree', async ({ app }) => {
  await app.context.addInitScript(() => {
    speechSynthesis.speak = ({ text }) => document.documentElement.setAttribute('data-said', text)
  })
  const order = await pick(app, 50)
  const goodsOf = (index: number) => app.office.model.goods.find(({ id }) => id === order.lines[index].goodsId)!
  const nameOf = (index: number) => goodsOf(index).goodsName

  await card(app, nameOf(0)).getByText('缺货').click()
  await app.text('未拣(49)').waitFor()
  await app.text('缺货(1)').waitFor()

  // A colleague has fetched most of it by now.
  for (const line of order.lines.slice(8)) Object.assign(line, { pickedNum: 2, pickedBy: 112 })
  await card(app, nameOf(1)).getByPlaceholder('输入已拣数量').fill('9')
  await card(app, nameOf(1)).getByText('确定').click()
  await app.toast('拣货数量不能超过商品数量')
  expect(app.sent('updateSortingGoodsInfo')).toHaveLength(1)
  await card(app, nameOf(1)).getByPlaceholder('输入已拣数量').fill('1')
  await card(app, nameOf(1)).getByText('确定').click()
  await app.text('未拣(6)').waitFor()
  expect(await boxes(app).count()).toBe(6)
  await expect.poll(() => app.page.evaluate(() => document.documentElement.dataset.said)).toMatch(/^ 1\S $/)

  await app.button('扫一扫').click()
  await app.page.getByPlaceholder('条码').fill(goodsOf(2).packs[0].barcode)
  await app.page.keyboard.press('Enter')
  await app.page.getByPlaceholder('请输入拣货数量').fill('2')
  await app.button('确认分拣').click()
  await app.text('未拣(5)').waitFor()
  await card(app, nameOf(2)).waitFor() // it stays until the list is read anew

  // Typed, but not confirmed: it counts all the same, also after a visit to other screens.
  for (const index of [3, 4, 5, 6, 7]) await card(app, nameOf(index)).getByPlaceholder('输入已拣数量').fill('2')
  await app.button('加货').click()
  await app.screen.getByPlaceholder('输入商品名称/条码/货号').fill(nameOf(9))
  await app.page.keyboard.press('Enter')
  await app.button('选规格').click()
  await app.page.locator('.unit-sheet .step-input input').first().fill('3')
  await app.page.keyboard.press('Enter')
  await app.text(/共1种3件/).waitFor()
  await app.page.locator('.van-popup__close-icon:visible').click()
  await app.button('加货').click()
  await confirm(app)
  await app.text('未拣(6)').waitFor()
  await card(app, nameOf(9)).getByPlaceholder('输入已拣数量').fill('3')

  await app.button('提交').click()
  await confirm(app)
  await app.text('总共拣货100件，缺货3件').waitFor()

  await app.button('处理缺货商品').click()
  await app.text(/下单数量：103/).waitFor()
  await app.text('(缺3件)').waitFor()
  await app.text('缺货统计：2种3件').waitFor()
  await app.button('立即退款').click()
  await confirm(app)
  await app.text('暂无相关数据').waitFor()

  await app.open(`${folder}/takeNotesList`, { keyWord: order.sheetNo })
  await app.text('订单应拣：103件').waitFor()
  await app.text('缺货(3件)').waitFor()

  await app.open(`${folder}/sorteReportList`, { keyWord: order.sheetNo })
  await app.button('按拣货员统计').click()
  await app.page.getByText('按订单统计').click()
  await app.text(/计划分拣量：103件/).waitFor()
  await app.text(/实际分拣量：100件/).waitFor()
})
