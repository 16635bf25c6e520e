/** Detail of a sales order in a standalone company. It can be accepted, reviewed, shipped and cancelled here. */
import { showSuccessToast } from 'vant'
import { keepOpenOnError } from '@/composables/actions'
import { requestReply, showError } from '@/service/api'
import { getCompanyConfiguration } from '@/service/companyConfig'
import { loadAloneRights, type Rights } from '@/service/rights'
import { askToConfirm, useReason } from '@/shell/dialogs'
import { open } from '@/shell/stack'
import { hasDamageNote, signsByPhoto } from '@/store/companySwitches'
import { write } from '@/store/storage'
import { store } from '@/store/store'
import { userInfo } from '@/store/user'
import type { DetailFlow, DocumentAction, Fact } from '@/trade/documents/detail'
import { type DocumentLine, sharesPrices } from '@/trade/documents/orderPicture'
import { printReceipt } from '@/trade/documents/printReceipt'
import { readSalesOrder, type SalesOrder, salesOrderPicture } from '@/trade/documents/salesOrder'
import { briefAmount, yuan } from '@/utils/money'
import { phrase } from '@/utils/text'
import { aloneStatus, origins, payStatuses } from './statuses'

interface AloneLine extends DocumentLine {
  goodsImageUrl?: string
  /** The delivered quantity. */
  realNum?: number
}

interface AloneOrder extends SalesOrder {
  id: number
  levelName?: string
  warehouseId: number
  warehouseName: string
  /** Where the order was placed: a key of `origins`. */
  orderType: number
  orderStatus: number
  outStatus: number
  payWay: number
  payStatus: number
  isReceived: number
  isAccept: boolean
  isSorting: boolean
  isNotSort: boolean
  /** Nothing more will be sent out. */
  isStop: boolean
  discountTotalAmount?: number
  pickName?: string
  receivedAmount?: number
  arrearsAmount?: number
  returnGoodsAmount?: number
  orderDays?: number
  paymentDays?: number
  slippageDays?: number
  signForTime?: string
  waybillImageList?: string[]
  lines: AloneLine[]
}

const folder = '/pages/order/orderList_alone'

const openPayments = ({ id: orderId, sheetNo: orderSheetNo }: AloneOrder) =>
  open(`${folder}/paymentRecord`, { orderId, orderSheetNo })
const days = (count?: number) => (count == null || count < 0 ? '--' : `${count}天`)

/** Actions that change the order. Their confirmation dialogs stay open until the request has succeeded. */
function actionsOf(order: AloneOrder, rights: Rights, askReason: ReturnType<typeof useReason>): DocumentAction[] {
  const { id: orderId, sheetNo, warehouseId, orderStatus, isAccept, isSorting, isNotSort, isStop } = order
  const { companyId, id: sysUserId } = userInfo()

  const change = (...request: Parameters<typeof requestReply>) =>
    keepOpenOnError(async () => {
      const { msg } = await requestReply(...request)
      write('editOrderSheetNo', sheetNo)
      showSuccessToast(msg)
    })
  async function cancel() {
    const reason = await askReason({
      header: `是否确定取消单号为${sheetNo}的订单?`,
      act: (invalidReason) =>
        change('invalidOrderAlone', { companyId, sysUserId, orderId, invalidReason, sourceType: 4 })(),
    })
    return reason !== undefined
  }
  const review = () =>
    askToConfirm({
      content: `是否确定审核单号为${sheetNo}的订单?`,
      act: change('reviewOrderAlone', { companyId, sysUserId, orderId, sourceType: 4 }),
    })
  const accept = () =>
    askToConfirm({
      content: `单据号为${sheetNo}，是否确认接单？`,
      act: change('updateOrderMainAloneAccept', { companyId, orderId, sheetNo }),
    })
  const openOutbound = (type: 1 | 2) => () => {
    write('editOrderSheetNo', sheetNo)
    open(`${folder}/outboundDelivery`, { sheetNo, fromType: 1, warehouseId, id: orderId, type })
  }

  const isOpen = order.outStatus === 1 && orderStatus !== 8 && orderStatus !== 9
  const isPaidOnline = order.payWay === 1 && order.payStatus === 3
  const isNew = orderStatus === 1
  const awaitsAcceptance = rights.isOpenAccept && !isAccept
  const canSendOut = orderStatus === 2 && !isSorting && rights.orderOut && !isStop
  const actions: [isOffered: boolean, action: DocumentAction][] = [
    [isOpen && rights.orderCancel && (!isSorting || isNotSort), { text: '取消订单', look: 'danger', run: cancel }],
    [
      isNew && rights.orderUpdate && !isPaidOnline,
      { text: '修改订单', run: () => open(`${folder}/modifyOrder`, { sheetNo }) },
    ],
    [isNew && rights.orderReview && !awaitsAcceptance, { text: '审核', look: 'primary', run: review }],
    [isNew && rights.orderReview && awaitsAcceptance, { text: '确认接单', look: 'primary', run: accept }],
    [canSendOut, { text: '出库并终止', run: openOutbound(2) }],
    [canSendOut, { text: '出库', look: 'primary', run: openOutbound(1) }],
    [orderStatus === 4 && rights.orderDeliver, { text: '发货', look: 'primary', run: openOutbound(1) }],
  ]
  return actions.filter(([isOffered]) => isOffered).map(([, action]) => action)
}

