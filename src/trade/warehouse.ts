import { computedLimitCompanyId } from '@/store/companySwitches'
import type { Warehouse } from '@/store/searchInfo'
import { read, write } from '@/store/storage'
import { type Mode, userInfo } from '@/store/user'
import { askList } from '@/utils/ask'
import { isEmpty } from '@/utils/util'

export const warehouseName = (mode: Mode, warehouse: Warehouse) =>
  mode === 'dock' ? warehouse.branchName : warehouse.warehouseName

/** The user's default warehouse; an empty record when he has none. */
export function ownWarehouse(mode: Mode): Warehouse {
  const { branchNo, branchId: id, branchName } = userInfo()
  if (isEmpty(branchName) && isEmpty(mode === 'dock' ? branchNo : id)) return {}
  return mode === 'dock' ? { branchNo, branchName } : { id, warehouseName: branchName }
}

async function usable(chosen: Warehouse, takesFirst = false, which = {}): Promise<Warehouse> {
  const { companyId, id: sysUserId } = userInfo()
  const own = await askList<Warehouse>('getWarehouseListInfo', { companyId, sysUserId, keyWord: '', ...which })
  const isChosen = ({ id, warehouseName }: Warehouse) =>
    String(id) === String(chosen.id) && warehouseName === chosen.warehouseName
  if (!own.length || (!takesFirst && own.some(isChosen))) return chosen

  const [{ id, warehouseName }] = own
  const user = read('zqSysUserInfo')
  if (user?.id === sysUserId) write('zqSysUserInfo', { ...user, branchId: id!, branchName: warehouseName! })
  return { ...chosen, id, warehouseName }
}

/**
 * The chosen warehouse of a standalone company, or, when the user may not use it any more, the first of his, which becomes
 * his default. One that has another name now counts as another one.
 */
export const usableWarehouse = (chosen: Warehouse) => usable(chosen)

/** The same for goods that go back. Some companies have a warehouse for them, with which every new entry begins. */
export const usableRefundWarehouse = (chosen: Warehouse, isNew: boolean) =>
  computedLimitCompanyId() ? usable(chosen, isNew, { isFirstRefundWarehouse: true }) : usable(chosen)
