import type { Goods } from '../backoffice/model/goods.ts'
import { ErrorReply } from '../backoffice/reply.ts'
import type { Mode } from '../src/store/user.ts'
import { type App, expect, test } from './app.ts'

const tab = '/pages/goods/goodsList'
const dock = '/pages/goods/goods_dock'

const userOf = (app: App, mode: Mode) => app.office.model.users.find((user) => user.dock === (mode === 'dock'))!
const card = (app: App, { barcode }: Goods) => app.screen.locator('article', { hasText: barcode })
const fillSearch = (app: App, text: string) => app.screen.getByPlaceholder('输入商品名称/货号/条形码').fill(text)

test.for(['dock', 'alone'] as const)('goods are searched, filtered and taken off sale: %s', async (mode, { app }) => {
  const { brands, classes, goods, goodsTags, suppliers } = app.office.model
  const api = mode === 'dock' ? 'getNewGoodsInfoList' : 'getGoodsInfoListAlone'
  const pages = () => app.sent(api).filter(({ pageSize }) => pageSize !== '1')
  const last = () => pages().at(-1)!

  const filter = { goodsBrand: brands[3], goodsPromoIdLis: goodsTags.slice(1, 3), isShowGoodsImg: [{ value: 0 }] }
  await app.open(tab, {}, { zqSysUserInfo: userOf(app, mode), goodsSearchInfo: filter, refreshList: true })
  const [firstTag, secondTag] = goodsTags.slice(1, 3).map(({ id }) => String(id))
  const filterParams = {
    dock: { goodsBrandCode: brands[3].typeNo, goodsPromoIds: `${firstTag},${secondTag}`, storeNo: '00' },
    alone: { goodsBrandId: String(brands[3].id), goodsPromoIdList: [firstTag, secondTag] },
  }[mode]
  await app.text('暂无相关数据').waitFor()
  expect(pages()).toMatchObject([{ ...filterParams, isHaveImage: '0', secondSelect: '', pageNum: '1' }])
  expect(app.sent(mode === 'dock' ? 'getPhonePowerInfoByUserDock' : 'getPowerInfoByUserAlone')).toHaveLength(1)

  await app.button('筛选').click()
  await app.screen.locator('[aria-pressed="true"]', { hasText: '无图' }).click()
  await app.button('有图').click()
  await app.text('主供应商').click()
  await app.button(suppliers[2].name).click()
  await app.button('确定').click()
  await app.button('确定').click()
  const { no, id } = suppliers[2]
  const supplierParams = mode === 'dock' ? { supcustNo: no } : { supplierId: String(id) }
  await expect.poll(last).toMatchObject({ ...filterParams, ...supplierParams, isHaveImage: '1' })
  await app.button('筛选').click()
  await app.button('重置').click()
  await expect.poll(last).toMatchObject({ isHaveImage: '' })

  await app.scan(goods[40].barcode, '扫码')
  await card(app, goods[40]).waitFor()
  await app.button('在售商品').click()
  await expect.poll(last).toMatchObject({ barcode: goods[40].barcode, keyWord: '', secondSelect: '1' })
  await app.button('所有商品').click()
  await fillSearch(app, '奶')
  await app.page.keyboard.press('Enter')
  await expect.poll(last).toMatchObject({ barcode: '', keyWord: '奶', secondSelect: mode === 'dock' ? '' : '0' })
  await app.button('商品分类').click()
  const drinks = classes.find(({ name }) => name === '乳品冷饮')!
  await app.page.getByRole('radio', { name: drinks.name }).click()
  await app.page.locator('.drawer').getByRole('button', { name: '确定' }).click()
  await expect.poll(last).toMatchObject({ keyWord: '奶', goodsTypeId: String(drinks.id) })
  await fillSearch(app, '奶茶') // not submitted yet

  const target = goods.filter(({ goodsName }) => goodsName.includes('奶') && !goodsName.includes('奶茶')).at(-1)!
  await app.screen.locator('.list-end').scrollIntoViewIfNeeded()
  await card(app, target).click({ trial: true }) // waits until scrolling has ended
  expect(last()).toMatchObject({ keyWord: '奶', pageNum: '2' })
  const scrollTop = await app.screen.evaluate((screen) => screen.scrollTop)
  const pageCount = pages().length
  await card(app, target).click()
  await app.button('下架').click()
  await app.answer('确定下架该商品?')
  await app.button('上架').waitFor()
  await app.button('返回').click()
  await card(app, target).getByText('上架').waitFor()
  expect(await app.screen.evaluate((screen) => screen.scrollTop)).toBe(scrollTop)
  expect(pages()).toHaveLength(pageCount)
  expect(target.isShelve).toBe(false)
})

