/** The settlement of a valet order in a connected company. */

import { request, requestList, requestReply } from '@/service/api'
import { loadDockRights } from '@/service/rights'
import { isFranchiseExempt } from '@/store/companySwitches'
import { read, write } from '@/store/storage'
import { userInfo } from '@/store/user'
import { requestCart } from '@/trade/cart/cart'
import { type DockDiscount, type DockSummary, dockBill } from './billDock'
import { ignoreServiceError, toSubmitted, type ValetSettlement } from './settlement'
import { dockValetCart } from './valetDock'

interface Cart {
  totalAmount: number
  /** Contains goods with the price for chain customers. */
  isFranchisePrice?: boolean
  list?: {
    goodsName: string
    goodsNum: number
    newBucketGoodsPackResDTOList?: {
      goodsId: number
      packId: number
      goodsPrice: number
      goodsNum: number
      isPromo?: boolean
      promotionId?: number
      promotionType?: number
    }[]
  }[]
}

/** The lines to which goods promotions may apply. */
const promotionLines = ({ list }: Cart) =>
  (list ?? [])
    .filter((goods) => Number(goods.goodsNum))
    .flatMap(({ goodsName, newBucketGoodsPackResDTOList: lines = [] }) =>
      lines
        .filter((line) => line.isPromo)
        .map(({ promotionId, goodsId, goodsPrice: price, goodsNum: buyNum, promotionType, packId }) => ({
          promotionId,
          goodsId,
          price,
          buyNum,
          promotionType,
          goodsName,
          packId,
        })),
    )

export function useDockValetSettlement(): ValetSettlement {
  const { companyId, roleId, id: sysUserId } = userInfo()
  const customer = read('selectCustomer')
  const key = dockValetCart.key()
  let settings: { isFranchisePriceConfigure?: boolean } | undefined
  async function loadSettings() {
    settings ??= await ignoreServiceError(request('getSystemConfigInfoDock', { companyId }))
    return settings ?? {} // the next load asks again
  }

  async function loadPrices() {
    const cart: Cart = await requestCart('getNewValetOrderBucketList', { ...key, sysUserId })
    const { totalAmount } = cart
    const params = { ...key, totalAmount, goodsPromotionInfoList: promotionLines(cart) }
    const discount = await request<DockDiscount | null>('getNewValetOrderDiscount', params)
    return { cart, discount: discount ?? {} }
  }

  return {
    loadAddresses: () => requestList('getCustomerAddressListInfoDock', key),
    async loadBill() {
      const [summary, { cart, discount }, { isFranchisePriceConfigure }, rights] = await Promise.all([
        request<DockSummary | null>('getSubmitNewValetOrderGoodsInfoDetail', { ...key, sysUserId }),
        loadPrices(),
        loadSettings(),
        ignoreServiceError(loadDockRights()),
      ])
      write('powerInfoByUserDock', { orderPrint: !!rights?.orderPrint }) // used by the success screen
      const isChain = customer?.custType === 2 && isFranchisePriceConfigure && cart.isFranchisePrice
      const isFixed = isChain && !isFranchiseExempt()
      const hasPromotion = discount.goodsPromotion || discount.orderPromotion
      const error =
        isFixed && hasPromotion
          ? '连锁客户不参与促销活动'
          : customer?.status === 2
            ? '该客户已停用，请先启用!'
            : undefined
      const bill = dockBill(cart.totalAmount, summary ?? {}, discount)
      return {
        ...bill,
        isFixed,
        error,
        canChangePrice: !!rights?.valetOrderApplySpecial,
        async submit(input) {
          const order = bill.toOrder(input)
          const params = { ...key, businessId: sysUserId, roleId, ...order }
          const reply = await requestReply('newValetOrderDock', params, { errAlert: false })
          return toSubmitted('/pages/customer/customerInfo/successOrder', input.price, order, reply)
        },
      }
    },
    question: { header: '提交修改', content: '是否确定提交修改' },
  }
}
