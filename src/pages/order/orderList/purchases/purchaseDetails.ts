/** The details of purchases, and of what went back to suppliers: standalone companies review and void them here. */
import { showToast } from 'vant'
import { onBack } from '@/shell/screen'
import { open, relaunch, stack } from '@/shell/stack'
import { write } from '@/store/storage'
import { getCompanyConfiguration } from '@/store/store'
import type { EditedPurchase } from '@/store/supplierGoods'
import { userInfo } from '@/store/user'
import type { Deed, DetailFlow } from '@/trade/detail'
import type { GoodsEntry } from '@/trade/documents'
import {
  type PurchaseOrder,
  printPurchase,
  purchasePicture,
  purchaseReturnPicture,
  readPurchase,
} from '@/trade/purchaseOrder'
import { ask, askReply } from '@/utils/ask'
import { toCents, toYuan, yuan } from '@/utils/money'
import { aloneRights, dockRights, type Rights } from '@/utils/rights'
import { submitPop, useReason } from '@/utils/submitPop'
import { phrase } from '@/utils/util'
import { approvalOf, purchaseStatuses, returnStatuses } from './purchases'

const folder = '/pages/order/orderList_alone'

const goodsOf = ({ lines }: PurchaseOrder, tellsCode = true): GoodsEntry[] =>
  lines.map((line) => ({
    goodsName: line.goodsName,
    picture: line.imageUrl ?? line.goodsImgUrl,
    counts: [[phrase`${line.goodsUnit} 数量：`, line.num]],
    price: line.price,
    amount: line.amount,
    notes: tellsCode && line.barcode ? [`条码：${line.barcode}`] : [],
  }))

interface DockPurchase extends PurchaseOrder {
  approveFlag?: number | string
  approve_flag?: string
  delFlag?: number | string
  branchName: string
}

export const dockPurchase = (sheetNo: string): DetailFlow<DockPurchase> => ({
  once: true,
  load: () => readPurchase('dock', sheetNo),
  rights: dockRights,

  view: (order, rights) => ({
    number: sheetNo,
    tag: approvalOf(order),
    head: [
      ['供应商', order.supName],
      ['仓库', order.branchName],
      ['采购员', order.operName],
    ],
    goodsTitle: '采购商品',
    goods: goodsOf(order, false),
    facts: [['采购金额', yuan(order.totalAmount), true]],
    remark: order.remark,
    print: rights.purchaseOrderPrint ? (remark) => printPurchase('dock', { ...order, remark }) : undefined,
    deeds: [],
  }),
})

interface AlonePurchase extends PurchaseOrder, Pick<EditedPurchase, 'editList' | 'supplierId' | 'warehouseId'> {
  id: number
  /** 1 to be reviewed, 2 waits for its goods, 4 for the rest of them. */
  sheetStatus: number
  sheetStatusStr: string
  isFinish: boolean
  /** How its goods may be taken into stock: 1 at once, 2 checked line by line, 0 either way. */
  warehousingType: number
  businessDiscount?: number
}

const mayReview = ({ purchaseOrderReview }: Rights) => {
  if (!purchaseOrderReview) showToast('无操作权限，请联系管理员')
  return purchaseOrderReview
}

function deedsOf(order: AlonePurchase, rights: Rights, askReason: ReturnType<typeof useReason>): Deed[] {
  const { id: purchaseOrderId, sheetNo, sheetStatus, warehousingType } = order
  const { companyId, id: sysUserId } = userInfo()
  if (order.isFinish) return []

  async function change(...request: Parameters<typeof ask>) {
    await ask(...request)
    write('editPurseSheetNo', sheetNo)
    return true
  }
  async function invalidate() {
    const invalidReason = await askReason({
      header: `是否确定作废单号为${sheetNo}的采购单?`,
      confirmText: '作废',
    })
    if (invalidReason === undefined) return
    return change('invalidPurchaseOrderAlone', { companyId, sysUserId, purchaseOrderId, invalidReason })
  }
  async function review() {
    if (!mayReview(rights)) return
    if (!(await submitPop({ content: '是否确定审核该采购单?', confirmText: '审核' }))) return
    return change('reviewPurchaseOrderAlone', { companyId, sysUserId, purchaseOrderId })
  }
  function edit() {
    write('purchaseOrderDetailInfo', { ...order, goodsInfoList: order.lines })
    write('operType', 2)
    open('/pages/order/purchaseOrder_alone/supplierBuck')
  }
  const receive = (way: 1 | 2) => async () => {
    await ask('updatePurchaseOrderAloneStatus', { companyId, sysUserId, sheetNo, warehousingType: way })
    open(`${folder}/${way === 1 ? 'inWarehouse' : 'checkInWarehouse'}`, { sheetNo })
  }

  if (sheetStatus === 1) {
    return [
      { text: '作废', look: 'danger', run: invalidate },
      { text: '编辑', run: edit },
      { text: '审核', look: 'primary', run: review },
    ]
  }
  if (sheetStatus === 4) {
    return [{ text: '继续入库', look: 'primary', run: () => open(`${folder}/inWarehouse`, { sheetNo }) }]
  }
  if (sheetStatus !== 2) return []
  const ways: Deed[] = []
  if (warehousingType !== 2) ways.push({ text: '直接入库', run: receive(1) })
  if (warehousingType !== 1) ways.push({ text: '验收入库', run: receive(2) })
  return ways
}