test('data is hidden when the user loses the right to see it; purchase prices need their own right', async ({
  app,
}) => {
  const [goods] = app.office.model.goods
  let rights: object | null = { goodsLook: true, goodsMaintain: true }
  app.office.reply('getPowerInfoByUserAlone', () => rights)
  await app.open(tab, {}, { zqSysUserInfo: userOf(app, 'alone') })
  await card(app, goods).click()
  await app.button('下架').waitFor()
  const levels = app.screen.locator('.wide td:first-child')
  const { levelName } = app.office.model.levels[0]
  expect((await levels.allInnerTexts())[0]).toBe(levelName)

  const release = app.holdReplies('getPowerInfoByUserAlone', () => ({ goodsLook: true, goodsInPrice: true }))
  await app.page.reload()
  await levels.first().waitFor()
  expect((await levels.allInnerTexts())[0]).toBe(levelName)
  release()
  await app.text('进货价').waitFor()
  expect(await app.button('编辑').isVisible()).toBe(false)

  rights = null // the service sends null for a user without rights
  app.office.reply('getPowerInfoByUserAlone', () => rights)
  await app.button('返回').click()
  await app.text('您没有查看商品信息的权限！').waitFor()
  expect(await app.screen.locator('article').count()).toBe(0)
  rights = { goodsLook: true }
  await app.text('客户').click()
  await app.text('商品').click()
  await card(app, goods).getByText('编辑').click()
  await app.toast('您没有编辑商品的权限!')
})

test('goods can be disabled and enabled again; in some companies only managers may add goods', async ({ app }) => {
  const [goods] = app.office.model.goods
  const salesman = { ...userOf(app, 'alone'), companyId: 100419, isDefault: false }
  await app.open(tab, {}, { zqSysUserInfo: salesman })
  const button = (name: string) => card(app, goods).getByRole('button', { name })
  app.office.reply('updateGoodsDisableStatusInfoAlone', () => {
    throw new ErrorReply(400, '商品还有未完成的订单')
  })
  await button('停用').click()
  await app.answer('确定停用该商品?')
  await app.toast('商品还有未完成的订单')
  app.office.reply('updateGoodsDisableStatusInfoAlone')
  await button('停用').dblclick()
  await app.answer('确定停用该商品?')
  await button('启用').click()
  await app.answer('确定启用该商品?')
  await button('停用').waitFor()
  const change = { companyId: 100419, disableType: 1, goodsId: goods.id, originType: 2, sysUserId: salesman.id }
  expect(app.sent('updateGoodsDisableStatusInfoAlone').slice(1)).toEqual([
    { ...change, setIsDisable: 1, businessType: 1 },
    { ...change, setIsDisable: 0, businessType: 2 },
  ])

  await app.button('新增商品').click()
  await app.toast('您没有新增商品的权限!')
  await card(app, goods).click()
  await app.button('下架').click()
  await app.toast('您没有上下架商品的权限!')
})

