import type { Locator } from 'playwright-core'
import type { Move } from '@/trade/cart/quantity'
import { type CartLine, goodsIn, subAmountOf, totalsOf } from '../backoffice/model/carts.ts'
import { type Goods, priceFor } from '../backoffice/model/goods.ts'
import { ErrorReply } from '../backoffice/reply.ts'
import {
  type AloneChange,
  type AloneLine,
  exceedsLimit,
  exceedsStock,
  fitLine,
  isOfActivity,
  isOfWhole,
  toChangeParams,
} from '../src/trade/cart/linesAlone'
import { type App, enterText, expect, test } from './app.ts'

/** Changes one field of a unit that has 4 at the normal price, 3 at the special price and 1 as a gift. */
function changeOf(field: keyof AloneLine, move: Move, typed: number | undefined, unit: object, product: object = {}) {
  const was = {
    packId: 1,
    unitFactor: 1,
    goodsNum: 7,
    normalNum: 4,
    activityNum: 3,
    donateNum: 1,
    activityId: 9,
    ...unit,
  }
  const goods = { allGoodsStock: 1000, goodsPackInfoList: [was], ...product }
  const line = { ...was, ...(typed !== undefined && { [field]: typed }) }
  const change = { goods, was, line, field, move, isPrice: /Price/.test(field) } as unknown as AloneChange
  if (!change.isPrice) fitLine(change)
  return change
}

test('changes of a standalone cart are sent with their type, quantity and activity', () => {
  const running = { isActivity: true, isValid: true }
  const ended = { isActivity: true, isValid: false }
  const plain = { isActivity: false, activityNum: 0, goodsNum: 4 }
  const unordered = { goodsNum: undefined, normalNum: undefined, activityNum: undefined, donateNum: undefined }
  const cases: [keyof AloneLine, Move, number | undefined, object, object][] = [
    ['normalNum', 'up', undefined, running, { goodsNum: 8, goodsType: 1, activityId: '', changeNum: 1, fromType: 1 }],
    ['normalNum', 'up', undefined, unordered, { goodsNum: 1, changeNum: 1, changeNumType: 1 }],
    ['donateNum', 'up', undefined, unordered, { goodsNum: 1, changeNum: 1, changeNumType: 1 }],
    [
      'activityNum',
      'up',
      undefined,
      running,
      { goodsNum: 8, goodsType: 2, activityId: 9, changeNumType: 1, fromType: 1 },
    ],
    ['activityNum', 'up', undefined, ended, { goodsNum: 8, goodsType: 1, isActivity: false, activityId: '' }],
    [
      'activityNum',
      'down',
      undefined,
      ended,
      { goodsNum: 6, goodsType: 2, activityId: 9, changeNumType: 2, fromType: 1 },
    ],
    ['activityNum', 'typed', 1, running, { goodsNum: 5, goodsType: 2, changeNumType: 2, changeNum: 2 }],
    ['goodsNum', 'up', undefined, running, { goodsNum: 8, goodsType: 2, changeNum: 1, fromType: 2 }],
    ['goodsNum', 'typed', 5, ended, { goodsNum: 5, goodsType: 2, changeNum: 2, changeNumType: 2, fromType: 1 }],
    ['goodsNum', 'typed', 9, ended, { goodsNum: 9, goodsType: 1, changeNum: 2, changeNumType: 1, fromType: 2 }],
    ['goodsNum', 'down', undefined, plain, { goodsNum: 3, goodsType: 1, activityId: '', fromType: 1 }],
    [
      'donateNum',
      'typed',
      5,
      running,
      { goodsNum: 5, goodsPrice: 0, goodsType: 3, isDonate: true, activityId: '', changeNum: 4 },
    ],
    [
      'goodsPrice',
      'typed',
      3,
      running,
      { goodsNum: 7, goodsType: 1, changeType: 1, changeNumType: undefined, changeNum: '' },
    ],
    ['activityPrice', 'typed', 3, running, { goodsType: 2, activityPrice: 3, changeType: 1 }],
  ]
  for (const [field, move, typed, unit, expected] of cases) {
    const change = changeOf(field, move, typed, unit)
    const params = toChangeParams(change, isOfActivity(change), isOfWhole(change))
    expect(params, `${field} ${move} ${JSON.stringify(unit)}`).toMatchObject(expected)
  }
})

