/** Submits the carts of standalone companies for suppliers: purchases, returns and stock-in orders. */

import { loadBeforeSubmit } from '@/composables/actions'
import { requestReply } from '@/service/api'
import { read } from '@/store/storage'
import type { EditedPurchase, SupplierGoods, SupplierLine } from '@/store/supplierGoods'
import { userInfo } from '@/store/user'
import { linesOf, unitOf } from '../cart/units'

/** The parameters that identify a cart. */
export const supplierKey = () => ({
  companyId: userInfo().companyId,
  sysUserId: userInfo().id,
  supplierId: read('selectSupplier')?.id,
  warehouseId: read('selectBranchSupplier')?.id,
})

export const partyNames = () => [read('selectSupplier')?.supplierName, read('selectBranchSupplier')?.warehouseName]

/** One entry for each unit with a quantity. `toFields` returns the fields that differ between kinds of document. */
export const entriesOf = <Fields extends object>(
  list: SupplierGoods[],
  toFields: (line: SupplierLine, goods: SupplierGoods) => Fields,
) =>
  list.flatMap((goods) =>
    linesOf(goods)
      .filter(({ number }) => Number(number) > 0)
      .map((line) => ({
        ...toFields(line, goods),
        goodsId: line.goodsId,
        packId: line.packId,
        goodsUnit: unitOf(line),
        unitFactor: line.unitFactor,
        remark: goods.goodsRemark,
        isSpecification: goods.isSpecification,
      })),
  )

/** Data of a new order for the screen after the settlement. */
export interface PlacedOrder {
  sheetNo: string
  actualPurchaseAmount: number | string
  selectSupplierInfoName?: string
  branchName?: string
  /** The number of lines. */
  goodsListLength?: number
}

/** Submits a new document. */
export async function createDocument(
  api: 'createPurchaseOrderAlone' | 'createRefundPurchaseOrderAlone' | 'createInWarehouseOrderAlone',
  params: object,
): Promise<PlacedOrder> {
  const { supplierId, warehouseId } = supplierKey()
  const { data } = await requestReply(api, { ...params, supplierId, warehouseId }, { errAlert: false })
  return {
    sheetNo: data.sheetNo,
    actualPurchaseAmount: data.totalAmount,
    selectSupplierInfoName: data.supplierName,
    branchName: data.warehouseName,
  }
}

/**
 * Saves an order that is being edited. The service adds lines without an id, and an earlier save without a response may
 * have added them already: these get their ids from there first.
 */
export async function saveEdit(
  editList: SupplierGoods[],
  loadSaved: () => Promise<Pick<EditedPurchase, 'editList'>>,
  save: () => Promise<unknown>,
) {
  const newLines = editList.flatMap(linesOf).filter(({ id }) => !id)
  if (newLines.length) {
    const { editList: saved = [] } = await loadBeforeSubmit(loadSaved())
    const savedLines = saved.flatMap(linesOf)
    for (const line of newLines) {
      line.id = savedLines.find(({ goodsId, packId }) => goodsId === line.goodsId && packId === line.packId)?.id
    }
  }
  await save()
}
