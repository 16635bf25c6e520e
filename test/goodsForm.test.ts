import {
  levelPriceOf,
  levelPricesOf,
  mergeUnits,
  savedLevelsOf,
  savedUnitPriceOf,
  setLevelPrice,
  setOrderPrice,
  setPrice,
} from '@/pages/goods/goods_alone/editor/prices'
import { copyIds } from '@/pages/goods/goods_alone/editor/savedIds'
import { setRowPrice, toVariants } from '@/pages/goods/goods_alone/editor/specifications'
import type { GoodsUnit, LevelPrice, UnitLevel } from '@/store/goodsParts'
import { answers } from '../backoffice/answers.ts'
import { priceFor } from '../backoffice/model/goods.ts'
import { ErrorReply } from '../backoffice/reply.ts'
import { type App, expect, test } from './app.ts'

const folder = '/pages/goods/goods_alone'

const level = (userLevelId: number, price: number | string, more: Partial<UnitLevel> = {}): UnitLevel => ({
  userLevelId,
  levelName: `等级${userLevelId}`,
  discount: 0.95,
  price,
  lessFlag: 1,
  lessLimit: 1,
  ...more,
})

test('order prices set the level prices; those of the smallest unit also set the other units', () => {
  const market = { levelName: '市场价等级' }
  const levels = () => [level(4, '4', market), level(5, 0), level(6, 0, { discount: undefined })]
  const units: GoodsUnit[] = [
    { goodsUnit: '瓶', unitFactor: 1, isShow: true, orderPriceList: levels() },
    { goodsUnit: '箱', unitFactor: '12', isShow: true, orderPrice: 30, orderPriceList: levels() },
  ]
  const pricesOf = (unit: GoodsUnit) => [unit.orderPrice, ...unit.orderPriceList!.map(({ price }) => price)]
  setOrderPrice(units, units[0], '3.3')
  expect(units.map(pricesOf)).toEqual([
    ['3.3', '4', '3.14', '3.30'],
    [39.6, '4', '37.62', '39.60'],
  ])
  units[1].orderPriceList![1].price = '30'
  setOrderPrice(units, units[1], '39.60') // unchanged
  expect(pricesOf(units[1])).toEqual([39.6, '4', '30', '39.60'])
  setOrderPrice(units, units[1], '36')
  expect(pricesOf(units[1])).toEqual(['36', '4', '34.20', '36.00'])
})

test('missing level prices of saved units are calculated, except that of the market level', () => {
  const market = level(4, 0, { levelName: '市场价等级' })
  expect([null, '', 0, '8.5'].map((price) => savedUnitPriceOf(price, 10, level(5, 0)))).toEqual([
    '9.50',
    '9.50',
    0,
    '8.5',
  ])
  expect([null, 0, '8.5'].map((price) => savedUnitPriceOf(price, 10, market))).toEqual(['', 0, '8.5'])
})

test('the other prices of new goods are calculated from the smallest unit until they are typed', () => {
  const units: GoodsUnit[] = [
    { goodsUnit: '瓶', unitFactor: 1, isShow: true },
    { goodsUnit: '箱', unitFactor: 12, isShow: true, memberPrice: 5 },
  ]
  setPrice(units, units[0], 'marketPrice', '5')
  setPrice(units, units[0], 'marketPrice', '3.3')
  setPrice(units, units[0], 'memberPrice', '1')
  expect(units[1]).toMatchObject({ marketPrice: 39.6, memberPrice: 5 })
  const added: GoodsUnit = { goodsUnit: '托', unitFactor: 100, isShow: true }
  const [, changed, third] = mergeUnits(units, [units[0], { ...units[1], unitFactor: 24 }, added], true)
  expect(changed).toMatchObject({ marketPrice: 79.2, memberPrice: 5 })
  expect(third).toMatchObject({ marketPrice: 330, memberPrice: 100, inPrice: '' })
})

