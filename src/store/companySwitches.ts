import { userInfo } from './user'

/**
 * Features that only some companies have. They are functions because another user may sign in. Some user records
 * contain the company id as a number.
 */
const forCompanies =
  (...ids: string[]) =>
  () =>
    ids.includes(String(userInfo().companyId))

/**
 * A separate warehouse for returns, other names for two kinds of stock movement, a tab with all picking tasks, the
 * picker's name in the packing review, and customers listed with their distance.
 */
export const hasWarehouseExtras = forCompanies('100853', '100002', '100875')
export const canPrioritizePicking = forCompanies('100912', '100002', '100875')
/** Picked goods are checked and packed before they are sent out. */
export const reviewsPickedOrders = forCompanies('100853', '100002', '100875', '100819', '100912')
/** Only managers (`isDefault`) add goods, and edit, stop and activate customers. */
export const onlyManagersEdit = forCompanies('100419')
/** Deliveries are signed for with photos. Goods have additional texts. */
export const signsByPhoto = forCompanies('100050', '100716', '100719')
export const hasLocationMap = forCompanies('100409')
/** Receipts ask customers to report damage within 24 hours. */
export const hasDamageNote = forCompanies('100471')
/** Large debts are shown in full, not in units of 10,000. */
export const showsPlainAmounts = forCompanies('100649')
/** Orders of chain customers can have promotions and another total than their fixed prices. */
export const isFranchiseExempt = forCompanies('100390')
export const showsGoodsSize = forCompanies('100269')
export const showsDriverRoute = forCompanies('100895', '100912')

const isRestrictedCompany = forCompanies('100009')
/** The home tab of this user's role shows only a few functions. */
export const hasRestrictedHome = () => isRestrictedCompany() && Number(userInfo().roleId) === 1872
