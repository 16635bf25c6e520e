import { ErrorReply } from '../backoffice/reply.ts'
import { type Page, paths } from '../src/shell/routes.ts'
import { type App, enterText, expect, test } from './app.ts'

const dock = '/pages/commonPage/searchCommonPage'
const alone = '/pages/commonPage/searchCommonPage_alone'

const rows = (app: App) => app.screen.locator('.paged-list .van-cell')
const chosen = (app: App) => app.screen.locator('.chosen').allInnerTexts()
const expectClosed = (app: App) => expect.poll(() => app.page.url()).toContain('/pages/home/home')

async function search(app: App, text: string) {
  await enterText(app.screen.locator('input'), text)
  await app.screen.locator('.van-loading').waitFor({ state: 'detached' })
}

async function confirm(app: App) {
  await app.button('确定').click()
  await expectClosed(app)
}

test('the customer picker searches customers and returns the chosen one', async ({ app }) => {
  const [previous, , target] = app.office.model.customers.filter((row) => row.mobile)
  const filter = { statusList: [1], customerList: { id: previous.id } }
  await app.open(`${alone}/customerSelectList`, {}, { searchInfo: filter })
  await expect.poll(() => chosen(app)).toEqual([previous.businessName])
  await search(app, target.mobile.slice(3))
  await rows(app).click()
  app.office.reply('getAllReceptionUserInfoAlone', () => {
    throw new ErrorReply(300, '搜索失败')
  })
  await search(app, '')
  await app.toast('搜索失败')
  app.office.reply('getAllReceptionUserInfoAlone')
  expect(await chosen(app)).toEqual([target.businessName])
  expect(await rows(app).isDisabled()).toBe(true) // until a search has succeeded
  await app.button('返回').click()
  await expectClosed(app)
  expect(await app.stored('searchInfo')).toEqual(filter)

  await app.open(`${alone}/customerSelectList`)
  await app.text(target.businessName).click()
  await confirm(app)
  const { id, mobile } = target
  expect(await app.stored('searchInfo')).toMatchObject({ ...filter, customerList: { id, mobile } })
  expect(await app.stored('refreshSalesGoods')).toBe(true)

  await app.open(`${alone}/customerSelectList`)
  await expect.poll(() => chosen(app)).toEqual([target.businessName])
  await app.button('重置').click()
  await confirm(app)
  expect(await app.stored('searchInfo')).toEqual({ ...filter, customerList: {} })
})

test('an earlier choice never reappears after a new choice or a reset', async ({ app }) => {
  for (const path of [`${dock}/branchList`, `${dock}/goodsSearchList`, `${alone}/customerSelectList`] as const) {
    await app.open(path)
    const [earlier, newer] = [rows(app).nth(0), rows(app).nth(1)]
    await earlier.click()
    await confirm(app)

    await app.open(path)
    await expect.poll(() => chosen(app)).toEqual([await earlier.innerText()])
    await newer.click()
    await search(app, '')
    expect(await chosen(app)).toEqual([await newer.innerText()])
    await app.button('重置').click()
    await search(app, '')
    expect(await chosen(app)).toEqual([])
    await confirm(app)
  }
  expect(await app.stored('searchInfo')).toEqual({ branchInfo: {}, goodsInfo: {}, customerList: {} })
})

test('confirming before the list has loaded keeps the earlier choice', async ({ app }) => {
  const searchInfo = { customerList: { id: 5001 }, supplierInfo: { id: 3 } }
  app.office.reply('getAllReceptionUserInfoDock', () => new Promise(() => {}))
  app.office.reply('getNewSupplierInfoList', () => new Promise(() => {}))
  await app.open(`${dock}/customerSelectList`, {}, { searchInfo })
  await confirm(app)
  await app.open(`${dock}/supplierInfoList`)
  await confirm(app)
  expect(await app.stored('searchInfo')).toEqual(searchInfo)
})

