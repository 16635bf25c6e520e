import { addContainer, type PickingOrder } from '../backoffice/model/pickingOrders.ts'
import { type App, enterText, expect, placeOn, tapTwice, test } from './app.ts'

const folder = '/pages/recheckPackage'

/** Prepares an order for the packing review: the picked quantity of each of its lines, all at normal prices. */
function waitingOrder({ office: { model } }: App, ...picked: number[]) {
  const order = model.pickingOrders.filter(({ status }) => status === 3).at(-1)!
  const offered = model.goods.filter(({ isSpecification }) => !isSpecification)
  order.lines = picked.map((pickedNum, index) => {
    const { id: goodsId, packs } = offered[index]
    return {
      ...order.lines[0],
      id: order.id * 1000 + index,
      goodsId,
      packId: packs[0].id,
      price: packs[0].price,
      num: 9,
      pickedNum,
    }
  })
  return { order, goods: offered.slice(0, picked.length) }
}

const inContainers = ({ containers, lines }: PickingOrder) =>
  containers.map(({ goods }) => goods.map(({ lineId, num }) => [lines.findIndex(({ id }) => id === lineId), num]))

/** Hand scanners type while no input has the focus. */
async function scan(app: App, ...codes: string[]) {
  for (const code of codes) await app.handScan(code)
}
const card = (app: App) => app.screen.locator('article', { hasText: '装箱复核' })

test('goods are scanned in quick succession and packed into containers; a suspended review is submitted later', async ({
  app,
}) => {
  const { order, goods } = waitingOrder(app, 3, 2, 1)
  const [first, second, third] = goods
  await app.open(`${folder}/recheckPackage`)
  await app.screen.getByPlaceholder('请扫描或输入拣货单号').fill(order.sheetNo)
  await app.button('复核').click()
  await app.text('待复核(3)').waitFor()

  await scan(app, first.barcode, first.barcode, first.barcode, second.barcode)
  await app.page.getByText('扫描商品与复核商品不一致').waitFor()
  await app.button('装箱并切换').click()
  await card(app).getByText(second.goodsName).waitFor()
  await app.button('封箱打印').click()
  await app.page.getByText('容器备注').waitFor()
  await enterText(app.page.locator('.van-dialog input'), '易碎')
  await expect.poll(() => order.containers[0]).toMatchObject({ isSealed: true, remark: '易碎' })
  await app.text(order.containers[1].containerNo).waitFor()

  await scan(app, second.barcode)
  await expect.poll(() => card(app).locator('input').inputValue()).toBe('2')
  await app.button('装箱复核').click()
  await app.text('请扫描商品条码').waitFor()
  await app.button('暂存').click()
  await app.button('确定').click()
  await expect.poll(() => order.status).toBe(7)
  await expect.poll(() => app.page.url()).toContain('/home')

  await app.open(`${folder}/reviewRecord`)
  await app.screen.locator('article', { hasText: order.sheetNo }).getByText('继续复核').click()
  await app.text('待复核(1)').click()
  await app.button('提交').click()
  await app.toast('部分商品未复核，请继续复核或暂存')
  await app.button('封箱打印').click()
  await app.button('取消').click()
  await app.screen.locator('article', { hasText: third.goodsName }).getByText('复核装箱').click()
  await app.text('待复核(0)').waitFor()
  await app.button('提交').click()
  await app.page.getByText('已全部复核完，请打印配送单！').waitFor()
  await app.button('确定').click()
  await expect.poll(() => app.page.url()).toContain('/home')
  expect(inContainers(order)).toEqual([[[0, 3]], [[1, 2]], [[2, 1]]])
  expect(order.status).toBe(5)
})

test('late or lost responses and double taps never pack goods twice', async ({ app }) => {
  const { order, goods } = waitingOrder(app, 3, 2, 1, 4)
  const [first, second] = goods
  const reviewer = app.office.model.users.find(({ userName }) => userName === 'review')!
  Object.assign(order, { status: 4, reviewerId: reviewer.id })
  addContainer(order)
  await app.context.addInitScript(() => {
    const spoken: string[] = []
    Object.assign(window, { spoken })
    speechSynthesis.speak = ({ text }) => void spoken.push(text)
  })
  await app.open(`${folder}/recheckPackage`, {}, { zqSysUserInfo: reviewer }) // continues the open review
  await app.text('待复核(4)').waitFor()

  // The response is lost after the goods are packed, and others are scanned in the meantime.
  await scan(app, first.barcode)
  await expect.poll(() => card(app).locator('input').inputValue()).toBe('3')
  await app.loseAnswer('setSortingGoodsToContainerAlone')
  await app.button('装箱复核').dblclick()
  await scan(app, second.barcode)
  await app.button('确定').click()
  await card(app).getByText(second.goodsName).waitFor()
  expect(inContainers(order)).toEqual([[[0, 3]]])

  // While a response is pending, further taps do nothing.
  const release = app.holdReplies('setSortingGoodsToContainerAlone')
  await app.text('待复核(3)').click()
  const button = app.button('复核装箱')
  const { x, y } = await placeOn(button)
  await button.tap()
  for (let taps = 0; taps < 2; taps++) await app.page.touchscreen.tap(x, y)
  release()
  await app.text('待复核(2)').waitFor()
  expect(inContainers(order)).toEqual([
    [
      [0, 3],
      [1, 2],
    ],
  ])
  const spoken = () => app.page.evaluate(() => (window as unknown as { spoken: string[] }).spoken)
  const unit = (index: number) => goods[index].packs[0].unit
  expect(await spoken()).toEqual([` 3 ${unit(0)} `, ` 2 ${unit(1)} `, ` 2 ${unit(1)} `])
})

