/** The detail of a refund order in a standalone company: it is approved, refused or edited, printed and shared. */
import { showToast } from 'vant'
import { open } from '@/shell/stack'
import { getCompanyConfiguration } from '@/store/store'
import { userInfo } from '@/store/user'
import { type Deed, type DetailFlow, decide } from '@/trade/detail'
import type { OrderPicture } from '@/trade/orderPicture'
import { printRefundOrder, type RefundOrder, readRefundOrder } from '@/trade/refundOrder'
import { yuan } from '@/utils/money'
import { aloneRights, type Rights } from '@/utils/rights'
import { phrase } from '@/utils/util'
import { refundGoods, refundStatuses } from './refunds'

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

async function describe(order: AloneRefund): Promise<OrderPicture> {
  const { isShareShowPrice } = await getCompanyConfiguration()
  return {
    sheetNo: order.refundOrderNo,
    title: `【${userInfo().companyName}】退货单`,
    head: [
      [phrase`客户名称:${order.customer}`, phrase`手机号码:${order.mobile}`, `订单编号:${order.refundOrderNo}`],
      [phrase`业务员:${order.saleManName}`, phrase`退货时间:${order.gmtReview}`],
    ],
    columns: ['单位/规格', '退货量', '小计', '备注'],
    lines: order.lines,
    total: isShareShowPrice ? { words: order.totalAmountStr, amount: order.amount } : undefined,
    totalNum: order.refundTotalNum,
  }
}

function deedsOf({ id: refundOrderId, status, isEdit, lines }: AloneRefund, rights: Rights): Deed[] {
  if (status !== 1) return []
  const { companyId, roleId, id: sysUserId } = userInfo()
  const order = { companyId, roleId, sysUserId, refundOrderId }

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
    return decide('是否确定审核退货单?', 'reviewRefundOrderAlone', { ...order, refundGoodsList })
  }

  const deeds: Deed[] = [
    {
      text: '驳回申请',
      look: 'danger',
      run: () => decide('是否确定驳回申请?', 'invalidRefundOrderAlone', order),
    },
  ]
  const edit = () => open('/pages/order/orderList_alone/modifyRefundOrder', { id: refundOrderId })
  if (isEdit) deeds.push({ text: '修改退货单', run: edit })
  if (rights.refundOrderReview) deeds.push({ text: '退单审核', look: 'primary', run: approve })
  return deeds
}

export const aloneRefund = (refundOrderNo: string): DetailFlow<AloneRefund> => ({
  load: () => readRefundOrder('alone', refundOrderNo),
  rights: () => aloneRights(2),

  view: (order, rights) => ({
    number: order.refundOrderNo,
    tag: refundStatuses[order.status],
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
    share: () => describe(order),
    deeds: deedsOf(order, rights),
  }),
})
