import { type CompanyConfig, store } from '@/store/store'
import { userInfo } from '@/store/user'
import { request } from './api'

/** Reloads the configuration. The store keeps the old one until the response arrives, and if the request fails. */
export async function getCompanyConfiguration() {
  const { companyId } = userInfo()
  store.companyConfig = (await request<CompanyConfig | null>('getCompanyConfiguration', { companyId })) ?? {}
  return store.companyConfig
}

export async function getSysConfig() {
  store.isStartOrganization =
    (await request('getSysConfig', { companyId: userInfo().companyId }))?.isStartOrganization ?? false
}
