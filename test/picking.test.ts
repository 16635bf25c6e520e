import { type PickingOrder, pickingOrderFor } from '../backoffice/model/pickingOrders.ts'
import { formatTime } from '../backoffice/model/time.ts'
import { ErrorReply } from '../backoffice/reply.ts'
import { type App, delay, enterText, expect, lostResponse, test } from './app.ts'

const folder = '/pages/pickeProcess'
const picker = (app: App) => app.office.model.users.find(({ userName }) => userName === 'pick')!

/** Creates an order to be picked: 2 pieces of each product at a price of 10, with plenty in stock. */
function newOrder(app: App, count: number): PickingOrder {
  const { orders, pickingOrders, goods } = app.office.model
  const order = {
    ...orders.find(({ status }) => status === 2)!,
    id: 29001,
    time: formatTime(),
    refunded: 0,
  }
  const plain = goods.filter(({ isSpecification, supportNegative }) => !isSpecification && !supportNegative)
  order.lines = plain.slice(0, count).map(({ id: goodsId, packs: [{ id: packId, stock }] }, index) => {
    stock[order.warehouseId] = 500
    return { id: 2900100 + index, goodsId, packId, num: 2, price: 10, isGift: false, outNum: 0 }
  })
  orders.push(order)
  const pickingOrder = pickingOrderFor(order, 139001)
  pickingOrders.push(pickingOrder)
  return pickingOrder
}

async function startPicking(app: App, count: number) {
  const order = newOrder(app, count)
  await app.open(`${folder}/pickeTaskList`, {}, { zqSysUserInfo: picker(app) })
  await app.button('开始拣货').click()
  await app.text(`未拣(${count})`).waitFor()
  return order
}

const card = (app: App, goodsName: string) => app.screen.locator('.card', { hasText: goodsName }).first()
const quantityInputs = (app: App) => app.screen.getByPlaceholder('输入已拣数量')

