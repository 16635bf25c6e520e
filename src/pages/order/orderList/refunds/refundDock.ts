/** The detail of a refund order in a connected company: it is approved or refused, and printed. */
import { showToast } from 'vant'
import { custLevelTag } from '@/store/customer'
import { userInfo } from '@/store/user'
import { type Deed, type DetailFlow, decide } from '@/trade/detail'
import { printRefundOrder, type RefundOrder, readRefundOrder } from '@/trade/refundOrder'
import { yuan } from '@/utils/money'
import { dockRights, type Rights } from '@/utils/rights'
import { phrase, secretMemberName } from '@/utils/util'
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

function deedsOf({ id: refundId, status, amount: totalAmount }: DockRefund, rights: Rights): Deed[] {
  if (status !== 1) return []
  const { companyId, roleId, id: sysUserId } = userInfo()
  const order = { companyId, roleId, sysUserId, refundId }
  const refuse = () => decide('是否确定驳回申请?', 'invaildRefundOrderDock', order)
  const approve = () => decide('是否确定审核退货单?', 'reviewRefundOrderDock', { ...order, totalAmount })

  /** Everybody sees the buttons; who lacks the right is told so. */
  return [
    {
      text: '驳回申请',
      look: 'danger',
      run: () => (rights.refundOrderInvalid ? refuse() : showToast('您没有驳回退货单的权限!')),
    },
    {
      text: '退单审核',
      look: 'primary',
      run: () => (rights.reviewRefundOrder ? approve() : showToast('您没有审核退货单的权限!')),
    },
  ]
}

export const dockRefund = (sheetNo: string): DetailFlow<DockRefund> => ({
  once: true,
  load: () => readRefundOrder('dock', sheetNo),
  rights: dockRights,

  view: (order, rights) => ({
    number: order.refundOrderNo,
    tag: refundStatuses[order.status],
    customer: {
      name: order.customer,
      level: custLevelTag(order.custLevel),
      contact: secretMemberName(order.userPhone ?? '', 3),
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
    deeds: deedsOf(order, rights),
  }),
})
