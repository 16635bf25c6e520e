import type { Page } from '../src/shell/routes.ts'
import type { ApiName } from '../src/utils/serverice.ts'
import { test } from './app.ts'

const customers = '/pages/customer/customerInfo_alone'

test('a list that is null is empty, a record that is missing can be asked for again', async ({ app }) => {
  const lists: [Page, ApiName, unknown][] = [
    [`${customers}/customerListOrder`, 'getAllReceptionUserInfoAlone', { list: null, totalCount: null }],
    [`${customers}/editCustomerBasePage/allCustomerAddrList`, 'getCustomerAddressListInfo', null],
    [`${customers}/valetOrder_dock`, 'getValetOrderBucketInfoAlone', null],
  ]
  const [customer] = app.office.model.customers
  for (const [page, api, data] of lists) {
    app.office.reply(api, () => data)
    await app.open(page, { userId: customer.id }, { selectCustomer: customer })
    await app.text('暂无相关数据').waitFor()
  }
  app.office.reply('getReceptionUserDetailAlone', () => null)
  await app.open(`${customers}/customerDetail`, { userId: customer.id })
  await app.button('重试').waitFor()
  app.office.reply('getReceptionUserDetailAlone')
  await app.button('重试').click()
  await app.button('编辑资料').waitFor()
})
