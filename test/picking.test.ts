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
const confirm = (app: App, question: string) =>
  app.page.getByRole('dialog').filter({ hasText: question }).getByText('确定', { exact: true }).click()
const unsure = '不确定操作是否已经生效'
const later = () => new Promise((done) => setTimeout(done, 500))
const boxes = (app: App) => app.screen.getByPlaceholder('输入已拣数量')

test('a picker takes fifty lines with a colleague’s help: result, variance, record and report agree', async ({
  app,
}) => {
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
  await confirm(app, '是否确定加货')
  await app.text('未拣(6)').waitFor()
  await card(app, nameOf(9)).getByPlaceholder('输入已拣数量').fill('3')

  await app.button('提交').click()
  await confirm(app, '是否确定提交?')
  await app.text('总共拣货100件，缺货3件').waitFor()

  await app.button('处理缺货商品').click()
  await app.text(/下单数量：103/).waitFor()
  await app.text('(缺3件)').waitFor()
  await app.text('缺货统计：2种3件').waitFor()
  await app.button('立即退款').click()
  await confirm(app, '是否确定确认退款？')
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

test('nothing overtakes a line: an order is submitted when all are recorded, and not when one has failed', async ({
  app,
}) => {
  const order = await pick(app, 4)
  const [first, second] = order.lines.map(({ goodsId }) => app.office.model.goods.find(({ id }) => id === goodsId)!)

  // Two quick taps mean one line, though the next one has moved up under the finger.
  const box = card(app, first.goodsName).getByText('缺货')
  await box.dblclick()
  await app.text('未拣(3)').waitFor()
  expect(app.sent('updateSortingGoodsInfo')).toHaveLength(1)

  // Refused, the box is free again, and the order stays.
  app.office.reply('updateSortingGoodsInfo', async () => {
    await later()
    throw new Refuse(500, '库存服务繁忙')
  })
  const missing = card(app, second.goodsName).getByRole('checkbox')
  await missing.click()
  await app.button('提交').click()
  await app.toast('库存服务繁忙')
  await expect.poll(() => missing.getAttribute('aria-checked')).toBe('false')
  expect(await app.page.getByText('是否确定提交?').count()).toBe(0)

  // An answer that is lost leaves no doubt: the lines are read again.
  app.office.reply('updateSortingGoodsInfo')
  await app.loseAnswer('updateSortingGoodsInfo')
  await missing.click()
  await confirm(app, unsure)
  await app.text('未拣(2)').waitFor()

  app.office.reply('updateSortingGoodsInfo', async (_params, _model, usual) => {
    await later()
    return usual()
  })
  await boxes(app).first().fill('2')
  await app.button('确定').click()
  await app.button('提交').click()
  await confirm(app, '是否确定提交?')
  await app.text('总共拣货2件，缺货6件').waitFor()
  const names = app.office.requests.map(({ name }) => name)
  expect(names.lastIndexOf('getSubmitSortingInfo')).toBeGreaterThan(names.lastIndexOf('updateSortingGoodsInfo'))
})

test('whoever has lost sight of his order is back in two taps; one that is over leads to the list', async ({ app }) => {
  const order = await pick(app, 2)
  await app.page.reload()
  await app.text('拣货任务').waitFor()
  await app.button('返回').click()
  await app.text('分拣管理').click()
  await app.text('未拣(2)').waitFor()

  await app.loseAnswer('getSubmitSortingInfo')
  await app.button('提交').click()
  await confirm(app, '是否确定提交?')
  await confirm(app, unsure)
  await app.text('拣货任务').waitFor()
  await app.text(/^已拣\(/).click()
  await app.text(`单号：${order.sheetNo}`).waitFor()
})

test('more goods come to the order once, whatever the list of them shows and the network does', async ({ app }) => {
  const order = await pick(app, 1)
  const { goods, carts } = app.office.model
  const plain = goods.filter(({ isSpecification, supportNegative }) => !isSpecification && !supportNegative)
  const chosen = plain.slice(20, 33)
  for (const { packs } of chosen) packs[0].stock[order.warehouseId] = 100
  const lines = chosen.map(({ id: goodsId, packs: [{ id: packId }] }) => {
    return { goodsId, packId, num: 2, price: 10, activityNum: 0, activityPrice: 0, donateNum: 0 }
  })
  const { sheetNo: sortingSheetNo, customerId: partnerId, warehouseId } = order
  carts.push({ type: 5, companyId: '100875', userId: 0, sortingSheetNo, partnerId, warehouseId, lines })

  await app.button('加货').click()
  await app.text('共13种26件').waitFor()
  await app.button('订货清单').click()
  const quantity = card(app, chosen[1].goodsName).locator('.step-input input')
  await quantity.fill('101')
  await quantity.press('Enter')
  await app.toast('暂无库存，无法添加')

  await app.button('删除').click()
  await confirm(app, '确定要删除')
  await app.toast('删除成功！')
  expect(app.sent('deleteAddSortBucketInfoAlone')).toMatchObject([{ sortingSheetNo }])

  await quantity.fill('3')
  await quantity.press('Enter')
  await app.toast('操作成功')

  await app.loseAnswer('addSortOrderOtherGoodsInfoList')
  await app.button('去加货').click()
  await confirm(app, unsure)
  await app.text('暂无相关数据').waitFor()
  await app.button('去加货').click()
  await app.toast('请选择加货商品')
  expect(order.lines.map(({ num }) => num)).toEqual([2, 3, ...Array(11).fill(2)])
})

test('who helps a colleague records lines for him, and leaves the end of it to him', async ({ app }) => {
  const order = newOrder(app, 2)
  Object.assign(order, { status: 2, pickerId: 112 })
  await app.open(`${folder}/pickeTaskList`, {}, { zqSysUserInfo: picker(app) })
  await app.text(/^正拣\(/).click()
  await app.button('辅助分拣').click()
  await boxes(app).first().fill('2')
  await app.button('确定').click()
  await app.text('未拣(1)').waitFor()
  expect(app.sent('updateSortingGoodsInfo')).toMatchObject([{ aidPicked: true, pickNum: 2 }])
  expect(await app.screen.getByText(/暂存|取消拣货/).count()).toBe(0)
  await app.button('提交').click()
  await confirm(app, '是否确定提交?')
  await app.text('辅助拣货成功').waitFor()
  expect(order.status).toBe(2)
  expect(order.lines.map(({ pickedBy }) => pickedBy).sort()).toEqual([111, undefined])
})