test('a customer level pays its own price for a variant, or the order price with its discount', () => {
  const levels = [
    { userLevelId: 4, levelName: '批发', discount: 0.8 },
    { userLevelId: 5, levelName: '零售', discount: 0.9 },
    { userLevelId: 6, levelName: '其他' },
  ]
  const pricesOf = (list: LevelPrice[]) => list.map(({ id, orderPrice }) => [id, orderPrice])
  const kept = levelPricesOf(levels, [{ ...levels[1], id: 77, orderPrice: '0.00' }], '10')
  expect(pricesOf(kept)).toEqual([
    [undefined, '8.00'],
    [77, '0.00'],
    [undefined, '10.00'],
  ])
  expect(pricesOf(levelPricesOf(levels, kept, '20'))).toEqual([
    [undefined, '16.00'],
    [77, '0.00'],
    [undefined, '20.00'],
  ])
  const empty = levelPricesOf(levels, [], '')
  const pricesAfter = (index: number, price: string) => {
    setLevelPrice(empty, empty[index], price, '')
    return empty.map(({ orderPrice }) => orderPrice)
  }
  expect(pricesAfter(2, '7')).toEqual(['', '', '7'])
  expect(pricesAfter(0, '80')).toEqual(['80', '90.00', '7'])
  expect(pricesAfter(0, '8')).toEqual(['8', '9.00', '7'])
})

test('a new order price of a saved variant also changes its calculated level prices, but not typed ones', () => {
  const levels: LevelPrice[] = [{ userLevelId: 4, levelName: '批发', discount: 0.85 }]
  const cases: [saved: LevelPrice['orderPrice'] | null, unchanged: unknown, raised: unknown][] = [
    ['1.27', '1.27', '2.55'],
    ['1.28', '1.28', '2.55'], // the service rounds 1.275 up
    [1.275, 1.275, '2.55'],
    ['1.25', '1.25', '1.25'],
    [null, '1.27', '2.55'],
  ]
  for (const [orderPrice, unchanged, raised] of cases) {
    const own = [{ id: 9, userLevelId: 4, orderPrice }] as LevelPrice[] // without the discount
    const [saved] = savedLevelsOf(own, levels, '1.50')
    expect(['1.50', '3'].map((price) => levelPriceOf(saved, price))).toEqual([unchanged, raised])
  }
})

test('changed units keep their settings; prices of a new unit are calculated from the smallest one', () => {
  const stored = level(4, 3, { id: 900 })
  const old: GoodsUnit[] = [
    { id: 8, goodsUnit: '瓶', unitFactor: 1, isShow: true, orderPrice: 3.3, inPrice: '', orderPriceList: [stored] },
  ]
  const chosen: GoodsUnit[] = [
    { id: 3, goodsUnit: '罐', unitFactor: 1, isShow: false, orderPrice: 1, inPrice: 9 },
    { goodsUnit: '箱', unitFactor: '12', isShow: true, barcode: '69' },
  ]
  const [first, second] = mergeUnits(old, chosen, false)
  expect(first).toMatchObject({
    id: 8,
    goodsUnit: '罐',
    isShow: false,
    orderPrice: 3.3,
    orderPriceList: [{ price: 3 }],
  })
  expect(second).toMatchObject({ goodsUnit: '箱', barcode: '69', orderPrice: 39.6 })
  expect(second.orderPriceList).toMatchObject([{ id: '', userLevelId: 4, price: '37.62' }])
  const corrected = mergeUnits([first, second], [first, { ...second, unitFactor: '24' }], false)[1]
  expect(corrected).toMatchObject({ orderPrice: 79.2, orderPriceList: [{ price: '75.24' }] })
  expect(mergeUnits([first, second], [first], false)).toHaveLength(1)
  const saved = { ...second, id: 9 }
  expect(mergeUnits([first, saved], [first, { ...saved, unitFactor: '24' }], false)[1].orderPrice).toBe(39.6)
  expect(mergeUnits([], chosen, false)[1].orderPrice).toBeUndefined()
})

