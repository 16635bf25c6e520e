import type { ApiName } from '../src/service/endpoints.ts'
import type { Page } from '../src/shell/routes.ts'
import { test } from './app.ts'

const folder = '/pages/customer/customerInfo_alone'

test('a null list is shown as empty; a missing record can be loaded again', async ({ app }) => {
  const lists: [Page, ApiName, unknown][] = [
    [`${folder}/customerListOrder`, 'getAllReceptionUserInfoAlone', { list: null, totalCount: null }],
    [`${folder}/editCustomerBasePage/allCustomerAddrList`, 'getCustomerAddressListInfo', null],
    [`${folder}/valetOrder_dock`, 'getValetOrderBucketInfoAlone', null],
  ]
  const [customer] = app.office.model.customers
  for (const [page, api, data] of lists) {
    app.office.reply(api, () => data)
    await app.open(page, { userId: customer.id }, { selectCustomer: customer })
    await app.text('暂无相关数据').waitFor()
  }
  app.office.reply('getReceptionUserDetailAlone', () => null)
  await app.open(`${folder}/customerDetail`, { userId: customer.id })
  await app.button('重试').waitFor()
  app.office.reply('getReceptionUserDetailAlone')
  await app.button('重试').click()
  await app.button('编辑资料').waitFor()
})
