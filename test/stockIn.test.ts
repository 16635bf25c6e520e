import type { Locator } from 'playwright-core'
import { type App, enterText, expect, lostResponse, placeOn, tapTwice, test } from './app.ts'

const folder = '/pages/order/orderList_alone'

/**
 * Prepares a purchase with 10 of each of three goods. `arrived` returns how much of each has been added to the stock.
 */
function preparePurchase({ office }: App) {
  const purchase = office.model.purchases.find(({ status, lines }) => status === 2 && lines.length > 2)!
  purchase.lines = purchase.lines.slice(0, 3).map((line) => ({ ...line, num: 10, price: 2.5, inNum: 0 }))
  const stock = () =>
    purchase.lines.map(({ goodsId, packId }) => {
      const { packs, isSpecification } = office.model.goods.find(({ id }) => id === goodsId)!
      const pack = packs.find(({ id }) => id === packId)!
      return (isSpecification ? pack : packs[0]).stock[purchase.warehouseId] / pack.factor
    })
  const before = stock()
  return { purchase, arrived: () => stock().map((num, index) => Number((num - before[index]).toFixed(3))) }
}

/** Removes what blocks taps before a sheet has slid away, as if the slide took longer. */
function endEarlyShields() {
  const remove = () => {
    if (!document.querySelector('.van-popup-slide-bottom-leave-active')) return
    for (const shield of document.querySelectorAll('.shield')) shield.remove()
  }
  new MutationObserver(remove).observe(document.body, { subtree: true, childList: true })
}

async function tapButtonTwice(button: Locator, interval: number, effect: Locator, state?: 'hidden') {
  await tapTwice(button.page(), await placeOn(button), interval, () => effect.waitFor({ state }))
}

const quantityInputs = (app: App) => app.screen.locator('.step-input input')

test('a purchase is received in two parts, and nothing is booked twice', async ({ app }) => {
  const { purchase, arrived } = preparePurchase(app)
  await app.open(`${folder}/inWarehouse`, { sheetNo: purchase.sheetNo })
  await enterText(quantityInputs(app).nth(0), '4')
  await quantityInputs(app).nth(1).fill('12')
  await app.button('入库').click() // only shows that the quantity was too high
  await app.toast('数量不能大于采购数量')
  await enterText(quantityInputs(app).nth(2), '')
  await app.text('经办人').click()
  const { id, name } = app.office.model.staff[1]
  await app.text(name).click()
  await app.button('确定').click()

  await app.loseAnswer('addInWarehouseOrderFromPurchaseAlone')
  await app.button('入库').click()
  await app.button('确定').click()
  await app.page.getByText(lostResponse).waitFor()
  await app.button('确定').click()
  await app.button('继续入库').waitFor()
  expect(await quantityInputs(app).evaluateAll((list) => list.map((box) => (box as HTMLInputElement).value))).toEqual([
    '6',
    '',
  ])
  const [{ agentId, goodsInfoList }] = app.sent('addInWarehouseOrderFromPurchaseAlone')
  expect(agentId).toBe(String(id))
  expect(goodsInfoList.map(({ entryNum, subAmount }: Record<string, string>) => [entryNum, subAmount])).toEqual([
    ['4', '10.00'],
    ['10', '25.00'],
  ])
  expect(arrived()).toEqual([4, 10, 0])

  await enterText(quantityInputs(app).nth(1), '10')
  await app.button('继续入库').click()
  await app.button('确定').click()
  await expect.poll(() => app.page.url()).toContain('/pages/home/home')
  expect(arrived()).toEqual([10, 10, 10])
  expect(purchase.status).toBe(4)
})

test('goods that a colleague has received in the meantime are not received again', async ({ app }) => {
  const { purchase } = preparePurchase(app)
  await app.open(`${folder}/inWarehouse`, { sheetNo: purchase.sheetNo })
  await quantityInputs(app).first().waitFor()
  purchase.lines[0].inNum = 6
  await app.button('入库').click()
  await app.button('确定').click()
  await app.toast('采购单已有变化，请核对后再入库')
  expect(await quantityInputs(app).first().inputValue()).toBe('4')
  expect(app.sent('addInWarehouseOrderFromPurchaseAlone')).toEqual([])
})