test('quantities in a standalone cart are limited by stock, order rules and purchase limits', () => {
  const box = { packId: 1, unitFactor: 12, goodsNum: 0, normalNum: 0, activityNum: 0, donateNum: 0 }
  const other = { ...box, packId: 2, goodsNum: 2 }
  const goods = { allGoodsStock: 100, goodsPackInfoList: [box, other] }
  const colour = { ...box, specificationId: 1, goodsStock: 5, goodsNum: 5, normalNum: 5 }
  const isShort = (...params: Parameters<typeof changeOf>) => exceedsStock(changeOf(...params))
  expect([6, 7].map((typed) => isShort('normalNum', 'typed', typed, box, goods))).toEqual([false, true])
  expect(isShort('normalNum', 'typed', 7, box, { ...goods, supportNegative: true })).toBe(false)
  expect(isShort('donateNum', 'up', undefined, colour, { isSpecification: true })).toBe(true)
  expect(isShort('goodsNum', 'down', undefined, { ...box, goodsNum: 20 }, goods)).toBe(false)
  expect(isShort('donateNum', 'typed', 0.2, { unitFactor: 1, goodsNum: 0.1 }, { allGoodsStock: 0.3 })).toBe(false)

  const four = { unitFactor: 4, goodsNum: 0, normalNum: 0, activityNum: 0 }
  const { line } = changeOf('normalNum', 'typed', 4, four, { lessFlag: 2, lessLimit: 10 })
  expect(line).toMatchObject({ normalNum: 6, goodsNum: 6, lessLimit: 3 })

  // The unit has 3 at the special price and 4 at the normal price.
  const limits: [keyof AloneLine, Move, number | undefined, number, boolean][] = [
    ['activityNum', 'up', undefined, 3, true],
    ['activityNum', 'up', undefined, 4, false],
    ['activityNum', 'up', undefined, 0, false],
    ['activityNum', 'up', undefined, -1, true],
    ['activityNum', 'typed', 5, 10, false],
    ['goodsNum', 'typed', 9, 4, true],
  ]
  for (const [field, move, typed, left, exceeds] of limits) {
    const change = changeOf(field, move, typed, { isActivity: true, isValid: true })
    expect(exceedsLimit(change, left), `${field} ${typed} ${left}`).toBe(exceeds)
  }
})

const folders = { dock: '/pages/customer/customerInfo', alone: '/pages/customer/customerInfo_alone' } as const
type Mode = keyof typeof folders
const modes: Mode[] = ['dock', 'alone']
const changeApis = { dock: 'updateNewValetOrderBucketNum', alone: 'updateValetOrderBucketInfoAlone' } as const

/** Opens a screen with a cart that contains 3 pieces of each of these goods. */
async function open(app: App, mode: Mode, screen: 'valetOrder_dock' | 'orderShopCar', goods: Goods[], more = {}) {
  const { model } = app.office
  const [customer] = model.customers
  const lines = goods.map(({ id, packs: [pack] }): CartLine => {
    const price = priceFor(pack, customer.levelId)
    return { goodsId: id, packId: pack.id, num: 3, price, activityNum: 0, activityPrice: price, donateNum: 0, ...more }
  })
  const companyId = mode === 'dock' ? '100001' : '200001'
  model.carts.push({ type: 1, companyId, userId: 101, partnerId: customer.id, warehouseId: 201, lines })
  await app.open(
    `${folders[mode]}/${screen}`,
    {},
    {
      selectCustomer: customer,
      selectBranchOrder:
        mode === 'dock' ? { branchNo: '0001', branchName: '总仓' } : { id: 201, warehouseName: '总仓' },
    },
  )
  return { lines, card: (index: number) => app.screen.locator('.goods-line').nth(index) }
}

const findGoods = ({ office }: App, count: number) =>
  office.model.goods
    .filter((goods) => goods.packs[1] && goods.lessFlag === 1 && goods.packs[0].stock[201] > 100 && !goods.activity)
    .slice(0, count)

