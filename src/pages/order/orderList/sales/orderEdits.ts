/** Editing of sales orders in both modes. */

import { request, requestReply } from '@/service/api'
import { getCompanyConfiguration } from '@/service/companyConfig'
import { open } from '@/shell/stack'
import type { EditedOrder } from '@/store/orderGoods'
import { read, write } from '@/store/storage'
import { store } from '@/store/store'
import { type Mode, userInfo } from '@/store/user'
import type { EditFlow } from '@/trade/cart/editing'
import { RefusedChange } from '@/trade/cart/lineFlow'
import { sumOf, unitsIn } from '@/trade/cart/quantity'

type Goods = EditedOrder['goodsInfo'][number]
type Line = Goods['orderGoodsInfoResDTOS'][number]
type Flow = EditFlow<Goods, Line>

const linesOf = (goods: Goods) => goods.orderGoodsInfoResDTOS
const idOf = ({ childId }: Line) => childId

function checkStock({ isSpecification, goodsStock }: Goods, line: Line) {
  const available = isSpecification ? Number(line.goodsStock ?? 0) : unitsIn(goodsStock, line.unitFactor)
  if (sumOf(line.goodsNum, line.donateNum) > available) throw new RefusedChange('暂无库存，无法添加')
}

const orderedLines = ({ goodsInfo }: EditedOrder) =>
  goodsInfo.flatMap(linesOf).filter(({ goodsNum }) => Number(goodsNum) > 0)

/** Line parameters that both APIs share. */
const toLineParams = ({ childId, goodsId, goodsNum, goodsPrice }: Line) => ({
  childId: childId ?? '',
  goodsId,
  subAmt: Number(goodsNum) * Number(goodsPrice),
  orderNum: goodsNum,
  unitPrice: goodsPrice,
})

async function save(sheetNo: string, ...args: Parameters<typeof requestReply>) {
  const reply = await requestReply(...args)
  write('editOrderSheetNo', sheetNo)
  return reply
}

function dock(sheetNo: string): Flow {
  const { companyId, roleId } = userInfo()
  let checksStock = false
  return {
    async read() {
      const order = await request('getChangeOrderGoodsInfo', { companyId, sheetNo }, { errAlert: false })
      checksStock = order.isSupportVirtual
      for (const goods of order.goodsInfo ?? []) {
        goods.goodsImgUrl = goods.imageUrl
        for (const line of goods.orderGoodsInfoResDTOS) {
          Object.assign(line, { goodsNum: line.realNum, goodsPrice: line.realPrice })
        }
      }
      return order
    },
    linesOf,
    idOf,
    checkStock: (goods, line) => checksStock && checkStock(goods, line),
    save: (order, delChildIdList) =>
      save(sheetNo, 'changeOrderChildInfoDock', {
        companyId,
        roleId,
        id: order.orderInfo.id,
        delChildIdList,
        editGoodsList: orderedLines(order).map(toLineParams),
      }),
  }
}

function alone(sheetNo: string): Flow {
  const { companyId, id: sysUserId } = userInfo()
  getCompanyConfiguration()
  return {
    read: () => request('getChangeOrderInfoAlone', { companyId, sheetNo }, { errAlert: false }),
    once: true,
    linesOf,
    idOf,
    checkStock: (goods, line) => store.companyConfig.supportNegative === false && checkStock(goods, line),
    question: '信息未保存，返回将清空单据信息',
    chooser: {
      open(order) {
        write('orderGoodsOrderDetailInfo', order)
        open('/pages/customer/customerInfo_alone/chooseGoodsList', { orderGoodsOperType: 2 })
      },
      readOrder: () => read('orderGoodsOrderDetailInfo')!,
    },
    save: (order, delChildIdList) =>
      save(sheetNo, 'changeOrderChildInfoAlone', {
        companyId,
        sysUserId,
        id: order.orderInfo.id,
        delChildIdList,
        reviseGoodsList: orderedLines(order).map((line) => {
          const { packId, goodsUnit, unitFactor, isSpecification } = line
          return { ...toLineParams(line), packId, goodsUnit, unitFactor, isSpecification }
        }),
      }),
    dropsRefused: true,
  }
}

export const orderEdits: Record<Mode, (sheetNo: string) => Flow> = { dock, alone }