test('after a lost response, everything that was saved is sent with its id, also if it was corrected', () => {
  const specification = (id: number) => ({
    largeSpecificationId: id,
    largeSpecificationName: '',
    smallSpecificationInfoMapList: [{ smallSpecificationId: id + 1, smallSpecificationName: '' }],
  })
  const [colour, size] = [specification(10), specification(20)]
  const units = [{ goodsUnit: '瓶', unitFactor: 1, isShow: true, orderPriceList: [level(4, 3)] }]
  const specifications = [colour, size]
  const goods = { units, specifications, rows: toVariants(specifications, []), levels: [level(4, 3)] }
  const saved = structuredClone(goods)
  Object.assign(saved.units[0], { id: 1, orderPriceList: [level(4, 3, { id: 2 })] })
  Object.assign(saved.specifications[0], { id: 3, largeSpecificationSort: 1 })
  Object.assign(saved.specifications[0].smallSpecificationInfoMapList[0], { id: 4 })
  Object.assign(saved.rows[0], { specificationId: 5, levelSpecificationInfoList: [level(4, 3, { id: 6 })] })
  units[0].goodsUnit = '罐'
  goods.rows = toVariants([size, colour], goods.rows)
  copyIds(goods, saved)
  expect(goods).toMatchObject({
    units: [{ id: 1, goodsUnit: '罐', orderPriceList: [{ id: 2 }] }],
    specifications: [{ id: 3, largeSpecificationSort: 1, smallSpecificationInfoMapList: [{ id: 4 }] }, {}],
    rows: [{ specificationId: 5, levelSpecificationInfoList: [{ id: 6 }] }],
  })
})

test('every combination of specification values has a row; existing combinations keep their prices', () => {
  const value = (id: number) => ({ smallSpecificationId: id, smallSpecificationName: `值${id}` })
  const colour = {
    largeSpecificationId: 1,
    largeSpecificationName: '颜色',
    smallSpecificationInfoMapList: [3, 20].map(value),
  }
  const size = {
    largeSpecificationId: 2,
    largeSpecificationName: '尺码',
    smallSpecificationInfoMapList: [5, 6, 7].map(value),
  }
  const rows = toVariants([colour, size], [])
  expect(rows.map((row) => row.smallSpecificationIds.join())).toEqual(['3,5', '3,6', '3,7', '20,5', '20,6', '20,7'])
  setRowPrice(rows, rows[3], 'inPrice', '5')
  setRowPrice(rows, rows[0], 'inPrice', '6')
  setRowPrice(rows, rows[3], 'inPrice', '50')
  expect(rows.map(({ inPrice }) => inPrice)).toEqual(['6', '50', '50', '50', '50', '50'])
  rows[3].orderPrice = '12'
  const reordered = toVariants([{ ...size, smallSpecificationInfoMapList: [value(5)] }, colour], rows)
  expect(reordered.map((row) => [row.smallSpecificationNames.join(), row.orderPrice])).toEqual([
    ['值5,值3', ''],
    ['值5,值20', '12'],
  ])
  expect(toVariants([colour], rows).map((row) => row.orderPrice)).toEqual(['', ''])
})

const field = (app: App, label: string) => app.screen.getByLabel(label, { exact: true }).first()

async function fillField(app: App, label: string, text: string) {
  await field(app, label).fill(text)
  await field(app, label).blur()
}

const waitForForm = (app: App) => app.text('是否上架').waitFor()

/** Chooses the name of a unit on the unit screen. */
async function chooseUnit(app: App, row: string, name: string) {
  await app.text(row).click()
  await app.text(name).click()
  await app.text('售卖单位').waitFor()
}

