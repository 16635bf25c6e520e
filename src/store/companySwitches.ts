import { userInfo } from './user'

/**
 * Behaviour that only some companies have. Each switch is asked anew, since the user may have changed. Some user records
 * hold the company's id as a number.
 */
const ofCompanies =
  (...ids: string[]) =>
  () =>
    ids.includes(String(userInfo().companyId))

export const computedLimitCompanyId = ofCompanies('100853', '100002', '100875')
export const computedLimitCompanyId100912 = ofCompanies('100912', '100002', '100875')
export const computedSortingAndReviewingCompanyId = ofCompanies('100853', '100002', '100875', '100819', '100912')
export const computedDefaultUserOnlyCompanyId = ofCompanies('100419')
export const computedSignPhotoCompanyId = ofCompanies('100050', '100716', '100719')
export const computedLocationMapCompanyId = ofCompanies('100409')
export const computedDamageNoteCompanyId = ofCompanies('100471')
export const computedPlainAmountCompanyId = ofCompanies('100649')
export const computedFranchiseExemptCompanyId = ofCompanies('100390')
export const computedGoodsSizeCompanyId = ofCompanies('100269')
export const computedDriverRouteCompanyId = ofCompanies('100895', '100912')

const inRestrictedCompany = ofCompanies('100009')
export const computedRestrictedHomeRole = () => inRestrictedCompany() && Number(userInfo().roleId) === 1872
