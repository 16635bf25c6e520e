/** Details of purchases and of returns to suppliers. Standalone companies review and void them here. */
import { showToast } from 'vant'
import { request, requestReply } from '@/service/api'
import { loadAloneRights, loadDockRights, type Rights } from '@/service/rights'
import { askToConfirm, useReason } from '@/shell/dialogs'
import { onBack } from '@/shell/screen'
import { open, relaunch, stack } from '@/shell/stack'
import { write } from '@/store/storage'
import type { EditedPurchase } from '@/store/supplierGoods'
import { userInfo, userParams } from '@/store/user'
import type { DetailFlow, DocumentAction } from '@/trade/documents/detail'
import type { GoodsEntry } from '@/trade/documents/documents'
import { sharesPrices } from '@/trade/documents/orderPicture'
import {
  type PurchaseOrder,
  printPurchase,
  purchasePicture,
  purchaseReturnPicture,
  readPurchase,
} from '@/trade/documents/purchaseOrder'
import { toCents, toYuan, yuan } from '@/utils/money'
import { phrase } from '@/utils/text'
import { approvalOf, purchaseStatuses, returnStatuses } from './purchases'

const folder = '/pages/order/orderList_alone'

const goodsOf = ({ lines }: PurchaseOrder, showsBarcode = true): GoodsEntry[] =>
  lines.map((line) => ({
    goodsName: line.goodsName,
    picture: line.imageUrl ?? line.goodsImgUrl,
    counts: [[phrase`${line.goodsUnit} 数量：`, line.num]],
    price: line.price,
    amount: line.amount,
    notes: showsBarcode && line.barcode ? [`条码：${line.barcode}`] : [],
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
  rights: loadDockRights,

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
    actions: [],
  }),
})

interface AlonePurchase
  extends PurchaseOrder,
    Partial<Pick<EditedPurchase, 'editList' | 'supplierId' | 'warehouseId'>> {
  id: number
  /** 1: to be reviewed, 2: nothing received yet, 4: partly received. */
  sheetStatus: number
  sheetStatusStr: string
  isFinish: boolean
  /** Allowed kinds of goods receipt. 1: direct, 2: every line is counted, 0: both. */
  warehousingType: number
  businessDiscount?: number
}

const checkReviewRight = ({ purchaseOrderReview }: Rights) => {
  if (!purchaseOrderReview) showToast('无操作权限，请联系管理员')
  return purchaseOrderReview
}

function actionsOf(order: AlonePurchase, rights: Rights, askReason: ReturnType<typeof useReason>): DocumentAction[] {
  const { id: purchaseOrderId, sheetNo, sheetStatus, warehousingType } = order
  const { companyId, id: sysUserId } = userInfo()
  if (order.isFinish) return []

  async function change(...params: Parameters<typeof request>) {
    await request(...params)
    write('editPurseSheetNo', sheetNo)
    return true
  }
  async function voidOrder() {
    const invalidReason = await askReason({
      header: `是否确定作废单号为${sheetNo}的采购单?`,
      confirmText: '作废',
    })
    if (invalidReason === undefined) return
    return change('invalidPurchaseOrderAlone', { companyId, sysUserId, purchaseOrderId, invalidReason })
  }
  async function review() {
    if (!checkReviewRight(rights)) return
    if (!(await askToConfirm({ content: '是否确定审核该采购单?', confirmText: '审核' }))) return
    return change('reviewPurchaseOrderAlone', { companyId, sysUserId, purchaseOrderId })
  }
  function edit() {
    write('purchaseOrderDetailInfo', { ...order, editList: order.editList ?? [], goodsInfoList: order.lines })
    write('operType', 2)
    open('/pages/order/purchaseOrder_alone/supplierBuck')
  }
  const receive = (type: 1 | 2) => async () => {
    await request('updatePurchaseOrderAloneStatus', { companyId, sysUserId, sheetNo, warehousingType: type })
    open(`${folder}/${type === 1 ? 'inWarehouse' : 'checkInWarehouse'}`, { sheetNo })
  }

  if (sheetStatus === 1) {
    return [
      { text: '作废', look: 'danger', run: voidOrder },
      { text: '编辑', run: edit },
      { text: '审核', look: 'primary', needsRights: true, run: review },
    ]
  }
  if (sheetStatus === 4) {
    return [{ text: '继续入库', look: 'primary', run: () => open(`${folder}/inWarehouse`, { sheetNo }) }]
  }
  if (sheetStatus !== 2) return []
  const receiptActions: DocumentAction[] = []
  if (warehousingType !== 2) receiptActions.push({ text: '直接入库', run: receive(1) })
  if (warehousingType !== 1) receiptActions.push({ text: '验收入库', run: receive(2) })
  return receiptActions
}

export function alonePurchase(sheetNo: string): DetailFlow<AlonePurchase> {
  const askReason = useReason()
  /**
   * The arrow in the title bar always leads to the list. So does the phone's back key after an edit: the saved edit
   * is below this screen and must not be opened again.
   */
  onBack((by) => {
    const wasEdited = stack.value[stack.value.length - 2]?.path.startsWith('/pages/order/purchaseOrder_alone/')
    if (by === 'backKey' && !wasEdited) return false
    relaunch(`${folder}/purchaseOrder`)
    return true
  })
  return {
    load: () => readPurchase('alone', sheetNo),
    rights: () => loadAloneRights(7),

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
      share: async () => purchasePicture(order, await sharesPrices()),
      actions: actionsOf(order, rights, askReason),
    }),
  }
}

interface PurchaseReturn extends PurchaseOrder {
  id: number
  sheetStatus: number
}

export function purchaseReturn(sheetNo: string): DetailFlow<PurchaseReturn> {
  const askReason = useReason()

  function actions({ id: refundPurchaseOrderId, sheetStatus }: PurchaseReturn): DocumentAction[] {
    if (sheetStatus !== 1) return []
    const key = { ...userParams(), refundPurchaseOrderId }

    async function change(...args: Parameters<typeof requestReply>) {
      const { msg } = await requestReply(...args)
      showToast(msg)
      write('editPurseSheetNo', sheetNo)
      return true
    }
    async function voidOrder() {
      const invalidReason = await askReason({ header: '确定作废该退货单吗？', confirmText: '作废' })
      if (invalidReason === undefined) return
      return change('invalidRefundPurchaseOrderAlone', { ...key, invalidReason })
    }
    async function review() {
      if (!(await askToConfirm({ content: '确定通过该退货单审核吗？', confirmText: '审核' }))) return
      return change('reviewRefundPurchaseOrderAlone', key)
    }
    return [
      { text: '作废', look: 'danger', run: voidOrder },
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
      share: async () => purchaseReturnPicture(order, await sharesPrices()),
      actions: actions(order),
    }),
  }
}