test('goods with three units are created with the prices of the form and can be ordered', async ({ app }) => {
  const { model } = app.office
  Object.assign(model.config, { locationType: 2, checkInPrice: 2 })
  const releaseCode = app.holdReplies('getAutoGoodsCode')
  await app.open(`${folder}/addGoods`)
  await app.button('保存').click()
  for (const text of ['请输入商品名称', '请选择商品分类', '请输入商品编号', '请选择商品单位'])
    await app.text(text).waitFor()
  await fillField(app, '商品货号', 'A-1')
  releaseCode()
  await expect.poll(() => field(app, '主条码').inputValue()).toMatch(/^9/)
  await app.screen.getByPlaceholder('输入商品名称').fill('桂花酸梅汤😀')
  await app.text('商品分类').click()
  await app.page.getByRole('radio', { name: '促销赠品' }).click()
  await app.button('确定').click()
  await app.text('订货价').click()
  await app.toast('请选择商品单位!')

  await app.text('商品单位').click()
  await chooseUnit(app, '最小单位', '瓶')
  await app.button('+添加多单位').click()
  await app.button('保存').click()
  await app.toast('请选择商品单位')
  await chooseUnit(app, '多单位1', '箱')
  await app.screen.getByPlaceholder('请输入').fill('12')
  await app.button('保存').click()

  await fillField(app, '进货价(瓶)', '3.5')
  expect(await field(app, '进货价(箱)').inputValue()).toBe('42')
  await fillField(app, '进货价(箱)', '42') // a typed price is kept, also if it equals the calculated one
  await fillField(app, '进货价(瓶)', '3.3')
  expect(await field(app, '进货价(箱)').inputValue()).toBe('42')
  await fillField(app, '进货价(箱)', '')
  await app.text('商品类型').click()
  await app.text('有机').click()
  await app.button('保存').click()
  await waitForForm(app)
  expect(await field(app, '进货价(瓶)').inputValue()).toBe('3.3')
  expect(await field(app, '进货价(箱)').inputValue()).toBe('')

  await app.text('订货价').click()
  await field(app, '订货价').fill('3')
  await app.text('二级批发价').click()
  await fillField(app, '价格', '2.8')
  await fillField(app, '起订量', '6')
  await fillField(app, '订货价', '') // clearing a price changes nothing
  await app.button('按起订量倍数').click()
  await app.button('完成').click()

  await app.text('商品单位').click()
  await app.button('+添加多单位').click()
  await app.screen.getByPlaceholder('请输入').last().fill('6')
  await app.button('保存').click()
  await waitForForm(app)
  await app.button('保存').click()
  await app.toast('请选择商品单位')
  await app.text('商品单位').click()
  await chooseUnit(app, '多单位2', '提')
  await app.button('保存').click()
  await waitForForm(app)
  await app.button('保存').click()
  await app.toast('商品进货价高于订货价，请重新输入')
  await fillField(app, '进货价(瓶)', '2.5')
  await app.text('商品库位(箱)').click()
  await app.text('冷藏').click()
  await app.page.getByRole('radio', { name: 'D02' }).click()
  await app.button('确定').click()

  await app.button('保存').dblclick()
  await app.answer('是否确定新增')
  await app.toast('操作成功')
  const [sent, ...others] = app.sent('addGoodsInfoAlone')
  expect(others).toEqual([])
  const common = { isShow: true, isLarge: false, marketPrice: 0, memberPrice: 0, locationId: '', extraLocationId: '' }
  const location = model.storageAreas[2].locations.find(({ locationName }) => locationName === 'D02')!.id
  expect(sent).toMatchObject({
    sysId: 101,
    companyId: '200001',
    goodsName: '桂花酸梅汤',
    goodsCode: 'A-1',
    barcode: expect.stringMatching(/^9/),
    goodsTypeId: model.classes.at(-1)!.id,
    goodsPromoIds: String(model.goodsTags[3].id),
    goodsUnit: '瓶',
    goodsPackInfoList: [
      { ...common, goodsUnit: '瓶', unitFactor: 1, inPrice: '2.5', orderPrice: '3' },
      { ...common, goodsUnit: '箱', unitFactor: '12', inPrice: 30, orderPrice: 36, barcode: '', locationId: location },
      { ...common, goodsUnit: '提', unitFactor: '6', inPrice: 15, orderPrice: 18, barcode: '' },
    ],
    supplierId: model.suppliers[0].id,
    goodsSpecificationInfoList: [],
  })
  const levels = sent.goodsLevelPackInfoList.filter((row: { userLevelId: number }) => row.userLevelId === 2)
  expect(levels).toEqual([
    { goodsUnit: '瓶', userLevelId: 2, orderPrice: '2.8', lessFlag: 2, lessLimit: '6' },
    { goodsUnit: '箱', userLevelId: 2, orderPrice: '32.40', lessFlag: 2, lessLimit: '6' },
    { goodsUnit: '提', userLevelId: 2, orderPrice: '16.20', lessFlag: 2, lessLimit: '6' },
  ])
  expect(sent.goodsLevelPackInfoList).toHaveLength(3 * model.levels.length)
  expect(await app.stored('refreshList')).toBe(true)

  const customer = model.customers.find(({ levelId }) => levelId === 2)!
  const order = { companyId: '200001', userId: customer.id, interceptSysUserId: '101', keyWord: 'A-1' }
  const offers = answers.getValetOrderGoodsInfoAlone!({ ...order, shelveType: '1' }, model, () => undefined)
  const units = [{ goodsPrice: '2.80' }, { goodsPrice: '32.40' }, { goodsPrice: '16.20' }]
  expect(offers).toMatchObject({ list: [{ lessFlag: 2, lessLimit: 6, goodsPackInfoList: units }] })
})

