import { userInfo } from './user'

/**
 * Features that only some companies have. They are functions because another user may sign in. Some user records
 * contain the company id as a number.
 */
const forCompanies =
  (...ids: string[]) =>
  () =>
    ids.includes(String(userInfo().companyId))

export const computedLimitCompanyId = forCompanies('100853', '100002', '100875')
export const computedLimitCompanyId100912 = forCompanies('100912', '100002', '100875')
export const computedSortingAndReviewingCompanyId = forCompanies('100853', '100002', '100875', '100819', '100912')
export const computedDefaultUserOnlyCompanyId = forCompanies('100419')
export const computedSignPhotoCompanyId = forCompanies('100050', '100716', '100719')
export const computedLocationMapCompanyId = forCompanies('100409')
export const computedDamageNoteCompanyId = forCompanies('100471')
export const computedPlainAmountCompanyId = forCompanies('100649')
export const computedFranchiseExemptCompanyId = forCompanies('100390')
export const computedGoodsSizeCompanyId = forCompanies('100269')
export const computedDriverRouteCompanyId = forCompanies('100895', '100912')

const isRestrictedCompany = forCompanies('100009')
export const computedRestrictedHomeRole = () => isRestrictedCompany() && Number(userInfo().roleId) === 1872