test('only the visible quantity is packed, and slow scans don’t overwrite a typed one', async ({ app }) => {
  const { order, goods } = waitingOrder(app, 9, 1)
  const num = card(app).locator('input')
  await app.open(`${folder}/packingInspection`, { sheetNo: order.sheetNo })
  await app.text('待复核(2)').waitFor()
  await scan(app, goods[0].barcode)
  await card(app).waitFor()

  let release = app.holdReplies('scanReviewSortingGoodsAlone')
  await scan(app, goods[0].barcode)
  await num.fill('5')
  await num.press('Enter')
  release()
  await expect.poll(() => num.inputValue()).toBe('6')

  release = app.holdReplies('scanReviewSortingGoodsAlone')
  await scan(app, goods[0].barcode)
  await tapTwice(app.page, await placeOn(app.button('装箱复核')), 350, () => {
    release()
    return app.toast('复核商品或数量已变化，请核对后再装箱')
  })
  expect(await num.inputValue()).toBe('7')
  await app.pause()
  await app.button('装箱复核').tap()
  await app.text('请扫描商品条码').waitFor()

  // Half of the picked kilogram.
  await app.text('待复核(1)').tap()
  await app.screen.locator('article', { hasText: '待复核' }).locator('input').fill('0.5')
  await app.button('复核装箱').tap()
  await app.text('待复核(0)').waitFor()
  expect(inContainers(order)).toEqual([
    [
      [0, 7],
      [1, 0.5],
    ],
  ])
})

test('goods can be added to a sealed container; a review is submitted only once, even if the response is lost', async ({
  app,
}) => {
  const { order, goods } = waitingOrder(app, 4, 1)
  await app.open(`${folder}/packingInspection`, { sheetNo: order.sheetNo })
  await app.text('待复核(2)').waitFor()
  await scan(app, goods[0].barcode)
  await app.button('装箱复核').click()
  await app.text('请扫描商品条码').waitFor()
  await app.button('封箱打印').dblclick()
  await app.button('取消').click()
  await expect.poll(() => order.containers.length).toBe(2)
  await scan(app, goods[0].barcode)
  await card(app).locator('input').fill('3')
  await app.button('装箱复核').click()
  await app.button('原容器').click()
  await app.text('请扫描商品条码').waitFor()
  await app.text('待复核(1)').click()
  await app.button('复核装箱').click()
  await app.text('待复核(0)').waitFor()

  await app.loseAnswer('submitReviewSortingAlone')
  await app.button('提交').click()
  await app.button('确定').click()
  await app.page.getByText('该单据的复核已结束').waitFor()
  await expect.poll(() => app.page.url()).toContain('/home')
  expect(inContainers(order)).toEqual([[[0, 4]], [[1, 1]]])
  expect(app.sent('submitReviewSortingAlone').length).toBe(1)
})

test('a user has one review at a time; the phone’s back key keeps it open, the arrow in the title bar cancels it', async ({
  app,
}) => {
  const { order } = waitingOrder(app, 2)
  const other = app.office.model.pickingOrders.find(
    ({ status, orderId }) =>
      status === 3 && app.office.model.orders.some(({ id, status }) => id === orderId && status === 2),
  )!
  await app.open(`${folder}/recheckPackage`)
  const input = app.screen.getByPlaceholder('请扫描或输入拣货单号')
  await enterText(input, order.sheetNo)
  await app.text('待复核(1)').waitFor()
  await app.page.goBack()
  await app.button('复核').click() // an open review can be continued
  await app.text('待复核(1)').waitFor()
  await app.page.goBack()
  await input.fill(other.sheetNo)
  await app.button('复核').click()
  await app.toast('有正在复核的单子,请暂存后在继续复核！')

  await app.page.goBack()
  await app.open(`${folder}/recheckPackage`)
  await app.text(order.sheetNo).waitFor()
  await app.button('返回').click()
  await app.button('确定').click()
  await expect.poll(() => app.page.url()).toContain('/home')
  expect(order).toMatchObject({ status: 3, containers: [] })
  expect(other.status).toBe(3)
})

test('some companies can submit a review with missing goods', async ({ app }) => {
  app.office.model.config.isSubmitReviewGoodsOfZero = true
  const { order, goods } = waitingOrder(app, 2, 5)
  await app.open(`${folder}/packingInspection`, { sheetNo: order.sheetNo })
  await app.text('待复核(2)').waitFor()
  await app.button('提交').click()
  await app.toast('全部商品未复核，请复核商品后再提交')
  await app.screen.locator('article', { hasText: goods[0].goodsName }).getByText('复核装箱').click()
  await app.text('待复核(1)').waitFor()
  await scan(app, goods[1].barcode)
  await card(app).waitFor()
  await app.button('提交').click()
  await app.page.getByText(`“${goods[1].goodsName}”尚未装箱\n发现差异商品1种，确定要提交吗？`).waitFor()
  await app.button('确定').click()
  await expect.poll(() => order.status).toBe(5)
  const [{ goodsInfoList }] = app.sent('submitReviewSortingAlone')
  expect(goodsInfoList).toMatchObject([
    { sortChildId: String(order.lines[0].id), reviewNum: '2', reviewStatus: '3' },
    { sortChildId: String(order.lines[1].id), reviewNum: '0', differenceNum: '5', reviewStatus: '2' },
  ])
})
