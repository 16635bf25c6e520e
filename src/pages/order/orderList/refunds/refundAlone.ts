/** Detail of a customer return in a standalone company. It can be approved, rejected, edited, printed and shared here. */
import { showToast } from 'vant'
import { loadAloneRights, type Rights } from '@/service/rights'
import { open } from '@/shell/stack'
import { userInfo } from '@/store/user'
import { confirmAndRequest, type DetailFlow, type DocumentAction } from '@/trade/documents/detail'
import { type OrderPicture, sharesPrices } from '@/trade/documents/orderPicture'
import { printRefundOrder, type RefundOrder, readRefundOrder } from '@/trade/documents/refundOrder'
import { yuan } from '@/utils/money'
import { phrase } from '@/utils/text'
import { aloneRefundStatuses, refundGoods } from './refunds'

interface AloneRefund extends RefundOrder {
  id: number
  status: number
  isEdit: boolean
  levelName?: string
  mobile?: string
  detailAddr?: string
  warehouseName: string
  saleManName: string
  gmtReview?: string
  /** In Chinese capital numerals. */
  totalAmountStr?: string
  refundTotalNum: number
  lines: (RefundOrder['lines'][number] & {
    goodsId: number
    packId: number
    unitFactor: number
    isSpecification: boolean
  })[]
}

async function toPicture(order: AloneRefund): Promise<OrderPicture> {
  return {
    sheetNo: order.refundOrderNo,
    title: `【${userInfo().companyName}】退货单`,
    head: [
      [phrase`客户名称:${order.customer}`, phrase`手机号码:${order.mobile}`, `订单编号:${order.refundOrderNo}`],
      [phrase`业务员:${order.saleManName}`, phrase`退货时间:${order.gmtReview}`],
    ],
    columns: ['单位/规格', '退货量', '小计', '备注'],
    lines: order.lines.map((line) => ({ ...line, amount: line.amount || '' })),
    total: (await sharesPrices()) ? { words: order.totalAmountStr, amount: order.amount } : undefined,
    totalNum: order.refundTotalNum,
  }
}

function actionsOf({ id: refundOrderId, status, isEdit, lines }: AloneRefund, rights: Rights): DocumentAction[] {
  if (status !== 1) return []
  const { companyId, roleId, id: sysUserId } = userInfo()
  const key = { companyId, roleId, sysUserId, refundOrderId }

  function approve() {
    if (!lines.length) return showToast('商品不能为空!')
    const refundGoodsList = lines.map(({ goodsId, num, unitFactor, price, isSpecification, packId }) => ({
      goodsId,
      realNum: num,
      unitFactor,
      goodsPrice: price,
      isSpecification,
      packId,
    }))
    return confirmAndRequest({ content: '是否确定审核退货单?' }, 'reviewRefundOrderAlone', { ...key, refundGoodsList })
  }

  const actions: DocumentAction[] = [
    {
      text: '驳回申请',
      look: 'danger',
      needsRights: true,
      run: () => confirmAndRequest({ content: '是否确定驳回申请?', destroys: true }, 'invalidRefundOrderAlone', key),
    },
  ]
  const edit = () => open('/pages/order/orderList_alone/modifyRefundOrder', { id: refundOrderId })
  if (isEdit) actions.push({ text: '修改退货单', needsRights: true, run: edit })
  if (rights.refundOrderReview) actions.push({ text: '退单审核', look: 'primary', run: approve })
  return actions
}

export const aloneRefund = (refundOrderNo: string): DetailFlow<AloneRefund> => ({
  load: () => readRefundOrder('alone', refundOrderNo),
  rights: () => loadAloneRights(2),

  view: (order, rights) => ({
    number: order.refundOrderNo,
    tag: aloneRefundStatuses[order.status],
    customer: {
      name: order.customer,
      level: order.levelName,
      contact: order.mobile,
      address: order.detailAddr,
    },
    goodsTitle: phrase`仓库：${order.warehouseName}`,
    goods: refundGoods(order),
    kinds: order.goodsCount,
    facts: [
      ['申请退款', yuan(order.amount), true],
      ['业务员', order.saleManName],
      ['申请时间', order.gmtRefund],
      ['退款时间', order.gmtReview],
      ['备注', order.remark],
    ],
    print: () => printRefundOrder(order),
    share: () => toPicture(order),
    actions: actionsOf(order, rights),
  }),
})