/** Checks that the screen shows the cart of the service. */
async function expectCart(app: App) {
  const [cart] = app.office.model.carts
  const expected = () =>
    goodsIn(cart).map((id) => {
      const lines = cart.lines.filter((line) => line.goodsId === id)
      const rowsOf = (count: 'num' | 'activityNum' | 'donateNum', price?: 'price' | 'activityPrice') =>
        lines
          .filter((line) => line[count])
          .map((line) => [price ? line[price].toFixed(2) : '赠送', String(line[count])])
      const rows = [...rowsOf('num', 'price'), ...rowsOf('activityNum', 'activityPrice'), ...rowsOf('donateNum')]
      return [...rows, `合计:￥${subAmountOf(lines).toFixed(2)}`]
    })
  const shown = () =>
    app.screen.locator('.goods-line').evaluateAll((cards) =>
      cards.map((card) => {
        const rows = [...card.querySelectorAll('.row')].map((row) => {
          const [quantity, price] = ['.step-input input', '.price-input input'].map((name) =>
            row.querySelector<HTMLInputElement>(name),
          )
          return [price ? price.value : '赠送', quantity!.value]
        })
        return [...rows, card.querySelector('.total')!.textContent]
      }),
    )
  await expect
    .poll(async () => {
      await app.screen.locator('.list-end').scrollIntoViewIfNeeded()
      return JSON.stringify(await shown()) === JSON.stringify(expected()) || [await shown(), expected()]
    })
    .toBe(true)
  const { totalAmount, typeCount, totalNum } = totalsOf(cart)
  await app.text(`￥${totalAmount}`).waitFor()
  await app.text(`共${typeCount}种${totalNum}件`).waitFor()
}

/** Opens the actions of a card with a long press and taps one. */
async function longPress(card: Locator, action: string) {
  await card.dispatchEvent('touchstart', { touches: [{ identifier: 0, clientX: 9, clientY: 9 }] })
  await card.getByText(action, { exact: true }).tap()
  await card.dispatchEvent('touchend')
}

test.for(modes)('quantities, gifts, prices and remarks can be changed in the cart: %s', async (mode, { app }) => {
  const { lines, card } = await open(app, mode, 'valetOrder_dock', findGoods(app, 7))
  const [line] = lines
  const quantity = card(0).locator('.step-input input').first()
  await expectCart(app)

  await card(0).getByLabel('增加').tap()
  await expect.poll(() => line.num).toBe(4)
  await expectCart(app)
  await card(0).getByLabel('减少').tap()
  await expect.poll(() => line.num).toBe(3)
  await app.pause()
  await quantity.fill('12')
  await card(0).getByLabel('增加').tap() // the tap that leaves the input counts, too
  await expect.poll(() => line.num).toBe(13)
  await enterText(card(0).locator('.price-input input'), '9.9')
  await expect.poll(() => line.price).toBe(9.9)
  await expectCart(app)

  await longPress(card(0), '赠品')
  const sheet = app.page.locator('.unit-sheet')
  await enterText(sheet.getByLabel('赠送数量').first(), '2')
  await expect.poll(() => line.donateNum).toBe(2)
  await sheet.getByLabel('增加').last().tap() // a unit that wasn't in the cart
  await expect.poll(() => totalsOf(app.office.model.carts[0]).totalNum).toBe(13 + 2 + 1 + 6 * 3)
  await sheet.locator('.van-popup__close-icon').tap()
  await expectCart(app)
  expect(app.sent(changeApis[mode]).length).toBe(7)

  await longPress(card(1), '备注')
  await app.page.getByPlaceholder('输入备注内容').fill('要新米😀')
  await app.button('确认').tap()
  await expect.poll(() => Object.values(app.office.model.remarks)).toEqual(['要新米'])
  await enterText(card(1).getByLabel('备注'), '')
  await card(1).getByText('备注：').waitFor({ state: 'detached' })

  await enterText(card(2).locator('.step-input input'), '0') // removes the goods
  await expect.poll(() => lines[2].num).toBe(0)
  await longPress(card(1), '删除')
  await app.button('确定').tap()
  await app.toast('删除成功！')
  await expectCart(app)
})