test('new goods whose creation got no response are saved once, with later corrections', async ({ app }) => {
  const { model } = app.office
  await app.open(`${folder}/addGoods`)
  await app.screen.getByPlaceholder('输入商品名称').fill('桂花糕')
  await app.text('商品分类').click()
  await app.page.getByRole('radio', { name: '促销赠品' }).click()
  await app.button('确定').click()
  await app.text('商品单位').click()
  await chooseUnit(app, '最小单位', '盒')
  await app.button('保存').click()
  await app.text('订货价').click()
  await fillField(app, '订货价', '10')
  await app.button('完成').click()
  await app.page.route('**/zq/**', async (route) => {
    await route.fetch()
    await route.abort()
  })
  await app.button('保存').click()
  await app.answer('是否确定新增')
  await app.answer('网络异常，不确定')
  await app.page.unrouteAll({ behavior: 'ignoreErrors' })
  await app.screen.getByPlaceholder('输入商品名称').fill('桂花米糕')
  await app.text('订货价').click()
  await fillField(app, '订货价', '12')
  await app.button('完成').click()
  await app.button('保存').click()
  await app.answer('是否确定新增')
  await app.toast('操作成功')
  const saved = model.goods.filter(({ goodsName }) => goodsName.startsWith('桂花'))
  expect(saved.map(({ goodsName, packs }) => [goodsName, packs.map(({ price }) => price)])).toEqual([
    ['桂花米糕', [12]],
  ])
})

