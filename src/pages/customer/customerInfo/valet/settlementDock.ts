/** The settlement of a valet order in a connected company. */
import { computedFranchiseExemptCompanyId } from '@/store/companySwitches'
import { read, write } from '@/store/storage'
import { userInfo } from '@/store/user'
import { ask, askList, askReply } from '@/utils/ask'
import { dockRights } from '@/utils/rights'
import { type DockDiscount, type DockSummary, dockBill } from './billDock'
import { type Settlement, unlessRefused } from './settlement'
import { dockCart } from './valetDock'

interface Cart {
  totalAmount: number
  /** It holds goods at the price for chain customers. */
  isFranchisePrice?: boolean
  list?: {
    goodsName: string
    goodsNum: number
    newBucketGoodsPackResDTOList: {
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

/** The lines that promotions on goods may apply to. */
const promotionLines = ({ list }: Cart) =>
  (list ?? [])
    .filter((goods) => Number(goods.goodsNum))
    .flatMap(({ goodsName, newBucketGoodsPackResDTOList: lines }) =>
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

const quiet = { errAlert: false }

export function dockSettlement(): Settlement {
  const { companyId, roleId, id: sysUserId } = userInfo()
  const customer = read('selectCustomer')
  const key = dockCart.key()
  let settings: { isFranchisePriceConfigure?: boolean } | undefined
  const readSettings = async () =>
    (settings ??= (await unlessRefused(ask('getSystemConfigInfoDock', { companyId }))) ?? {})

  async function readPrices() {
    const cart: Cart = await ask('getNewValetOrderBucketList', { ...key, sysUserId }, quiet)
    const { totalAmount } = cart
    const params = { ...key, totalAmount, goodsPromotionInfoList: promotionLines(cart) }
    const discount = await ask<DockDiscount | null>('getNewValetOrderDiscount', params)
    return { cart, discount: discount ?? {} }
  }

  return {
    readAddresses: () => askList('getCustomerAddressListInfoDock', key),
    async read() {
      const [summary, { cart, discount }, { isFranchisePriceConfigure }, rights] = await Promise.all([
        ask<DockSummary>('getSubmitNewValetOrderGoodsInfoDetail', { ...key, sysUserId }),
        readPrices(),
        readSettings(),
        unlessRefused(dockRights()),
      ])
      write('powerInfoByUserDock', { orderPrint: !!rights?.orderPrint }) // for the screen that follows the order
      const isChain = customer?.custType === 2 && isFranchisePriceConfigure && cart.isFranchisePrice
      const isFixed = isChain && !computedFranchiseExemptCompanyId()
      const hasPromotion = discount.goodsPromotion || discount.orderPromotion
      const refusal =
        isFixed && hasPromotion
          ? '连锁客户不参与促销活动'
          : customer?.status === 2
            ? '该客户已停用，请先启用!'
            : undefined
      const bill = dockBill(cart.totalAmount, summary, discount)
      return { ...bill, isFixed, refusal, mayPrice: !!rights?.valetOrderApplySpecial }
    },
    order: (order) => askReply('newValetOrderDock', { ...key, businessId: sysUserId, roleId, ...order }, quiet),
    question: { header: '提交修改', content: '是否确定提交修改' },
  }
}