test.for(modes)('pending changes don’t block the cart; after errors it reloads: %s', async (mode, { app }) => {
  const api = changeApis[mode]
  const { lines, card } = await open(app, mode, 'valetOrder_dock', findGoods(app, 2))
  const quantity = card(0).locator('.step-input input')
  await expectCart(app)

  let releaseNext = () => {}
  app.office.reply(
    api,
    (_params, _model, defaultReply) => new Promise((resolve) => (releaseNext = () => resolve(defaultReply()))),
  )
  await card(0).getByLabel('增加').tap()
  expect(await quantity.inputValue()).toBe('4')
  await app.pause()
  await card(0).getByLabel('增加').tap()
  await card(1).getByLabel('减少').tap()
  await enterText(card(1).locator('.step-input input'), '8')
  expect(await quantity.inputValue()).toBe('5')
  for (const sent of [1, 2, 3, 4]) {
    await expect.poll(() => app.sent(api).length).toBe(sent) // one after another
    releaseNext()
  }
  await expect.poll(() => lines.map((line) => line.num)).toEqual([5, 8])
  await expectCart(app)

  app.office.reply(api, () => {
    throw new ErrorReply(400, '商品已停售')
  })
  await card(0).getByLabel('增加').tap()
  await app.toast('商品已停售')
  await expectCart(app)
  await enterText(quantity, '50')
  await expect.poll(() => app.sent(api).length).toBe(6)
  await expectCart(app)
  app.office.reply(api)

  const isChange = (url: URL) => url.pathname.endsWith(`/${api}`)
  await app.page.route(isChange, async (route) => {
    await route.fetch()
    await route.abort()
  })
  await enterText(quantity, '6')
  await app.toast('网络异常，请稍后重试')
  await expectCart(app)
  expect(lines[0].num).toBe(6)
  await app.page.unrouteAll({ behavior: 'ignoreErrors' })
  await app.pause()
  await card(0).getByLabel('增加').tap()
  await expect.poll(() => lines[0].num).toBe(7)
  await expectCart(app)
  expect(app.sent(api).length).toBe(8)
})

test('a pending change appears on the screen below as soon as it is saved', async ({ app }) => {
  await open(app, 'alone', 'valetOrder_dock', findGoods(app, 2))
  await expectCart(app)
  const release = app.holdReplies(changeApis.alone)
  await app.button('添加商品').tap()
  await app.text('选择商品').waitFor()
  await app.screen.getByLabel('增加').first().tap()
  await expect.poll(() => app.sent(changeApis.alone).length).toBe(1)
  await app.page.goBack()
  await app.text('代客下单').waitFor()
  await expectCart(app)
  release()
  await expect.poll(() => totalsOf(app.office.model.carts[0]).totalNum).toBe(7)
  await expectCart(app)
})

test.for(modes)('long carts load completely; pending changes are saved before ordering: %s', async (mode, { app }) => {
  const api = changeApis[mode]
  const { lines, card } = await open(app, mode, 'valetOrder_dock', findGoods(app, 30))
  const quantity = card(0).locator('.step-input input')
  await enterText(quantity, '')
  await enterText(quantity, '99999')
  await app.toast('暂无库存，无法添加')
  await expect.poll(() => quantity.inputValue()).toBe('3')
  expect(app.sent(api)).toEqual([])

  // Removed goods shift the others onto pages that have been loaded already.
  for (const line of lines.slice(0, 2)) {
    await enterText(quantity, '0')
    await expect.poll(() => line.num).toBe(0)
    await expect.poll(() => quantity.inputValue()).toBe('3') // the next product
  }
  await expect
    .poll(async () => {
      await app.page.locator('.list-end').scrollIntoViewIfNeeded()
      return card(27).count()
    })
    .toBe(1)
  await expectCart(app)

  // A quantity typed just before the order is included.
  const release = app.holdReplies(api)
  await card(27).locator('.step-input input').fill('9')
  await app.button('下单').tap()
  await expect.poll(() => app.sent(api).length).toBe(3)
  await app.page.waitForTimeout(600)
  expect(app.page.url()).toContain('valetOrder_dock')
  release()
  await app.page.waitForURL(/settlementDetail/)
})

test.for(modes)(
  'the settlement can be opened from the cart list if the total is above 0: %s',
  async (mode, { app }) => {
    const { lines, card } = await open(app, mode, 'orderShopCar', findGoods(app, 1), { price: 0 })
    await app.button('去下单').tap()
    await app.toast('总价格不能为0')
    await enterText(card(0).locator('.price-input input'), '5')
    await expect.poll(() => lines[0].price).toBe(5)
    await app.pause()
    await app.button('去下单').tap()
    await app.page.waitForURL(/settlementDetail/)
  },
)

