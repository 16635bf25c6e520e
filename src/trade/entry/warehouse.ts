import { requestList } from '@/service/api'
import { hasWarehouseExtras } from '@/store/companySwitches'
import type { Warehouse } from '@/store/searchInfo'
import { read, write } from '@/store/storage'
import { type Mode, userInfo } from '@/store/user'
import { isEmpty } from '@/utils/text'

export const warehouseName = (mode: Mode, warehouse: Warehouse) =>
  mode === 'dock' ? warehouse.branchName : warehouse.warehouseName

/** The user's default warehouse, or an empty record. */
export function ownWarehouse(mode: Mode): Warehouse {
  const { branchNo, branchId: id, branchName } = userInfo()
  if (isEmpty(branchName) && isEmpty(mode === 'dock' ? branchNo : id)) return {}
  return mode === 'dock' ? { branchNo, branchName } : { id, warehouseName: branchName }
}

async function findUsable(chosen: Warehouse, prefersFirst = false, filter = {}): Promise<Warehouse> {
  const { companyId, id: sysUserId } = userInfo()
  const list = await requestList<Warehouse>('getWarehouseListInfo', { companyId, sysUserId, keyWord: '', ...filter })
  const isChosen = ({ id, warehouseName }: Warehouse) =>
    String(id) === String(chosen.id) && warehouseName === chosen.warehouseName
  if (!list.length || (!prefersFirst && list.some(isChosen))) return chosen

  const [{ id, warehouseName }] = list
  const user = read('zqSysUserInfo')
  if (user?.id === sysUserId) write('zqSysUserInfo', { ...user, branchId: id!, branchName: warehouseName! })
  return { ...chosen, id, warehouseName }
}

/**
 * Returns the selected warehouse of a standalone company. If it was renamed or the user may not use it any more,
 * returns the first of the user's warehouses and makes it the default.
 */
export const usableWarehouse = (chosen: Warehouse) => findUsable(chosen)

/** The same for returns. Some companies have a separate warehouse for them, preselected for every new return. */
export const usableRefundWarehouse = (chosen: Warehouse, isNew: boolean) =>
  hasWarehouseExtras() ? findUsable(chosen, isNew, { isFirstRefundWarehouse: true }) : findUsable(chosen)
