import { addContainer, type SortOrder } from '../backoffice/model/sorting.ts'
import { type App, expect, test } from './app.ts'

const folder = '/pages/recheckPackage'

/** An order that waits for its review: so many of each goods were picked, which cost what they are worth. */
function waitingOrder({ office: { model } }: App, ...picked: number[]) {
  const one = model.sortOrders.filter(({ status }) => status === 3).at(-1)!
  const offered = model.goods.filter(({ isSpecification }) => !isSpecification)
  one.lines = picked.map((pickedNum, index) => {
    const { id: goodsId, packs } = offered[index]
    return {
      ...one.lines[0],
      id: one.id * 1000 + index,
      goodsId,
      packId: packs[0].id,
      price: packs[0].price,
      num: 9,
      pickedNum,
    }
  })
  return { one, goods: offered.slice(0, picked.length) }
}

const inContainers = ({ containers, lines }: SortOrder) =>
  containers.map(({ goods }) => goods.map(({ lineId, num }) => [lines.findIndex(({ id }) => id === lineId), num]))

/** The hand scanner types into no field. */
const scan = (app: App, ...codes: string[]) => app.page.keyboard.type(codes.map((code) => `${code}\n`).join(''))
const card = (app: App) => app.screen.locator('article', { hasText: '装箱复核' })

test('goods are scanned as fast as the scanner reads, packed into containers, put aside and submitted later', async ({
  app,
}) => {
  const { one, goods } = waitingOrder(app, 3, 2, 1)
  const [first, second, third] = goods
  await app.open(`${folder}/recheckPackage`)
  await app.screen.getByPlaceholder('请扫描或输入拣货单号').fill(one.sheetNo)
  await app.button('复核').click()
  await app.text('待复核(3)').waitFor()

  await scan(app, first.barcode, first.barcode, first.barcode, second.barcode)
  await app.page.getByText('扫描商品与复核商品不一致').waitFor()
  await app.button('装箱并切换').click()
  await card(app).getByText(second.goodsName).waitFor()
  await app.button('封箱打印').click()
  await app.page.getByText('容器备注').waitFor()
  await app.page.locator('.van-dialog input').fill('易碎')
  await app.button('确定').click()
  await expect.poll(() => one.containers[0]).toMatchObject({ isSealed: true, remark: '易碎' })
  await app.text(one.containers[1].containerNo).waitFor()

  await scan(app, second.barcode)
  await expect.poll(() => card(app).locator('input').inputValue()).toBe('2')
  await app.button('装箱复核').click()
  await app.text('请扫描商品条码').waitFor()
  await app.button('暂存').click()
  await app.button('确定').click()
  await expect.poll(() => one.status).toBe(7)
  await expect.poll(() => app.page.url()).toContain('/home')

  await app.open(`${folder}/reviewRecord`)
  await app.screen.locator('article', { hasText: one.sheetNo }).getByText('继续复核').click()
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
  expect(inContainers(one)).toEqual([[[0, 3]], [[1, 2]], [[2, 1]]])
  expect(one.status).toBe(5)
})