function simulateIPhone() {
  const methods = [{ name: 'addListener' }, { name: 'setAccessoryBarVisible' }]
  Object.assign(window, {
    CapacitorCustomPlatform: { name: 'ios', plugins: {} },
    Capacitor: { PluginHeaders: [{ name: 'Keyboard', methods }], nativeCallback() {} },
  })
}

test('on an iPhone, the arrows above the keyboard don’t lead to goods behind a sheet', async ({ app }) => {
  await app.context.addInitScript(simulateIPhone)
  const { card } = await open(app, 'alone', 'valetOrder_dock', findGoods(app, 2))
  await longPress(card(0), '赠品')
  await app.page.locator('.unit-sheet input').first().focus()
  const other = card(1).locator('.step-input input')
  await other.evaluate((input) => input.focus()) // as an arrow does
  expect(await app.page.evaluate('document.activeElement.tagName')).toBe('BODY')
})

test('above the purchase limit, standalone customers pay the normal price', async ({ app }) => {
  const [goods] = findGoods(app, 1)
  goods.activity = { id: 9, discount: 0.8, isValid: true, userLimit: 10 }
  const { lines, card } = await open(app, 'alone', 'valetOrder_dock', [goods], { num: 0, activityNum: 10 })
  await card(0).getByText('特').waitFor()
  await card(0).getByLabel('增加').tap()
  await app.page.getByText('超出商品限购,是否以普通商品加入购物车?').waitFor()
  await app.button('取消').tap()
  await expectCart(app)
  await enterText(card(0).locator('.price-input input'), '0')
  expect(app.sent(changeApis.alone)).toEqual([])

  await app.pause()
  await card(0).getByLabel('增加').tap()
  await app.button('确定').tap()
  await expect.poll(() => lines[0]).toMatchObject({ num: 1, activityNum: 10 })
  await expectCart(app)

  // The cart may lack the activity.
  const [{ id: packId }] = goods.packs
  app.office.reply('getValetOrderBucketInfoAlone', () => ({
    list: [{ goodsId: goods.id, goodsPackInfoList: [{ packId, goodsNum: 11, activityNum: 10, isActivity: null }] }],
  }))
  await app.button('添加商品').tap()
  await app.searchGoods(goods.goodsCode)
  await card(0).getByLabel('增加').first().tap()
  await app.button('取消').tap()
  app.office.reply('getValetOrderBucketInfoAlone')
  await app.page.goBack()
  await expectCart(app)

  await app.button('下单').tap()
  await app.answer('输入可能未生效') // the price 0
  await app.page.evaluate(() => addEventListener('click', () => history.back(), { once: true })) // before it can open
  await app.button('下单').tap()
  await app.page.waitForTimeout(600) // long enough for the settlement to open
  expect(app.page.url()).toContain('/pages/home/home')
})

test('the stored warehouse is replaced by a current one; each customer has a separate cart', async ({ app }) => {
  const { card } = await open(app, 'alone', 'valetOrder_dock', findGoods(app, 1))
  app.office.model.warehouses[0].name = '中心仓'
  await app.page.reload()
  await app.text('中心仓').waitFor()
  await expect.poll(() => app.stored('zqSysUserInfo')).toMatchObject({ branchId: 201, branchName: '中心仓' })
  expect(await app.stored('selectBranchOrder')).toEqual({ id: 201, warehouseName: '中心仓' })

  app.office.reply('getWarehouseListInfo', () => [])
  await app.text('选择客户').tap()
  const [, other] = app.office.model.customers
  await app.text(other.businessName).waitFor()
  await app.page.reload()
  await app.text(other.businessName).tap()
  await app.button('确定').tap()
  await app.text('添加商品前请先确认当前仓库为您需要的订货仓库！').waitFor()
  expect(await app.stored('selectCustomer')).toMatchObject({ id: other.id })
  expect(await app.stored('selectBranchOrder')).toEqual({ id: 201, warehouseName: '中心仓' })
  expect(await card(0).count()).toBe(0)
  await app.button('下单').tap()
  await app.toast('请选择下单商品')
})
