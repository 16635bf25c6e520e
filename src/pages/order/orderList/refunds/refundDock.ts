/** Detail of a customer return in a connected company. It can be approved, rejected and printed here. */
import { showToast } from 'vant'
import { loadDockRights, type Rights } from '@/service/rights'
import { custLevelTag } from '@/store/customer'
import { userInfo } from '@/store/user'
import { confirmAndRequest, type DetailFlow, type DocumentAction } from '@/trade/documents/detail'
import { printRefundOrder, type RefundOrder, readRefundOrder } from '@/trade/documents/refundOrder'
import { yuan } from '@/utils/money'
import { maskText, phrase } from '@/utils/text'
import { refundGoods, refundStatuses } from './refunds'

interface DockRefund extends RefundOrder {
  id: number
  status: number
  custLevel: string | number
  userPhone?: string
  userAddr?: string
  branchName: string
  sysUserName: string
  gmtReview?: string
}

function actionsOf({ id: refundId, status, amount: totalAmount }: DockRefund, rights: Rights): DocumentAction[] {
  if (status !== 1) return []
  const { companyId, roleId, id: sysUserId } = userInfo()
  const key = { companyId, roleId, sysUserId, refundId }
  const reject = () =>
    confirmAndRequest({ content: '是否确定驳回申请?', destroys: true }, 'invaildRefundOrderDock', key)
  const approve = () =>
    confirmAndRequest({ content: '是否确定审核退货单?' }, 'reviewRefundOrderDock', { ...key, totalAmount })

  /** All users see the buttons. Without the right, a tap shows a message instead. */
  return [
    {
      text: '驳回申请',
      look: 'danger',
      needsRights: true,
      run: () => (rights.refundOrderInvalid ? reject() : showToast('您没有驳回退货单的权限!')),
    },
    {
      text: '退单审核',
      look: 'primary',
      needsRights: true,
      run: () => (rights.reviewRefundOrder ? approve() : showToast('您没有审核退货单的权限!')),
    },
  ]
}

export const dockRefund = (sheetNo: string): DetailFlow<DockRefund> => ({
  once: true,
  load: () => readRefundOrder('dock', sheetNo),
  rights: loadDockRights,

  view: (order, rights) => ({
    number: order.refundOrderNo,
    tag: refundStatuses[order.status],
    customer: {
      name: order.customer,
      level: custLevelTag(order.custLevel),
      contact: maskText(order.userPhone ?? '', 3),
      address: order.userAddr,
    },
    goodsTitle: phrase`仓库：${order.branchName}`,
    goods: refundGoods(order),
    kinds: order.goodsCount,
    facts: [
      ['申请退款', yuan(order.amount), true],
      ['业务员', order.sysUserName],
      ['申请时间', order.gmtRefund],
      ['退款时间', order.gmtReview],
    ],
    print: rights.refundOrderPrint ? () => printRefundOrder(order) : undefined,
    actions: actionsOf(order, rights),
  }),
})