test('after picking 50 lines with a colleague, the result, shortages, record and report agree', async ({ app }) => {
  await app.context.addInitScript(() => {
    speechSynthesis.speak = ({ text }) => document.documentElement.setAttribute('data-said', text)
  })
  const order = await startPicking(app, 50)
  const goodsOf = (index: number) => app.office.model.goods.find(({ id }) => id === order.lines[index].goodsId)!
  const nameOf = (index: number) => goodsOf(index).goodsName
  Object.assign(goodsOf(9), { lessFlag: 1, lessLimit: 1 })

  await card(app, nameOf(0)).getByText('缺货').click()
  await app.text('未拣(49)').waitFor()
  await app.text('缺货(1)').waitFor()

  // A colleague has picked most lines in the meantime.
  for (const line of order.lines.slice(8)) Object.assign(line, { pickedNum: 2, pickedBy: 112 })
  await card(app, nameOf(1)).getByPlaceholder('输入已拣数量').fill('9')
  await card(app, nameOf(1)).getByText('确定').click()
  await app.toast('拣货数量不能超过商品数量')
  expect(app.sent('updateSortingGoodsInfo')).toHaveLength(1)
  await card(app, nameOf(1)).getByPlaceholder('输入已拣数量').fill('1')
  await card(app, nameOf(1)).getByText('确定').click()
  await app.text('未拣(6)').waitFor()
  expect(await quantityInputs(app).count()).toBe(6)
  await expect.poll(() => app.page.evaluate(() => document.documentElement.dataset.said)).toMatch(/^ 1\S $/)

  await app.scan(goodsOf(2).packs[0].barcode, '扫一扫')
  await app.page.getByPlaceholder('请输入拣货数量').fill('2')
  await app.button('确认分拣').click()
  await app.text('未拣(5)').waitFor()
  await card(app, nameOf(2)).waitFor() // stays until the list reloads

  // Typed quantities count without confirmation, even after opening other screens.
  for (const index of [3, 4, 5, 6, 7]) await card(app, nameOf(index)).getByPlaceholder('输入已拣数量').fill('2')
  await app.button('加货').click()
  await app.searchGoods(nameOf(9))
  await app.button('选规格').click()
  await app.page.locator('.unit-sheet .step-input input').first().fill('3')
  await app.page.keyboard.press('Enter')
  await app.text(/共1种3件/).waitFor()
  await app.page.locator('.van-popup__close-icon:visible').click()
  await app.button('加货').click()
  await app.answer('是否确定加货')
  await app.text('未拣(6)').waitFor()
  await card(app, nameOf(9)).getByPlaceholder('输入已拣数量').fill('3')

  await app.button('提交').click()
  await app.answer('是否确定提交?')
  await app.text('总共拣货100件，缺货3件').waitFor()

  await app.button('处理缺货商品').click()
  await app.text(/下单数量：103/).waitFor()
  await app.text('(缺3件)').waitFor()
  await app.text('缺货统计：2种3件').waitFor()
  await app.button('立即退款').click()
  await app.answer('是否确定确认退款？')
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

test('an order is submitted only after all its lines are saved, and not if one has failed', async ({ app }) => {
  const order = await startPicking(app, 4)
  const [first, second] = order.lines.map(({ goodsId }) => app.office.model.goods.find(({ id }) => id === goodsId)!)

  // A double tap changes only one line, although the next one moves up under the finger.
  await card(app, first.goodsName).getByText('缺货').dblclick()
  await app.text('未拣(3)').waitFor()
  expect(app.sent('updateSortingGoodsInfo')).toHaveLength(1)

  // After a refusal the checkbox is cleared and the order isn't submitted.
  const refuse = app.holdReplies('updateSortingGoodsInfo', () => {
    throw new ErrorReply(500, '库存服务繁忙')
  })
  const missing = card(app, second.goodsName).getByRole('checkbox')
  await missing.click()
  await app.button('提交').click()
  refuse()
  await app.toast('库存服务繁忙')
  await expect.poll(() => missing.getAttribute('aria-checked')).toBe('false')
  expect(await app.page.getByText('是否确定提交?').count()).toBe(0)

  // After a lost response the lines reload. The message waits until the user has stopped typing.
  const release = app.holdReplies('updateSortingGoodsInfo')
  await app.loseAnswer('updateSortingGoodsInfo')
  await missing.click()
  const quantity = quantityInputs(app).last()
  await quantity.focus()
  await app.page.evaluate(() => {
    const now = performance.now()
    performance.now = () => now
  })
  await app.page.keyboard.type('1')
  release()
  await app.text('未拣(2)').waitFor()
  await app.page.keyboard.type('1')
  expect(await quantity.inputValue()).toBe('11')
  await quantity.fill('')
  await app.page.evaluate(() => delete (performance as Partial<Performance>).now)
  await app.answer(lostResponse)

  app.office.reply('updateSortingGoodsInfo', async (_params, _model, defaultReply) => {
    await delay(500)
    return defaultReply()
  })
  await quantityInputs(app).first().fill('2')
  await app.button('确定').click()
  await app.button('提交').click()
  await app.answer('是否确定提交?')
  await app.text('总共拣货2件，缺货6件').waitFor()
  const names = app.office.requests.map(({ name }) => name)
  expect(names.lastIndexOf('getSubmitSortingInfo')).toBeGreaterThan(names.lastIndexOf('updateSortingGoodsInfo'))
})

test('an order is submitted with the quantities that its lines show', async ({ app }) => {
  const order = await startPicking(app, 3)
  const goods = order.lines.map(({ goodsId }) => app.office.model.goods.find(({ id }) => id === goodsId)!)
  const [first, second, third] = goods.map(({ goodsName }) => card(app, goodsName))

  // The first quantity gets no response. The service processes it only after the corrected one.
  await app.loseAnswer('updateSortingGoodsInfo', false)
  await enterText(first.getByRole('textbox'), '2')
  await app.answer(lostResponse)
  await app.loaded()

  // While a quantity is being saved, the line can't be marked as out of stock.
  const release = app.holdReplies('updateSortingGoodsInfo')
  await enterText(first.getByRole('textbox'), '1')
  await first.getByText('缺货').click()
  expect(await first.getByRole('textbox').isDisabled()).toBe(true)
  release()
  await app.text('未拣(2)').waitFor()

  // A scanned line is corrected, and a colleague is faster with another one.
  await app.handScan(goods[1].packs[0].barcode)
  await enterText(app.page.getByPlaceholder('请输入拣货数量'), '2')
  await app.text('未拣(1)').waitFor()
  await second.getByRole('textbox').fill('1')
  await third.getByRole('textbox').fill('2')
  Object.assign(order.lines[0], { pickedNum: 2 })
  Object.assign(order.lines[2], { pickedNum: 1, pickedBy: 112 })
  await app.button('提交').click()
  await app.answer('是否确定提交?')
  await app.page.getByText(`${goods[0].goodsName}：已有拣货记录：2`).waitFor()
  await app.answer(`${goods[2].goodsName}：已有拣货记录：1`)
  await app.button('提交').click()
  await app.answer('是否确定提交?')
  await app.text('总共拣货4件，缺货2件').waitFor()
  expect(order.lines.map(({ pickedNum }) => pickedNum)).toEqual([2, 1, 1])
})

test('goods whose code is read twice, or while others are being counted, get their own quantity', async ({ app }) => {
  const order = await startPicking(app, 2)
  const [first, second] = order.lines.map(({ goodsId }) => app.office.model.goods.find(({ id }) => id === goodsId)!)
  const release = app.holdReplies('scanSortingGoodsInfo')
  for (const { packs } of [first, first, second]) await app.handScan(packs[0].barcode)
  release()
  const sheet = app.page.locator('.van-action-sheet', { hasText: '确认分拣' })
  await expect.poll(() => app.page.evaluate('document.activeElement.inputMode')).toBe('decimal')
  await app.handScan(second.packs[0].barcode)
  await app.page.keyboard.type('1') // for the second goods
  expect(await sheet.locator('input').inputValue()).toBe('')
  for (const [{ goodsName }, quantity] of [
    [first, '2'],
    [second, '1'],
  ] as const) {
    await sheet.getByText(goodsName).waitFor()
    await app.pause()
    await enterText(sheet.getByPlaceholder('请输入拣货数量'), quantity)
  }
  await expect.poll(() => order.lines.map(({ pickedNum }) => pickedNum)).toEqual([2, 1])
})

test('picking goes on after a reload of the app, and can be reopened from the menu until it is submitted', async ({
  app,
}) => {
  const order = await startPicking(app, 2)
  order.lines[0].num = 1.125 // weighed goods
  await app.takeCall()
  await app.text(/^1\.125/).waitFor()
  await quantityInputs(app).first().fill('1.125')
  await app.page.reload()
  await expect.poll(() => quantityInputs(app).first().inputValue()).toBe('1.125')
  await app.button('返回').click()

  // Nothing is submitted before the user has seen the lines.
  app.office.reply('getOpenSortGoodsInfoList', () => {
    throw new ErrorReply(400, '系统繁忙')
  })
  await app.text('分拣管理').click()
  await app.button('重试').waitFor()
  app.office.reply('getOpenSortGoodsInfoList')
  await app.button('提交').click()
  await app.answer('是否确定提交?')
  await expect.poll(() => quantityInputs(app).first().inputValue()).toBe('1.125')

  await app.loseAnswer('getSubmitSortingInfo')
  await app.button('提交').click()
  await app.answer('是否确定提交?')
  await app.answer(lostResponse)
  await app.text('拣货任务').waitFor()
  await app.text(/^已拣\(/).click()
  await app.text(`单号：${order.sheetNo}`).waitFor()
  expect(order.lines.map(({ pickedNum }) => pickedNum)).toEqual([1.125, 0])
})

test('extra goods are added to a picking order only once, even if the response is lost', async ({ app }) => {
  const order = await startPicking(app, 1)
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
  await enterText(quantity, '101')
  await app.toast('暂无库存，无法添加')

  await app.button('删除').click()
  await app.answer('确定要删除')
  await app.toast('删除成功！')
  expect(app.sent('deleteAddSortBucketInfoAlone')).toMatchObject([{ sortingSheetNo }])

  await enterText(quantity, '3')
  await app.toast('操作成功')

  await app.loseAnswer('addSortOrderOtherGoodsInfoList')
  await app.button('去加货').click()
  await app.answer(lostResponse)
  await app.text('暂无相关数据').waitFor()
  await app.button('去加货').click()
  await app.toast('请选择加货商品')
  expect(order.lines.map(({ num }) => num)).toEqual([2, 3, ...Array(11).fill(2)])
})

test('helpers can pick lines of a colleague’s order, but don’t finish it', async ({ app }) => {
  const order = newOrder(app, 2)
  Object.assign(order, { status: 2, pickerId: 112 })
  await app.open(`${folder}/pickeTaskList`, {}, { zqSysUserInfo: picker(app) })
  await app.text(/^正拣\(/).click()
  await app.button('辅助分拣').click()
  await quantityInputs(app).first().fill('2')
  await app.button('确定').click()
  await app.text('未拣(1)').waitFor()
  expect(app.sent('updateSortingGoodsInfo')).toMatchObject([{ aidPicked: true, pickNum: 2 }])
  expect(await app.screen.getByText(/暂存|取消拣货/).count()).toBe(0)
  await app.button('提交').click()
  await app.answer('是否确定提交?')
  await app.text('辅助拣货成功').waitFor()
  expect(order.status).toBe(2)
  expect(order.lines.map(({ pickedBy }) => pickedBy).sort()).toEqual([111, undefined])
})