test('late and lost answers and second taps pack nothing twice', async ({ app }) => {
  const { one, goods } = waitingOrder(app, 3, 2, 1, 4)
  const [first, second] = goods
  const reviewer = app.office.model.users.find(({ userName }) => userName === 'review')!
  Object.assign(one, { status: 4, reviewerId: reviewer.id })
  addContainer(one)
  await app.context.addInitScript(() => {
    const said: string[] = []
    Object.assign(window, { said })
    speechSynthesis.speak = ({ text }) => void said.push(text)
  })
  await app.open(`${folder}/recheckPackage`, {}, { zqSysUserInfo: reviewer }) // leads on to the open review
  await app.text('待复核(4)').waitFor()

  // The answer gets lost after the goods are packed, and others are scanned meanwhile.
  await scan(app, first.barcode)
  await expect.poll(() => card(app).locator('input').inputValue()).toBe('3')
  await app.loseAnswer('setSortingGoodsToContainerAlone')
  await app.button('装箱复核').dblclick()
  await scan(app, second.barcode)
  await app.button('确定').click()
  await card(app).getByText(second.goodsName).waitFor()
  expect(inContainers(one)).toEqual([[[0, 3]]])

  // While an answer is on its way, further taps take nothing.
  let answer = () => {}
  const held = new Promise<void>((resolve) => (answer = resolve))
  app.office.reply('setSortingGoodsToContainerAlone', async (_, __, usual) => {
    await held
    return usual()
  })
  await app.text('待复核(3)').click()
  const button = (await app.button('复核装箱').boundingBox())!
  for (let taps = 0; taps < 3; taps++) await app.page.touchscreen.tap(button.x + 20, button.y + 20)
  answer()
  await app.text('待复核(2)').waitFor()
  expect(inContainers(one)).toEqual([
    [
      [0, 3],
      [1, 2],
    ],
  ])
  const said = () => app.page.evaluate(() => (window as unknown as { said: string[] }).said)
  const unit = (index: number) => goods[index].packs[0].unit
  expect(await said()).toEqual([` 3 ${unit(0)} `, ` 2 ${unit(1)} `, ` 2 ${unit(1)} `])
})

test('what lies in a sealed container may get the rest; a submission without an answer is not repeated', async ({
  app,
}) => {
  const { one, goods } = waitingOrder(app, 4, 1)
  await app.open(`${folder}/packingInspection`, { sheetNo: one.sheetNo })
  await app.text('待复核(2)').waitFor()
  await scan(app, goods[0].barcode)
  await app.button('装箱复核').click()
  await app.text('请扫描商品条码').waitFor()
  await app.button('封箱打印').dblclick()
  await app.button('取消').click()
  await expect.poll(() => one.containers.length).toBe(2)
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
  expect(inContainers(one)).toEqual([[[0, 4]], [[1, 1]]])
  expect(app.sent('submitReviewSortingAlone').length).toBe(1)
})

test('a reviewer has one review at a time; the back key leaves it open, the arrow ends it', async ({ app }) => {
  const { one } = waitingOrder(app, 2)
  const other = app.office.model.sortOrders.find(
    ({ status, orderId }) =>
      status === 3 && app.office.model.orders.some(({ id, status }) => id === orderId && status === 2),
  )!
  await app.open(`${folder}/recheckPackage`)
  const look = app.screen.getByPlaceholder('请扫描或输入拣货单号')
  await look.fill(one.sheetNo)
  await app.button('复核').click()
  await app.text('待复核(1)').waitFor()
  await app.page.goBack()
  await app.button('复核').click() // what was left open can be gone on with
  await app.text('待复核(1)').waitFor()
  await app.page.goBack()
  await look.fill(other.sheetNo)
  await app.button('复核').click()
  await app.toast('有正在复核的单子,请暂存后在继续复核！')

  await app.page.goBack()
  await app.open(`${folder}/recheckPackage`)
  await app.text(one.sheetNo).waitFor()
  await app.button('返回').click()
  await app.button('确定').click()
  await expect.poll(() => app.page.url()).toContain('/home')
  expect(one).toMatchObject({ status: 3, containers: [] })
  expect(other.status).toBe(3)
})

test('some companies submit a review with goods that nobody has found', async ({ app }) => {
  app.office.model.config.isSubmitReviewGoodsOfZero = true
  const { one, goods } = waitingOrder(app, 2, 5)
  await app.open(`${folder}/packingInspection`, { sheetNo: one.sheetNo })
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
  await expect.poll(() => one.status).toBe(5)
  const [{ goodsInfoList }] = app.sent('submitReviewSortingAlone')
  expect(goodsInfoList).toMatchObject([
    { sortChildId: String(one.lines[0].id), reviewNum: '2', reviewStatus: '3' },
    { sortChildId: String(one.lines[1].id), reviewNum: '0', differenceNum: '5', reviewStatus: '2' },
  ])
})
