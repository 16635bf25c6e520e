import { amountOf, dueOf, type Order, paidOf } from '../model/orders.ts'
import { cents } from '../model/random.ts'
import { daysSince, stamp } from '../model/time.ts'
import type { Model } from '../model.ts'
import { type Answers, type Params, pageOf, Refuse } from '../reply.ts'
import { isAny, names } from './orders.ts'

const total = (amounts: number[]) => cents(amounts.reduce((sum, amount) => sum + amount, 0))

/** The customers who owe something, with their unpaid orders and their last payment. */
function debtors(params: Params, { customers, orders, staff, warehouses }: Model) {
  const { keyWord = '', statusStr, userOrigin, custLevel, LevelId = custLevel, warehouseId, branchNo } = params
  return customers.flatMap((customer) => {
    const own = orders.filter((order) => order.customerId === customer.id)
    const unpaid = own.filter((order) => dueOf(order) > 0)
    const salesman = staff.find(({ id }) => id === customer.salesmanId)!
    const isWanted =
      unpaid.length &&
      `${customer.businessName} ${customer.realName} ${customer.mobile}`.includes(keyWord) &&
      names(statusStr, customer.status) &&
      names(userOrigin, customer.origin) &&
      isAny(customer.levelId, LevelId) &&
      isAny(customer.warehouseId, warehouseId) &&
      isAny(warehouses.find(({ id }) => id === customer.warehouseId)!.no, branchNo) &&
      isAny(salesman.id, params.searchSysUserId) &&
      isAny(salesman.businessCode, params.businessCode)
    if (!isWanted) return []
    const payments = own.flatMap((order) => order.payments).sort((one, other) => one.time.localeCompare(other.time))
    const row = {
      custNo: customer.custNo,
      userId: customer.id,
      businessName: customer.businessName,
      realName: customer.realName,
      mobile: customer.mobile,
      saleManName: salesman.name,
      arrearsAmount: total(unpaid.map(dueOf)),
      notPayDays: daysSince(unpaid[0].time),
    }
    return { customer, last: payments.at(-1), row }
  })
}

const sumOf = (found: ReturnType<typeof debtors>) => total(found.map(({ row }) => row.arrearsAmount))

function debts(orders: Order[], { pageNum, pageSize, keyWord = '' }: Params, { staff }: Model) {
  const unpaid = orders.filter((order) => dueOf(order) > 0)
  const found = unpaid.filter((order) => {
    const { name } = staff.find(({ id }) => id === order.salesmanId)!
    return `${order.sheetNo} ${name}`.includes(keyWord)
  })
  return {
    totalAmount: total(orders.map(amountOf)),
    arrearsAmount: total(unpaid.map(dueOf)),
    totalCount: found.length,
    page: pageOf(found.reverse(), { pageNum, pageSize }).map((order) => ({
      order,
      saleManName: staff.find(({ id }) => id === order.salesmanId)!.name,
      amountReceivable: amountOf(order).toFixed(2),
    })),
  }
}

function pay(order: Order, amount: number, payWay: unknown, accountId: unknown, time = stamp()) {
  const { payments, salesmanId } = order
  payments.push({ time, amount, payWay: Number(payWay), accountId: Number(accountId ?? 501), operatorId: salesmanId })
}

const orderOf = ({ orders }: Model, sheetNo: string) => {
  const found = orders.find((order) => order.sheetNo === sheetNo)
  if (!found) throw new Refuse(400, '订单不存在')
  return found
}