export function alonePurchase(sheetNo: string): DetailFlow<AlonePurchase> {
  const askReason = useReason()
  /** An edit leaves no list below, and nobody is to go back into one that is saved. */
  onBack((by) => {
    const wasEdited = stack.value[stack.value.length - 2]?.path.startsWith('/pages/order/purchaseOrder_alone/')
    if (by !== 'code' && !wasEdited) return false
    relaunch(`${folder}/purchaseOrder`)
    return true
  })
  return {
    load: () => readPurchase('alone', sheetNo),
    rights: () => aloneRights(7),

    view: (order, rights) => ({
      number: sheetNo,
      tag: purchaseStatuses[order.sheetStatusStr],
      head: [
        ['供应商', order.supplierName],
        ['仓库', order.warehouseName],
        ['采购员', order.purchaseName],
      ],
      goodsTitle: '采购商品',
      goods: goodsOf(order),
      facts: [
        ['采购金额', yuan(order.purchaseAmount)],
        ['实际采购', `￥${toYuan(toCents(order.purchaseAmount) - toCents(order.businessDiscount))}`, true],
        ['备注', order.remark],
      ],
      print: () => printPurchase('alone', order),
      share: async () => purchasePicture(order, (await getCompanyConfiguration()).isShareShowPrice),
      deeds: deedsOf(order, rights, askReason),
    }),
  }
}

interface PurchaseReturn extends PurchaseOrder {
  id: number
  sheetStatus: number
}

export function purchaseReturn(sheetNo: string): DetailFlow<PurchaseReturn> {
  const askReason = useReason()

  function deeds({ id: refundPurchaseOrderId, sheetStatus }: PurchaseReturn): Deed[] {
    if (sheetStatus !== 1) return []
    const { companyId, id: sysUserId } = userInfo()
    const order = { companyId, sysUserId, refundPurchaseOrderId }

    async function change(...request: Parameters<typeof askReply>) {
      const { msg } = await askReply(...request)
      showToast(msg)
      write('editPurseSheetNo', sheetNo)
      return true
    }
    async function invalidate() {
      const invalidReason = await askReason({ header: '确定作废该退货单吗？', confirmText: '作废' })
      if (invalidReason === undefined) return
      return change('invalidRefundPurchaseOrderAlone', { ...order, invalidReason })
    }
    async function review() {
      if (!(await submitPop({ content: '确定通过该退货单审核吗？', confirmText: '审核' }))) return
      return change('reviewRefundPurchaseOrderAlone', order)
    }
    return [
      { text: '作废', look: 'danger', run: invalidate },
      { text: '审核', look: 'primary', run: review },
    ]
  }

  return {
    load: () => readPurchase('refund', sheetNo),

    view: (order) => ({
      number: sheetNo,
      tag: returnStatuses[order.sheetStatus],
      head: [
        ['供应商', order.supplierName],
        ['仓库', order.warehouseName],
        ['操作人', order.refundPurchaseName],
        ['备注', order.remark],
      ],
      goodsTitle: '商品明细',
      goods: goodsOf(order),
      facts: [['退货总计', yuan(order.totalAmount), true]],
      print: () => printPurchase('refund', order),
      share: async () => purchaseReturnPicture(order, (await getCompanyConfiguration()).isShareShowPrice),
      deeds: deeds(order),
    }),
  }
}