test('adding a colour keeps the entries for the others; a missing price is reported', async ({ app }) => {
  const { model } = app.office
  await app.open(`${folder}/addGoods`)
  await app.screen.getByPlaceholder('输入商品名称').fill('围裙')
  await app.text('商品分类').click()
  await app.page.getByRole('radio', { name: '促销赠品' }).click()
  await app.button('确定').click()
  await app.text('商品单位').click()
  await chooseUnit(app, '最小单位', '包')
  await app.button('保存').click()
  await app.screen.getByRole('switch').first().click()
  await app.button('保存').click()
  await app.toast('请选择多规格')

  const chooseValues = async (...names: string[]) => {
    await app.text('选择多规格和规格值').click()
    for (const name of names) await app.button(name).click()
    await app.button('保存').click()
    await waitForForm(app)
  }
  await chooseValues('米白', '墨绿')
  await fillField(app, '订货价', '12')
  await app.button('更多').click()
  await app.text('等级价格').click()
  await fillField(app, '二级批发价', '11')
  await app.button('保存').click()
  await app.text('起订量规则').click()
  await app.text('最低起订量').click()
  await app.button('保存').click()
  await app.button('每周限购').click()
  await chooseValues('浅灰')
  await app.button('保存').click()
  await app.toast('请输入限购数量')
  await fillField(app, '限购数量', '5')
  await app.button('保存').click()
  await app.answer('是否确定新增', '取消')
  await app.toast('第1个规格没有设置订货价')
  expect(app.sent('addGoodsInfoAlone')).toEqual([])

  await fillField(app, '订货价', '15')
  const picture = { name: '1.png', mimeType: 'image/png', buffer: Buffer.from('picture') }
  const cell = app.screen.locator('section').filter({ hasText: '1号规格值' }).locator('input[type=file]')
  const upload = '**/uploadGoodsImgAlone'
  await app.page.route(upload, (route) => route.fulfill({ json: { status: 200, msg: '', data: null } }))
  await cell.setInputFiles(picture)
  await app.toast('上传图片失败！')
  await app.page.unroute(upload)
  await cell.setInputFiles(picture)
  await cell.waitFor({ state: 'hidden' })
  await app.page.route('**/addGoodsInfoAlone', (route) => route.abort())
  await app.button('保存').click()
  await app.answer('是否确定新增')
  await app.answer('网络异常')
  await app.page.unroute('**/addGoodsInfoAlone')
  await app.loaded()
  await app.button('保存').click()
  await app.answer('是否确定新增')
  await app.toast('操作成功')
  const [{ specificationInfoList, goodsSpecificationInfoList, ...sent }] = app.sent('addGoodsInfoAlone')
  expect(sent).toMatchObject({ goodsUnit: '包', goodsPackInfoList: [], goodsLevelPackInfoList: [] })
  const [{ largeSpecificationId: colour, smallSpecificationInfoMapList: colours }] = model.specifications
  const values = ['浅灰', '米白', '墨绿'].map((name) => colours.find((value) => value.smallSpecificationName === name))
  expect(specificationInfoList).toEqual([{ largeSpecificationId: colour, specificationMapList: values }])
  const row = { orderPrice: '12', lessFlag: 1, limitRule: 0, isEnable: 1, bigSpecificationIds: [colour], imageUrl: '' }
  const prices = [{}, { userLevelId: 2, orderPrice: '10.80' }, {}, {}, {}]
  expect(goodsSpecificationInfoList).toMatchObject([
    { ...row, orderPrice: '15', imageUrl: expect.stringContaining('/pictures/') },
    {
      ...row,
      lessFlag: 3,
      limitRule: 2,
      goodsLimit: '5',
      levelSpecificationInfoList: [{}, { orderPrice: '11' }, {}, {}, {}],
    },
    { ...row, levelSpecificationInfoList: prices },
  ])
})