test('required choices can’t be skipped', async ({ app }) => {
  const required: [Page, string, string][] = [
    [`${dock}/customerSelectList`, 'required', '请选择客户'],
    [`${alone}/branchList`, 'required', '请选择仓库'],
    [`${alone}/supplierInfoList`, 'require', '请选择供应商'],
  ]
  for (const [path, key, text] of required) {
    await app.open(path, { [key]: 'true' })
    await app.button('确定').click()
    await app.toast(text)
    expect(await app.stored('searchInfo')).toBe(null)
    await app.button('返回').click()
    await expectClosed(app)
  }
})

test('stock alerts store their warehouse separately', async ({ app }) => {
  await app.open(`${alone}/branchList`, { required: 'true', isInventoryAlertList: 'true' })
  await rows(app).nth(1).click()
  await confirm(app)
  expect(await app.stored('branchInfo_inventoryAlertList')).toMatchObject({ id: 202 })
  expect(await app.stored('searchInfo')).toBe(null)
  expect(await app.stored('refreshSalesGoods')).toBe(null)
})

test('“重置” selects the default payment account, unless the user has chosen another one in the meantime', async ({
  app,
}) => {
  const accounts = app.office.model.paymentAccounts
  await app.open(`${alone}/paymentAccountList`, {}, { searchInfo: { paymentAccountInfo: accounts[2] } })
  await expect.poll(() => chosen(app)).toEqual([accounts[2].accountName])
  await app.button('重置').click()
  await expect.poll(() => chosen(app)).toEqual([accounts[0].accountName])
  await confirm(app)
  expect(await app.stored('searchInfo')).toEqual({ paymentAccountInfo: accounts[0] })

  await app.open(`${alone}/paymentAccountList`)
  await rows(app).first().waitFor()
  const release = app.holdReplies('getPaymentAccountListAlone')
  await app.button('重置').click()
  await expect.poll(() => app.sent('getPaymentAccountListAlone').length).toBe(4)
  app.office.reply('getPaymentAccountListAlone')
  await search(app, accounts[1].accountName)
  await rows(app).click()
  release()
  await app.loaded()
  await confirm(app)
  expect(await app.stored('searchInfo')).toEqual({ paymentAccountInfo: accounts[1] })

  accounts[0].isDefault = false
  await app.open(`${alone}/paymentAccountList`)
  await app.button('重置').click()
  await rows(app).first().waitFor()
  await confirm(app)
  expect(await app.stored('searchInfo')).toEqual({})
})

/** For each picker: the stored field and the id that other screens need, in connected and in standalone companies. */
const fields: Record<string, [field: string, dock: string, alone?: string]> = {
  branchList: ['branchInfo', 'branchNo', 'id'],
  departmentList: ['departmentInfo', 'id'],
  businessList: ['businessList', 'businessCode', 'id'],
  priceList: ['priceInfo', 'value', 'id'],
  paymentAccountList: ['paymentAccountInfo', 'id'],
  customerSelectList: ['customerList', 'id'],
  customerRegionList: ['regionInfo', 'regionNo', 'regionId'],
  customerTypeList: ['customerTypeInfo', 'supTypeNo'],
  routeInfoList: ['routeInfo', 'id'],
  lineList: ['lineInfo', 'id'],
  goodsSearchList: ['goodsInfo', 'goodsId'],
  brandList: ['goodsBrand', 'id'],
  supplierInfoList: ['supplierInfo', 'id'],
  storeInfoList: ['storeInfo', 'storeNo'],
  goodsPromoList: ['goodsPromoInfo', 'id'],
  goodsClassify: ['goodsClassify', 'id'],
}

test.for([dock, alone])('every picker of %s returns the tapped row', async (folder, { app }) => {
  for (const path of paths.filter((page) => page.startsWith(`${folder}/`)) as Page[]) {
    const [field, dockKey, aloneKey = dockKey] = fields[path.split('/').pop()!]
    await app.open(path)
    const row = rows(app).nth(1)
    await row.click()
    const name = await row.innerText()
    expect(await chosen(app), path).toEqual([name])
    await confirm(app)
    const record = (await app.stored('searchInfo'))[field]
    expect(Object.values(record), path).toContain(name)
    expect(record, path).toHaveProperty(folder === dock ? dockKey : aloneKey)
  }
})
