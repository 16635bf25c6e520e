import { amountOf, dueOf, type Order, paidOf, pay, receivableOf } from '../model/orders.ts'
import { cents } from '../model/random.ts'
import { daysSince } from '../model/time.ts'
import type { Model } from '../model.ts'
import { type Answers, ErrorReply, findById, includesCode, matchesId, type Params, pageOf } from '../reply.ts'

const total = (amounts: number[]) => cents(amounts.reduce((sum, amount) => sum + amount, 0))

/** Customers with unpaid orders, and their last payment. */
function debtors(params: Params, { customers, orders, staff, warehouses }: Model) {
  const { keyWord = '', statusStr, userOrigin, custLevel, LevelId = custLevel, warehouseId, branchNo } = params
  return customers.flatMap((customer) => {
    const ownOrders = orders.filter((order) => order.customerId === customer.id)
    const unpaid = ownOrders.filter((order) => dueOf(order) > 0)
    const salesman = findById(staff, customer.salesmanId)
    const isMatch =
      unpaid.length &&
      `${customer.businessName} ${customer.realName} ${customer.mobile}`.includes(keyWord) &&
      includesCode(statusStr, customer.status) &&
      includesCode(userOrigin, customer.origin) &&
      matchesId(customer.levelId, LevelId) &&
      matchesId(customer.warehouseId, warehouseId) &&
      matchesId(findById(warehouses, customer.warehouseId).no, branchNo) &&
      matchesId(salesman.id, params.searchSysUserId) &&
      matchesId(salesman.businessCode, params.businessCode)
    if (!isMatch) return []
    const payments = ownOrders
      .flatMap((order) => order.payments.filter(({ amount }) => amount > 0))
      .sort((a, b) => a.time.localeCompare(b.time))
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

const sumOf = (rows: ReturnType<typeof debtors>) => total(rows.map(({ row }) => row.arrearsAmount))

function debts(orders: Order[], { pageNum, pageSize, keyWord = '' }: Params, { staff }: Model) {
  const unpaid = orders.filter((order) => dueOf(order) > 0)
  const matches = unpaid.filter((order) => {
    const { name } = findById(staff, order.salesmanId)
    return `${order.sheetNo} ${name}`.includes(keyWord)
  })
  return {
    totalAmount: total(orders.map(amountOf)),
    arrearsAmount: total(unpaid.map(dueOf)),
    totalCount: matches.length,
    page: pageOf(matches.reverse(), { pageNum, pageSize }).map((order) => ({
      order,
      saleManName: findById(staff, order.salesmanId).name,
      amountReceivable: receivableOf(order).toFixed(2),
    })),
  }
}

const orderOf = ({ orders }: Model, sheetNo: string) => {
  const match = orders.find((order) => order.sheetNo === sheetNo)
  if (!match) throw new ErrorReply(400, '订单不存在')
  return match
}

/** Books a payment. The signed-in user is its operator. */
export function payOrder(params: Params, model: Model) {
  const { amount, deduction = 0, rebate = 0, payWay, paymentAccountId = 501, interceptSysUserId, receiptDate } = params
  const amounts = { amount: Number(amount), deduction: Number(deduction), rebate: Number(rebate) }
  const ids = { payWay: Number(payWay), accountId: Number(paymentAccountId), operatorId: Number(interceptSysUserId) }
  const order = orderOf(model, params.sheetNo)
  const { balance } = findById(model.customers, order.customerId)
  if (ids.payWay === 3 && amounts.amount > balance) throw new ErrorReply(400, '储值余额不足')
  return pay(order, { ...amounts, ...ids }, model.customers, receiptDate)
}

export const receivables: Answers = {
  getCurrentAccountInfoListDock(params, model) {
    const matches = debtors(params, model)
    const list = pageOf(matches, params).map(({ customer, last, row }) => ({
      ...row,
      custLevel: customer.levelId,
      creditAmt: customer.creditAmount,
      gmtPay: last?.time,
      paidAmount: last?.amount,
    }))
    return { arrearsTotalAmount: sumOf(matches), arrearsCustNum: matches.length, list }
  },
  getCurrentAccountInfoListAlone(params, model) {
    const matches = debtors(params, model)
    const list = pageOf(matches, params).map(({ customer, last, row }) => ({
      ...row,
      levelName: findById(model.levels, customer.levelId).levelName,
      balance: customer.balance,
      gmtReceipt: last?.time,
      receiptAmount: last?.amount,
    }))
    return { arrearsTotalAmount: sumOf(matches), arrearsUserNum: matches.length, list }
  },

  getCurrentAccountInfoByCustDock(params, model) {
    const customer = model.customers.find(({ custNo }) => custNo === params.custNo)!
    const outbound = model.outbounds.find(({ sheetNo }) => sheetNo === params.wholesaleSheetNo)
    const ownOrders = model.orders.filter(
      ({ id, sheetNo, customerId }) =>
        customerId === customer?.id &&
        matchesId(sheetNo, params.orderSheetNo) &&
        (!outbound || outbound.orderId === id),
    )
    const { page, totalCount, ...sums } = debts(ownOrders, params, model)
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
    const ownOrders = model.orders.filter(({ customerId }) => String(customerId) === params.userId)
    const { page, ...sums } = debts(ownOrders, params, model)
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
  /** The amounts in the list are the debts. What the customer needn't pay is deducted from the first ones. */
  batchCreateReceiptOrderNew({ receiptAmountList, deductionTotalAmount, payWay, interceptSysUserId }, model) {
    let rest = Number(deductionTotalAmount)
    for (const { sheetNo, receiptAmount } of receiptAmountList) {
      const deduction = Math.min(rest, receiptAmount)
      rest = cents(rest - deduction)
      payOrder({ sheetNo, amount: cents(receiptAmount - deduction), deduction, payWay, interceptSysUserId }, model)
    }
  },
  activePlusScan: ({ payAmount, sheetNoList }) => ({ payUrl: `https://pay.test/?no=${sheetNoList}&sum=${payAmount}` }),

  getOrderPaymentInfoAlone({ orderSheetNo }, model) {
    const order = orderOf(model, orderSheetNo)
    const deductionTotalAmount = total(order.payments.map(({ deduction = 0 }) => deduction))
    const rebateTotalAmount = total(order.payments.map(({ rebate = 0 }) => rebate))
    return {
      toBeReceivedAmount: dueOf(order),
      paidAmountTotal: receivableOf(order),
      receivedAmount: paidOf(order),
      deductionTotalAmount,
      rebateTotalAmount,
      deductionAndRebateTotalAmount: total([deductionTotalAmount, rebateTotalAmount]),
      orderStatus: order.status,
      list: order.payments.map((payment) => ({
        totalAmount: Math.abs(payment.amount),
        inOrOutType: payment.amount < 0 ? 2 : 1,
        deductionTotalAmount: payment.deduction,
        rebateAmount: payment.rebate,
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
      paidAmountTotal: receivableOf(order),
      receivedAmount: paidOf(order),
      name: findById(model.customers, order.customerId).businessName,
      gmtCreate: order.time,
      sysUserName: findById(model.staff, order.salesmanId).name,
    }
  },
  createReceiptOrderNew: ({ receiptAmount: amount, deductionTotalAmount: deduction, rebateAmount, ...params }, model) =>
    payOrder({ ...params, amount, deduction, rebate: rebateAmount }, model),
}