test('saving goods without edits changes nothing; users without the right never see purchase prices', async ({
  app,
}) => {
  const { model } = app.office
  const salesman = model.users.find((user) => !user.dock && !user.isDefault)
  const [plain, coloured] = [false, true].map(
    (isSpecification) =>
      model.goods.find(
        (row) => row.isSpecification === isSpecification && row.tagIds.length && row.packs[0].locationId,
      )!,
  )
  plain.description = '长'.repeat(201) // longer than the form allows
  plain.packs[0].levelPrices[1] = 0 // free for these customers
  for (const goods of [plain, coloured]) {
    const { id: goodsId, goodsName } = goods
    const loadGoods = () => answers.getEditGoodsDetailInfoAlone!({ goodsId }, model, () => undefined)
    // Prices of levels that had none are saved as they are calculated.
    const isMissing = (name: string, value: unknown) => name === 'orderPrice' && value === null
    const before = JSON.parse(JSON.stringify(loadGoods()), (name, value) =>
      isMissing(name, value) ? undefined : value,
    )
    const customerPrices = () => goods.packs.map((pack) => model.levels.map(({ id }) => priceFor(pack, id)))
    const pricesBefore = customerPrices()
    await app.open(`${folder}/editGoods`, { goodsId }, { zqSysUserInfo: salesman })
    await app.text(/^市场价|更多/).waitFor()
    expect(await app.screen.getByText(/^进货价/).count()).toBe(0)
    await app.button('保存').click()
    await app.answer('是否确定修改商品信息')
    await app.toast('操作成功')
    expect(loadGoods()).toMatchObject({ ...before, goodsLimit: 0 })
    expect(customerPrices()).toEqual(pricesBefore)
    expect(app.sent('updateGoodsInfoAlone').at(-1)).toMatchObject({
      goodsId,
      goodsName,
      businessType: 6,
      originType: 2,
    })
    expect(await app.stored('refreshInfoGoods')).toBe(goodsId)
  }
})

test('a new unit is created only once, even if the response is lost', async ({ app }) => {
  const goods = app.office.model.goods.find(({ packs, isSpecification }) => packs.length === 1 && !isSpecification)!
  await app.open(`${folder}/editGoods`, { goodsId: goods.id })
  await app.text('商品单位').click()
  await app.text('最小单位').waitFor()
  await app.page.reload() // by the phone: the form has forgotten that it waits for the units, so it is shown again
  await app.text('商品单位').click()
  await app.button('+添加多单位').click()
  await chooseUnit(app, '多单位1', '箱')
  await app.screen.getByPlaceholder('请输入').fill('12')
  await app.button('保存').click()
  await waitForForm(app)
  await app.page.route('**/zq/**', async (route) => {
    await route.fetch()
    await route.abort()
  })
  await app.button('保存').click()
  await app.answer('是否确定修改商品信息')
  await app.answer('网络异常，不确定')
  await app.page.unrouteAll({ behavior: 'ignoreErrors' })
  await app.button('保存').click()
  await app.answer('是否确定修改商品信息')
  await app.toast('操作成功')
  const ids = app
    .sent('updateGoodsInfoAlone')
    .map((sent) => sent.goodsPackInfoList.map(({ id }: { id: unknown }) => id))
  expect(ids).toEqual([
    [expect.any(Number), ''],
    [expect.any(Number), expect.any(Number)],
  ])
})

test('a failed load can be retried and never overwrites stored data', async ({ app }) => {
  const refuse = () => {
    throw new ErrorReply(500, '系统繁忙')
  }
  const goodsId = app.office.model.goods[0].id
  app.office.reply('getEditGoodsDetailInfoAlone', refuse)
  await app.open(`${folder}/editGoods`, { goodsId })
  await app.toast('系统繁忙')
  expect(await app.screen.getByText('保存').count()).toBe(0)
  app.office.reply('getEditGoodsDetailInfoAlone')
  await app.button('重试').click()
  await app.button('保存').waitFor()

  app.office.reply('getAllUserLevelInfo', refuse)
  const units = [{ goodsUnit: '瓶', unitFactor: 1, isShow: true }]
  await app.open(`${folder}/addGoodsBaseInfo/orderPriceList`, { selectGoodsList: JSON.stringify(units) })
  await app.button('重试').waitFor()
  await fillField(app, '订货价', '10')
  app.office.reply('getAllUserLevelInfo')
  await app.button('重试').click()
  await app.text('￥9.00').waitFor()
  await app.button('完成').click()
  expect(await app.stored('goodsInfo')).toMatchObject({ type: 4, orderPriceList: [{ orderPrice: '10' }] })
})