export const receivables: Answers = {
  getCurrentAccountInfoListDock(params, model) {
    const found = debtors(params, model)
    const list = pageOf(found, params).map(({ customer, last, row }) => ({
      ...row,
      custLevel: customer.levelId,
      creditAmt: 5000,
      gmtPay: last?.time,
      paidAmount: last?.amount,
    }))
    return { arrearsTotalAmount: sumOf(found), arrearsCustNum: found.length, list }
  },
  getCurrentAccountInfoListAlone(params, model) {
    const found = debtors(params, model)
    const list = pageOf(found, params).map(({ customer, last, row }) => ({
      ...row,
      levelName: model.levels.find(({ id }) => id === customer.levelId)!.levelName,
      balance: null,
      gmtReceipt: last?.time,
      receiptAmount: last?.amount,
    }))
    return { arrearsTotalAmount: sumOf(found), arrearsUserNum: found.length, list }
  },

  getCurrentAccountInfoByCustDock(params, model) {
    const customer = model.customers.find(({ custNo }) => custNo === params.custNo)!
    const outbound = model.outbounds.find(({ sheetNo }) => sheetNo === params.wholesaleSheetNo)
    const own = model.orders.filter(
      ({ id, sheetNo, customerId }) =>
        customerId === customer?.id && isAny(sheetNo, params.orderSheetNo) && (!outbound || outbound.orderId === id),
    )
    const { page, totalCount, ...sums } = debts(own, params, model)
    const list = page.map(({ order, ...row }) => ({
      ...row,
      sheetNo: model.outbounds.find(({ orderId }) => orderId === order.id)?.sheetNo ?? order.sheetNo,
      gmtOper: order.time,
      arrearAmount: dueOf(order),
      paidAmount: paidOf(order),
    }))
    return { ...sums, list }
  },
  getUserArrearsDocumentsInfoAlone(params, model) {
    const own = model.orders.filter(({ customerId }) => String(customerId) === params.userId)
    const { page, ...sums } = debts(own, params, model)
    const list = page.map(({ order, ...row }) => ({
      ...row,
      sheetNo: order.sheetNo,
      gmtCreate: order.time,
      arrearsAmount: dueOf(order),
      receiptAmount: paidOf(order),
      isRefundOrder: false,
    }))
    return { ...sums, list }
  },
  batchCreateReceiptOrderNew({ receiptAmountList, payWay }, model) {
    for (const { sheetNo, receiptAmount } of receiptAmountList) {
      pay(orderOf(model, sheetNo), Number(receiptAmount), payWay, undefined)
    }
  },
  activePlusScan: ({ payAmount, sheetNoList }) => ({ payUrl: `https://pay.test/?no=${sheetNoList}&sum=${payAmount}` }),

  getOrderPaymentInfoAlone({ orderSheetNo }, model) {
    const order = orderOf(model, orderSheetNo)
    return {
      toBeReceivedAmount: dueOf(order),
      paidAmountTotal: amountOf(order),
      receivedAmount: paidOf(order),
      orderStatus: order.status,
      list: order.payments.map((payment) => ({
        totalAmount: payment.amount,
        inOrOutType: 1,
        paySourceStr: '手机端',
        operName: model.staff.find(({ id }) => id === payment.operatorId)?.name,
        payWayStr: model.paymentTypes.find(({ payType }) => payType === payment.payWay)?.receivePaymentName,
        gmtReceipt: payment.time,
        paymentAccountName: model.paymentAccounts.find(({ id }) => id === payment.accountId)?.accountName,
      })),
    }
  },
  getOrderPaymentDetailInfoAlone({ orderSheetNo }, model) {
    const order = orderOf(model, orderSheetNo)
    return {
      toBeReceivedAmount: dueOf(order),
      paidAmountTotal: amountOf(order),
      receivedAmount: paidOf(order),
      name: model.customers.find(({ id }) => id === order.customerId)!.businessName,
      gmtCreate: order.time,
      sysUserName: model.staff.find(({ id }) => id === order.salesmanId)!.name,
    }
  },
  createReceiptOrderNew(params, model) {
    const order = orderOf(model, params.sheetNo)
    const { receiptAmount, deductionTotalAmount, rebateAmount, payWay, paymentAccountId, receiptDate } = params
    order.discount = cents(order.discount + Number(deductionTotalAmount) + Number(rebateAmount))
    pay(order, Number(receiptAmount), payWay, paymentAccountId, receiptDate)
  },
}