test('users of a store see its goods; details come from the main store unless stores are separate', async ({ app }) => {
  const [goods] = app.office.model.goods
  const user = { ...userOf(app, 'dock'), storeNo: '03', storeName: '城西店' }
  app.office.reply('getSysConfig', () => ({ isStartOrganization: false }))
  await app.open(tab, {}, { zqSysUserInfo: user })
  const storeNos = async () => {
    await card(app, goods).click()
    await app.text('基础信息').waitFor()
    await app.button('返回').click()
    return [app.sent('getNewGoodsInfoList').at(-1)!.storeNo, app.sent('getNewGoodsInfoDetail').at(-1)!.storeNo]
  }
  expect(await storeNos()).toEqual(['03', '00'])
  app.office.reply('getSysConfig')
  await app.page.reload()
  expect(await storeNos()).toEqual(['03', '03'])
  await app.button('筛选').click()
  await app.text('城西店').click() // users of a store can't choose another one
  await app.text('选择机构').waitFor()

  await app.store('zqSysUserInfo', userOf(app, 'dock'))
  await app.page.reload()
  await app.text('选择机构').click()
  await expect.poll(() => app.screen.locator('.chosen').allInnerTexts()).toEqual(['总部'])
  await app.button('滨江店').click()
  await app.button('确定').click()
  await app.button('确定').click()
  await card(app, goods).waitFor()
  expect(await storeNos()).toEqual(['01', '01'])

  await app.button('同步').click()
  await app.answer('确定同步商品信息?')
  await app.toast('操作成功')
  const { companyId, id } = userOf(app, 'dock')
  expect(app.sent('SyncGoodsInfo')).toEqual([{ companyId, sysUserId: String(id) }])
})

test('the store settings of goods can be edited only after they have loaded', async ({ app }) => {
  const goods = app.office.model.goods.find(({ packs }) => packs.length === 3)!
  goods.packs.push({ ...goods.packs[2], id: 99, unit: '托盘', isShow: false })
  app.office.reply('getNewGoodsInfoDetail', () => {
    throw new ErrorReply(400, '系统繁忙')
  })
  await app.open(`${dock}/editGoodsDetail`, { goodsId: goods.id, storeNo: '02' })
  await app.toast('系统繁忙')
  expect(await app.button('保存').isVisible()).toBe(false)
  app.office.reply('getNewGoodsInfoDetail')
  await app.button('重试').click()
  await app.text('售卖单位').waitFor()
  await app.button('返回').click() // no question: nothing has changed
  await expect.poll(() => app.page.url()).toContain('/pages/home/home')
  await app.open(`${dock}/editGoodsDetail`, { goodsId: goods.id, storeNo: '02' })

  await app.button('托盘').click()
  await app.toast('最多显示三个单位')
  for (const { unit } of goods.packs.slice(0, 3)) await app.button(unit).click()
  await app.toast('售卖单位不能为空！')
  await app.button('托盘').click()
  await app.screen.getByPlaceholder('请输入商品虚拟库存').fill('12.5箱')
  expect(await app.screen.getByPlaceholder('请输入商品描述').isDisabled()).toBe(true)
  await app.screen
    .locator('input[type=file]')
    .first()
    .setInputFiles({
      name: 'a.png',
      mimeType: 'image/png',
      buffer: Buffer.from(
        'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAAAAAA6fptVAAAACklEQVR4nGNgAAAAAgABSK+kcQAAAABJRU5ErkJggg==',
        'base64',
      ), // an invalid picture would disappear again
    })
  await app.screen.locator('.van-uploader').first().locator('img').nth(goods.pictures.length).waitFor()
  const pictures = [...goods.pictures, expect.stringContaining('/pictures/0')]
  await app.button('保存').click()
  await app.answer('是否确定提交修改')
  await app.toast('操作成功')
  expect(goods).toMatchObject({ virtualStock: 12, pictures, isRefund: goods.isRefund })
  expect(goods.packs.map(({ isShow }) => isShow)).toEqual([false, false, true, true])
})

test('goods are shared as a poster; a missing picture shows an error', async ({ app }) => {
  const [lost, goods] = app.office.model.goods
  lost.pictures = [`${app.host}/lost.png`]
  goods.pictures = []
  await app.open(tab, {}, { zqSysUserInfo: userOf(app, 'dock') })
  await card(app, lost).getByText('分享').click()
  await app.toast('分享图片生成失败！')
  const shared = app.page.waitForEvent('download')
  await card(app, goods).getByText('分享').click()
  expect((await shared).suggestedFilename()).toBe(`${goods.id}.png`)
  expect(app.sent('getGoodsUrlQrcode').at(-1)).toMatchObject({ goodsId: String(goods.id), packId: '0', isDock: 'true' })
})
