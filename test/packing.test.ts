import type { SortOrder } from '../backoffice/model/sorting.ts'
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
  await app.page.locator('.van-dialog textarea').fill('易碎')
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
