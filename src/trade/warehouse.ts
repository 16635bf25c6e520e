import type { Warehouse } from '@/store/searchInfo'
import { read, write } from '@/store/storage'
import { userInfo } from '@/store/user'
import { ask } from '@/utils/ask'

/**
 * The chosen warehouse of a standalone company, or, when the user may not use it any more, the first of his, which becomes
 * his default. One that has another name now counts as another one.
 */
export async function usableWarehouse(chosen: Warehouse): Promise<Warehouse> {
  const { companyId, id: sysUserId } = userInfo()
  const own = await ask<Warehouse[]>('getWarehouseListInfo', { companyId, sysUserId, keyWord: '' })
  const isChosen = ({ id, warehouseName }: Warehouse) =>
    String(id) === String(chosen.id) && warehouseName === chosen.warehouseName
  if (!own.length || own.some(isChosen)) return chosen

  const [{ id, warehouseName }] = own
  const user = read('zqSysUserInfo')
  if (user?.id === sysUserId) write('zqSysUserInfo', { ...user, branchId: id!, branchName: warehouseName! })
  return { ...chosen, id, warehouseName }
}
