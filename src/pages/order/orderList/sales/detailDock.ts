/** Detail of a sales order in a connected company. It can be voided, edited or converted here. */
import { showToast } from 'vant'
import { loadDockRights, type Rights } from '@/service/rights'
import { open } from '@/shell/stack'
import { hasDamageNote } from '@/store/companySwitches'
import { custLevelTag } from '@/store/customer'
import { userInfo } from '@/store/user'
import { confirmAndRequest, type DetailFlow, type DocumentAction } from '@/trade/documents/detail'
import type { DocumentLine } from '@/trade/documents/orderPicture'
import { printReceipt } from '@/trade/documents/printReceipt'
import { readSalesOrder, type SalesOrder, salesOrderPicture } from '@/trade/documents/salesOrder'
import { briefAmount, yuan } from '@/utils/money'
import { phrase } from '@/utils/text'
import { dockStatus, origins, payStatuses } from './statuses'

interface DockLine extends DocumentLine {
  goodsType: number
  imageUrl?: string
  /** The same quantity in another unit. */
  fzUnitQty?: number
  fzUnit?: string
}

interface DockOrder extends SalesOrder {
  id: number
  custNo: string
  custLevel: string | number
  branchName: string
  orderWay: number
  /** 1: chain order, 2: wholesale order. */
  orderType: number
  orderStatus: number
  outStatus: number
  isTransferWholesale: boolean
  /** Status on the outside platform, as a number or as text. */
  hbOrderStatus: number | string
  payWay: number
  isPaid: number
  isReceived: number
  receivedAmount?: number
  arrearsAmount?: number
  totalRefundAmount?: number
  lines: DockLine[]
}

const folder = '/pages/order/orderList'
const goodsTypes: Record<number, string> = { 1: '秒杀', 2: '拼团', 3: '特价', 4: '组合套餐', 6: '赠品' }

const openAccount = ({ sheetNo: orderSheetNo, custNo, businessName }: DockOrder) =>
  open('/pages/home/contactAccount/contactAccountInfo', { orderSheetNo, custNo, businessName })

function voidOrder({ id }: DockOrder) {
  const { companyId, id: sysUserId, roleId } = userInfo()
  return confirmAndRequest({ content: '是否确定作废该订单?', destroys: true }, 'invaildOrderDock', {
    companyId,
    sysUserId,
    id,
    roleId,
  })
}

function actionsOf(order: DockOrder, rights: Rights): DocumentAction[] {
  const { sheetNo, outStatus, isTransferWholesale, orderStatus, orderType, hbOrderStatus, orderWay, payWay } = order
  if (orderStatus === 3) return []
  const isOpen = outStatus === 1 && !isTransferWholesale
  const isConvertible = orderType === 2 && !userInfo().isOffLine && ['1', '2'].includes(String(hbOrderStatus))
  /** The customer ordered on a phone, to be paid online or from the stored balance, and hasn't paid yet. */
  const awaitsPayment = orderWay === 3 && (payWay === 1 || payWay === 3) && order.isPaid === 0

  /** All users see the buttons. Without the right, a tap shows a message instead. */
  const action = (
    text: string,
    right: string,
    run: DocumentAction['run'],
    look?: DocumentAction['look'],
    name = text,
  ): DocumentAction => ({
    text,
    look,
    needsRights: true,
    run: () => (rights[right] ? run() : void showToast(`您没有${name}的权限!`)),
  })
  const actions: DocumentAction[] = []
  if (isOpen) {
    actions.push(action('作废', 'orderInvalid', () => voidOrder(order), 'danger', '作废订单'))
    actions.push(action('修改订单', 'orderUpdate', () => open(`${folder}/modifyOrder`, { sheetNo })))
  }
  if (isConvertible && !awaitsPayment) {
    actions.push(action('审核转单', 'orderTranWhole', () => open(`${folder}/orderTransfer`, { sheetNo }), 'primary'))
  }
  return actions
}

export const dockOrder = (sheetNo: string): DetailFlow<DockOrder> => ({
  load: () => readSalesOrder('dock', sheetNo),
  rights: loadDockRights,

  view: (order, rights) => ({
    number: sheetNo,
    tag: order.orderStatus !== 3 && order.outStatus === 3 ? ['已出库', 'good'] : dockStatus(order),
    customer: {
      name: order.businessName,
      level: custLevelTag(order.custLevel),
      contact: [order.userName, order.userPhone].filter(Boolean).join(' '),
      address: order.userAddr,
    },
    goodsTitle: phrase`仓库：${order.branchName}`,
    goods: order.lines.map((line) => ({
      goodsName: line.goodsName,
      picture: line.imageUrl,
      tag: goodsTypes[line.goodsType],
      counts: [
        [phrase`${line.goodsUnit} 数量：`, line.num ?? 0],
        ...(line.fzUnitQty ? [['辅助数量：', phrase`${line.fzUnitQty}${line.fzUnit}`] as [string, string]] : []),
      ],
      price: line.price,
      amount: line.amount,
      notes: line.remark ? [`备注：${line.remark}`] : [],
    })),
    fold: '收起',
    facts: [
      ['应付金额', yuan(order.payAmount), true],
      ['订单金额', yuan(order.totalAmount)],
      ['业务员', order.saleMan],
      ['下单时间', order.gmtOrder],
      ['订单来源', order.orderWay === 4 ? 'Harbeck拉取' : origins[order.orderWay]],
    ],
    links: [
      ['出库记录', () => open(`${folder}/wholesaleOrder`, { voucherNo: sheetNo })],
      ['收款记录', () => openAccount(order), payStatuses[order.isReceived]],
    ],
    account: [
      ['预收款', yuan(order.receivedAmount)],
      ['欠款金额', yuan(order.arrearsAmount)],
      ['退款金额', `￥${briefAmount(order.totalRefundAmount)}`],
    ],
    remark: order.remark,
    print: rights.orderPrint
      ? (remark) =>
          printReceipt(
            {
              type: 1,
              userName: order.userName,
              sheetNo,
              orderTime: order.gmtOrder,
              totalAmt: order.totalAmount,
              totalNum: order.lines.length,
              remark,
            },
            order.lines,
          )
      : undefined,
    share: (remark) => salesOrderPicture({ ...order, remark }, true, hasDamageNote()),
    actions: actionsOf(order, rights),
  }),
})
