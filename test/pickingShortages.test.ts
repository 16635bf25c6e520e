import { missingNum } from '../backoffice/model/pickingOrders.ts'
import { expect, lostResponse, test } from './app.ts'

const folder = '/pages/pickeProcess'

test('missing goods can be taken off sale or removed from the list; the tag filter can be reset', async ({ app }) => {
  const { pickingOrders, goods, goodsTags } = app.office.model
  const short = pickingOrders.flatMap(({ lines }) => lines).filter((line) => missingNum(line) > 0)
  const [last, second] = short.reverse()
  const missingGoods = [last, second].map(({ goodsId }) => goods.find(({ id }) => id === goodsId)!)
  for (const product of goods) product.tagIds = missingGoods.includes(product) ? [goodsTags[0].id] : []
  for (const product of missingGoods) product.isShelve = true

  await app.open(`${folder}/outOfStockGoodsList`)
  await app.button('商品标签').click()
  await app.text(goodsTags[0].goodsPromoName).click()
  await app.button('确定').click()
  const card = app.screen.locator('.card', { hasText: missingGoods[0].goodsName })
  await card.getByText('下架商品').click()
  await app.answer('确定要下架商品?')
  await card.getByText('上架商品').waitFor()
  expect(missingGoods[0].isShelve).toBe(false)
  await card.getByText('移除缺货').click()
  await app.answer('确定要移除缺货?')
  await card.waitFor({ state: 'hidden' })
  expect(last.isSettled).toBe(true)

  await app.button(goodsTags[0].goodsPromoName).click()
  await app.button('重置').click()
  await app.button('确定').click()
  await app.button('商品标签').waitFor()
  await expect.poll(() => app.sent('getOutOfGoodsInfoList').at(-1)!.promoId).toBe('')
  expect(app.sent('getOutOfGoodsInfoList').map(({ promoId }) => promoId)).toContain(`${goodsTags[0].id}`)
})

test('a refund is sent only once, even if its response is lost', async ({ app }) => {
  await app.open(`${folder}/orderSorteVariance`)
  const rows = app.screen.locator('.card')
  await rows.first().waitFor()
  const [first, second] = await rows.locator('h2').allTextContents()
  await rows.first().click()
  await app.button('退款').click()
  await app.answer('是否确定确认退款？')
  await app.toast('操作成功')
  await app.button('退款').waitFor({ state: 'hidden' })
  await app.button('返回').click()
  await app.text(first).waitFor({ state: 'hidden' })

  await app.text(second).click()
  await app.loseAnswer('sortingRefundAlone')
  const sendList = app.holdReplies('getSortOrderDiscrepancyInfoList')
  await app.button('退款').click()
  await app.answer('是否确定确认退款？')
  await app.answer(lostResponse)
  await app.pause()
  await app.text(second).locator('xpath=ancestor::article').getByText('立即退款').click()
  sendList()
  await app.text(second).waitFor({ state: 'hidden' })
  expect(app.sent('sortingRefundAlone')).toHaveLength(2)
})
