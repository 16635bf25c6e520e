/** Detail of an outbound order in a standalone company. It can be reviewed, voided and shipped here. */

import { request } from '@/service/api'
import { askToConfirm, useReason } from '@/shell/dialogs'
import { invalidateScreens } from '@/shell/screen'
import { open } from '@/shell/stack'
import { userInfo } from '@/store/user'
import type { DetailFlow, DocumentAction } from '@/trade/documents/detail'
import type { Status } from '@/trade/documents/documents'
import { yuan } from '@/utils/money'
import { maskText, phrase } from '@/utils/text'

interface OutboundOrder {
  id: number
  sheetNo: string
  /** 1: to be reviewed, 2: reviewed, 3: void, 5: shipped, 6: received. */
  sheetStatus: number
  /** The sales order that it belongs to. */
  orderSheetNo?: string
  orderStatus?: number
  userName: string
  userPhone?: string
  userAddr?: string
  levelName?: string
  warehouseName: string
  goodsInfoList?: {
    goodsName: string
    goodsImgUrl?: string
    goodsUnit: string
    outNum: number
    outPrice?: number
    subOutAmount?: number
  }[]
  outTotalAmount?: number
  operName?: string
  gmtOutWarehouse?: string
  memo?: string
}

const statuses: Record<number, Status> = { 1: ['待审核', 'todo'], 2: ['已审核', 'good'], 3: ['已作废', 'bad'] }

function actionsOf(order: OutboundOrder, askReason: ReturnType<typeof useReason>): DocumentAction[] {
  const { id, sheetNo, sheetStatus } = order
  const { companyId, id: userId } = userInfo()
  const isClosed = order.orderStatus === 8

  async function change(...params: Parameters<typeof request>) {
    await request(...params)
    void invalidateScreens() // also the list behind this screen
  }
  async function voidOrder() {
    const header = `是否确定作废单号为${sheetNo}的出库单?`
    const invaildReason = await askReason({ header, confirmText: '作废' })
    if (invaildReason === undefined) return
    return change('invaildOutOrderAlone', {
      companyId,
      reviewId: userId,
      id,
      sheetNo,
      status: 3,
      invaildReason,
      sourceType: 4,
      outSheetNo: sheetNo,
    })
  }
  async function review() {
    if (!(await askToConfirm({ content: `是否确定审核单号为${sheetNo}的出库单?` }))) return
    return change('reviewOutOrderAlone', { companyId, reviewId: userId, id, sheetNo })
  }
  async function cancelDelivery() {
    if (!(await askToConfirm({ content: '是否确定取消发货?', destroys: true }))) return
    return change('cancelDeliveryNew', {
      sysUserId: userId,
      companyId,
      outOrderId: id,
      outSheetNo: sheetNo,
      sourceType: 4,
    })
  }
  const ship = () => open('/pages/order/orderList_alone/outboundDelivery', { sheetNo, fromType: 2 })

  if (sheetStatus === 1) {
    return [
      { text: '作废', look: 'danger', run: voidOrder },
      { text: '审核', look: 'primary', run: review },
    ]
  }
  if (sheetStatus === 2 && !isClosed && order.orderSheetNo) return [{ text: '发货', look: 'primary', run: ship }]
  if (sheetStatus === 5 && !isClosed) return [{ text: '取消发货', look: 'danger', run: cancelDelivery }]
  return []
}

export function outboundOrder(sheetNo: string): DetailFlow<OutboundOrder> {
  const askReason = useReason()
  return {
    load: () => request('getOutOrderDetailInfoAlone', { companyId: userInfo().companyId, sheetNo }),

    view: (order) => ({
      number: order.sheetNo,
      tag: statuses[order.sheetStatus],
      customer: {
        name: order.userName,
        level: order.levelName,
        contact: maskText(order.userPhone ?? '', 3),
        address: order.userAddr,
      },
      goodsTitle: phrase`出库仓库：${order.warehouseName}`,
      goods: (order.goodsInfoList ?? []).map((line) => ({
        goodsName: line.goodsName,
        picture: line.goodsImgUrl,
        counts: [[phrase`${line.goodsUnit} 数量：`, line.outNum]],
        price: line.outPrice ?? 0,
        amount: line.subOutAmount ?? 0,
      })),
      facts: [
        ['出库总金额', yuan(order.outTotalAmount), true],
        ['操作员', order.operName],
        ['出库时间', order.gmtOutWarehouse],
        ...(order.memo ? [['备注', order.memo] as [string, string]] : []),
      ],
      actions: actionsOf(order, askReason),
    }),
  }
}
