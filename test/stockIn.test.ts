import type { Locator } from 'playwright-core'
import { type App, expect, test } from './app.ts'

const folder = '/pages/order/orderList_alone'
const unsure = '网络异常，不确定操作是否已经生效。请先核对，再决定是否重新提交。'

/** Three goods, of each of which ten were ordered. */
function purchaseIn({ office }: App) {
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

const boxes = (app: App) => app.screen.locator('.step-input input')

async function type(app: App, index: number, text: string) {
  await boxes(app).nth(index).fill(text)
  await app.page.keyboard.press('Enter')
}

/** What is asked for arrives, but its answer doesn't. */
const loseAnswer = (app: App) =>
  app.page.route('**/addInWarehouseOrderFromPurchaseAlone', async (route) => {
    await route.fetch()
    await route.abort()
  })

test('a purchase is received in part, and the rest later; nobody receives anything twice', async ({ app }) => {
  const { purchase, arrived } = purchaseIn(app)
  await app.open(`${folder}/inWarehouse`, { sheetNo: purchase.sheetNo })
  await type(app, 0, '4')
  await type(app, 1, '12')
  await app.toast('数量不能大于采购数量')
  await type(app, 2, '')
  await app.text('经办人').click()
  const { id, name } = app.office.model.staff[1]
  await app.text(name).click()
  await app.button('确定').click()

  await loseAnswer(app)
  await app.button('入库').click()
  await app.button('确定').click()
  await app.page.getByText(unsure).waitFor()
  await app.button('确定').click()
  await app.button('继续入库').waitFor()
  expect(await boxes(app).evaluateAll((list) => list.map((box) => (box as HTMLInputElement).value))).toEqual(['6', ''])
  const [{ agentId, goodsInfoList }] = app.sent('addInWarehouseOrderFromPurchaseAlone')
  expect(agentId).toBe(String(id))
  expect(goodsInfoList.map(({ entryNum, subAmount }: Record<string, string>) => [entryNum, subAmount])).toEqual([
    ['4', '10.00'],
    ['10', '25'],
  ])
  expect(arrived()).toEqual([4, 10, 0])

  await app.page.unroute('**/addInWarehouseOrderFromPurchaseAlone')
  await type(app, 1, '10')
  await app.button('继续入库').click()
  await app.button('确定').click()
  await expect.poll(() => app.page.url()).toContain('/pages/home/home')
  expect(arrived()).toEqual([10, 10, 10])
  expect(purchase.status).toBe(4)
})

test('what a colleague has received meanwhile is not received again', async ({ app }) => {
  const { purchase } = purchaseIn(app)
  await app.open(`${folder}/inWarehouse`, { sheetNo: purchase.sheetNo })
  await boxes(app).first().waitFor()
  purchase.lines[0].inNum = 6
  await app.button('入库').click()
  await app.button('确定').click()
  await app.toast('采购单已有变化，请核对后再入库')
  expect(await boxes(app).first().inputValue()).toBe('4')
  expect(app.sent('addInWarehouseOrderFromPurchaseAlone')).toEqual([])
})

test('a purchase is counted line by line, and booked as it was counted', async ({ app }) => {
  const { purchase, arrived } = purchaseIn(app)
  await app.open(`${folder}/checkInWarehouse`, { sheetNo: purchase.sheetNo })
  await app.text('待入(3)').waitFor()
  let answer = () => {}
  const late = new Promise<void>((resolve) => {
    answer = resolve
  })
  await app.page.route('**/confirmCheckedPurchaseOrderChildAlone', (route) => late.then(() => route.continue()))
  const confirm = app.screen.getByRole('button', { name: '确认' }).nth(1)
  await boxes(app).nth(1).fill('99')
  await confirm.click()
  await app.toast('数量不能大于采购数量') // nothing is booked that nobody has seen
  await app.page.waitForTimeout(350)
  expect(app.sent('confirmCheckedPurchaseOrderChildAlone')).toEqual([])
  await confirm.click()
  await boxes(app).first().click() // the others can be counted meanwhile
  await type(app, 0, '7')
  answer()
  await app.text('待入(2)').waitFor()
  expect(await boxes(app).first().inputValue()).toBe('7')

  await app.button('提交').click()
  await app.page.getByText('目前验货进度为1/3，还有2种商品未完成入库，请检查。').waitFor()
  await app.button('继续入库').click()
  await app.button('一键入库').click()
  await app.page.getByRole('dialog').getByRole('button', { name: '确认' }).click()
  await app.text('待入(0)').waitFor()

  await app.text('差异(1)').click()
  await app.text(/^已入：7/).waitFor()
  await app.button('重新入库').click()
  await boxes(app).last().fill('8')
  await app.page.locator('.van-action-sheet').getByRole('button', { name: '确认' }).click()
  await app.text(/^已入：8/).waitFor()

  await app.button('提交').click()
  await app.text('采购订货单提交成功').waitFor()
  await app.text('差异金额：-5.00元').waitFor()
  expect(arrived()).toEqual([8, 10, 10])
  await app.page.goBack()
  await expect.poll(() => app.page.url()).toContain('/pages/home/home')
})

test('a second tap takes neither the next line nor what lies below a sheet', async ({ app }) => {
  const { purchase } = purchaseIn(app)
  await app.open(`${folder}/checkInWarehouse`, { sheetNo: purchase.sheetNo })
  async function tapTwice(button: Locator, pause: number) {
    await button.tap({ trial: true })
    const { x, y } = (await button.boundingBox())!
    await app.page.touchscreen.tap(x + 20, y + 20)
    await app.page.waitForTimeout(pause)
    await app.page.touchscreen.tap(x + 20, y + 20)
    await app.page.waitForTimeout(500)
  }
  await tapTwice(app.button('确认'), 500)
  await app.text('待入(2)').waitFor()

  await app.text('已入(1)').tap()
  await tapTwice(app.button('重新入库'), 100)
  await tapTwice(app.page.locator('.van-action-sheet').getByRole('button', { name: '取消' }), 500)
  await app.text('已入(1)').waitFor()
  expect(app.sent('cancelCheckedPurchaseOrderAlone')).toEqual([])
})

test('what was counted is booked once, also when the answer gets lost', async ({ app }) => {
  const { purchase, arrived } = purchaseIn(app)
  for (const line of purchase.lines) line.checkedNum = 10
  await app.open(`${folder}/checkInWarehouse`, { sheetNo: purchase.sheetNo })
  await loseAnswer(app)
  await app.button('提交').click()
  await app.page.getByText(unsure).waitFor()
  await app.button('确定').click()
  await app.button('提交').click()
  await expect.poll(() => app.page.url()).toContain('/pages/home/home')
  expect(app.sent('addInWarehouseOrderFromPurchaseAlone').length).toBe(1)
  expect(arrived()).toEqual([10, 10, 10])
})