export function aloneOrder(sheetNo: string): DetailFlow<AloneOrder> {
  const askReason = useReason()
  return {
    load: () => readSalesOrder('alone', sheetNo),
    async rights() {
      const configLoaded = getCompanyConfiguration().catch(showError) // if this fails, the last known one applies
      const [rights] = await Promise.all([loadAloneRights(2), configLoaded])
      return { ...rights, isOpenAccept: !!store.companyConfig.isOpenAccept }
    },

    view: (order, rights) => ({
      number: sheetNo,
      tag: aloneStatus(order, rights.isOpenAccept),
      customer: {
        name: order.businessName,
        level: order.levelName,
        contact: order.userPhone,
        address: order.userAddr,
      },
      goodsTitle: phrase`仓库：${order.warehouseName}`,
      goods: order.lines.map(({ goodsName, goodsImageUrl, barcode, goodsUnit, num, realNum, price, amount }) => ({
        goodsName,
        picture: goodsImageUrl,
        counts: [
          ['订货：', phrase`${num ?? 0}${goodsUnit}`],
          ['配送：', phrase`${realNum ?? 0}${goodsUnit}`],
        ],
        price,
        amount,
        notes: barcode ? [`条码：${barcode}`] : [],
      })),
      fold: '收起',
      facts: [
        ['订单金额', yuan(order.totalAmount)],
        ['优惠金额', yuan(order.discountTotalAmount)],
        ['应付金额', yuan(order.payAmount), true],
        ['业务员', order.saleMan],
        ['拣货员', order.pickName],
        ['下单时间', order.gmtCreate],
        ['订单来源', origins[order.orderType]],
      ],
      links: [
        ['出库记录', () => open(`${folder}/wholesaleOrder`, { voucherNo: sheetNo })],
        ['收款记录', () => openPayments(order), payStatuses[order.isReceived]],
      ],
      account: [
        ['预收款', yuan(order.receivedAmount)],
        ['欠款金额', yuan(order.arrearsAmount)],
        ['退款金额', `￥${briefAmount(order.returnGoodsAmount)}`],
        ['订单天数', days(order.orderDays)],
        ['客户账期', order.paymentDays === 0 ? '无限期' : days(order.paymentDays)],
        ['逾期天数', days(order.slippageDays)],
        ...(signsByPhoto() ? [['签收时间', order.signForTime] as Fact] : []),
      ],
      remark: order.remark,
      pictures: signsByPhoto() ? order.waybillImageList : undefined,
      print: [4, 5, 7].includes(order.orderStatus)
        ? (remark) =>
            printReceipt(
              {
                type: 1,
                isAlone: true,
                userName: order.businessName,
                sheetNo,
                orderTime: order.gmtCreate,
                totalAmt: order.totalAmount,
                totalNum: order.lines.length,
                remark,
              },
              order.lines.filter(({ realNum = 0 }) => realNum > 0),
            )
        : undefined,
      share: async (remark) => salesOrderPicture({ ...order, remark }, await sharesPrices(), hasDamageNote()),
      actions: actionsOf(order, rights, askReason),
    }),
  }
}