test('a purchase is checked line by line and booked with the counted quantities', async ({ app }) => {
  const { purchase, arrived } = preparePurchase(app)
  await app.open(`${folder}/checkInWarehouse`, { sheetNo: purchase.sheetNo })
  await app.text('待入(3)').waitFor()
  const release = app.holdReplies('confirmCheckedPurchaseOrderChildAlone')
  const confirm = app.screen.getByRole('button', { name: '确认' }).nth(1)
  await quantityInputs(app).nth(1).fill('99')
  await confirm.dispatchEvent('click') // the input keeps the focus, as on some phones
  await app.toast('数量不能大于采购数量') // the quantity is corrected and has to be confirmed again
  await app.pause()
  expect(app.sent('confirmCheckedPurchaseOrderChildAlone')).toEqual([])
  await confirm.click()
  await quantityInputs(app).first().click() // the other lines can be edited in the meantime
  await enterText(quantityInputs(app).nth(0), '7')
  release()
  await app.text('待入(2)').waitFor()
  expect(await quantityInputs(app).first().inputValue()).toBe('7')

  const { goodsName } = app.office.model.goods.find(({ id }) => id === purchase.lines[1].goodsId)!
  await enterText(app.screen.getByPlaceholder('输入商品名称/货号/条形码'), goodsName) // the counts leave out other goods
  await app.text('全部(1)').waitFor()
  await app.button('提交').click()
  await app.page.getByText('目前验货进度为1/3，还有2种商品未完成入库，请检查。').waitFor()
  await app.button('继续入库').click()
  await app.button('一键入库').click()
  await app.page.getByRole('dialog').getByRole('button', { name: '确认' }).click()
  await app.text('待入(0)').waitFor()

  await app.text('差异(1)').click()
  await app.text(/^已入：7/).waitFor()
  await app.button('重新入库').click()
  await quantityInputs(app).last().fill('8')
  await app.page.locator('.van-action-sheet').getByRole('button', { name: '确认' }).click()
  await app.text(/^已入：8/).waitFor()

  await app.text('待入(0)').click() // shows no counted lines
  await app.loaded()
  purchase.lines[0].checkedNum = 9 // by a colleague, or by an earlier request that arrives late
  await tapButtonTwice(app.button('提交'), 350, app.page.getByText('验收数量已有变化，请核对后再提交'))
  await app.text(/^已入：9/).waitFor()
  await app.button('提交').click()
  await app.text('采购订货单提交成功').waitFor()
  await app.text('差异金额：-2.50元').waitFor()
  expect(arrived()).toEqual([9, 10, 10])
  await app.page.goBack()
  await expect.poll(() => app.page.url()).toContain('/pages/home/home')
})

test('a double tap affects neither the next line, a confirmed count nor buttons below a sheet', async ({ app }) => {
  const { purchase } = preparePurchase(app)
  await app.open(`${folder}/checkInWarehouse`, { sheetNo: purchase.sheetNo })
  await tapButtonTwice(app.button('确认'), 500, app.text('待入(2)'))
  await app.text('待入(2)').waitFor()

  await app.text('已入(1)').tap()
  const sheet = app.page.locator('.van-action-sheet')
  await tapButtonTwice(app.button('重新入库'), 100, sheet)
  await tapButtonTwice(sheet.getByRole('button', { name: '取消' }), 500, sheet, 'hidden')
  await app.text('已入(1)').waitFor()
  expect(app.sent('cancelCheckedPurchaseOrderAlone')).toEqual([])

  await app.pause()
  await app.button('重新入库').tap()
  const confirm = sheet.getByRole('button', { name: '确认' })
  const place = await placeOn(confirm)
  const release = app.holdReplies('confirmCheckedPurchaseOrderChildAlone')
  await confirm.tap()
  await app.page.evaluate(endEarlyShields)
  await tapTwice(app.page, place, 100, () => {
    release() // the first tap was made while the user waited
    return sheet.waitFor({ state: 'hidden' })
  })
  expect(await app.page.locator('.van-dialog').count()).toBe(0)

  await app.text('全部(3)').tap()
  await enterText(app.screen.locator('article input').first(), '7')
  app.holdReplies('getCheckedPurchaseOrderListAlone')
  await app.button('确认').tap()
  await app.text(/^已入：7/).waitFor() // at once: a second tap would store the ordered quantity
})

test('a checked purchase is booked only once, even if the response is lost', async ({ app }) => {
  const { purchase, arrived } = preparePurchase(app)
  for (const line of purchase.lines) line.checkedNum = 10
  await app.open(`${folder}/checkInWarehouse`, { sheetNo: purchase.sheetNo })
  await app.loseAnswer('addInWarehouseOrderFromPurchaseAlone')
  await app.button('提交').click()
  await app.page.getByText(lostResponse).waitFor()
  await app.button('确定').click()
  await app.button('提交').click()
  await expect.poll(() => app.page.url()).toContain('/pages/home/home')
  expect(app.sent('addInWarehouseOrderFromPurchaseAlone').length).toBe(1)
  expect(arrived()).toEqual([10, 10, 10])
})
