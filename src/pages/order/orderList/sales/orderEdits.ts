/** How sales orders are edited in both kinds of company. */
import type { EditedOrder } from '@/store/orderGoods'
import { read, write } from '@/store/storage'
import { getCompanyConfiguration, store } from '@/store/store'
import { type Mode, userInfo } from '@/store/user'
import { Stop } from '@/trade/cart'
import type { EditFlow } from '@/trade/editing'
import { unitsIn } from '@/trade/quantity'
import { ask, askReply } from '@/utils/ask'

type Goods = EditedOrder['goodsInfo'][number]
type Line = Goods['orderGoodsInfoResDTOS'][number]
type Flow = EditFlow<Goods, Line>

const linesOf = (goods: Goods) => goods.orderGoodsInfoResDTOS
const idOf = ({ childId }: Line) => childId

function checkStock({ isSpecification, goodsStock }: Goods, line: Line) {
  const left = isSpecification ? Number(line.goodsStock ?? 0) : unitsIn(goodsStock, line.unitFactor)
  if (Number(line.goodsNum) + Number(line.donateNum ?? 0) > left) throw new Stop('暂无库存，无法添加')
}

const ordered = ({ goodsInfo }: EditedOrder) =>
  goodsInfo.flatMap(linesOf).filter(({ goodsNum }) => Number(goodsNum) > 0)

/** What both services are told of a line. */
const figuresOf = ({ childId, goodsId, goodsNum, goodsPrice }: Line) => ({
  childId: childId ?? '',
  goodsId,
  subAmt: Number(goodsNum) * Number(goodsPrice),
  orderNum: goodsNum,
  unitPrice: goodsPrice,
})

const removed = ({ goodsInfo }: EditedOrder, gone: Line[]) =>
  [...gone, ...goodsInfo.flatMap(linesOf)].filter(({ hiddenItem, childId }) => hiddenItem && childId).map(idOf)

function save(sheetNo: string, ...request: Parameters<typeof askReply>) {
  write('editOrderSheetNo', sheetNo) // also when it is refused: others may have changed the order
  return askReply(...request)
}

function dock(sheetNo: string): Flow {
  const { companyId, roleId } = userInfo()
  let isChecked = false
  return {
    async read() {
      const order = await ask('getChangeOrderGoodsInfo', { companyId, sheetNo }, { errAlert: false })
      isChecked = order.isSupportVirtual
      for (const goods of order.goodsInfo) {
        goods.goodsImgUrl = goods.imageUrl
        for (const line of goods.orderGoodsInfoResDTOS) {
          Object.assign(line, { goodsNum: line.realNum, goodsPrice: line.realPrice })
        }
      }
      return order
    },
    linesOf,
    idOf,
    checkStock: (goods, line) => isChecked && checkStock(goods, line),
    save: (order, gone) =>
      save(sheetNo, 'changeOrderChildInfoDock', {
        companyId,
        roleId,
        id: order.orderInfo.id,
        delChildIdList: removed(order, gone),
        editGoodsList: ordered(order).map(figuresOf),
      }),
  }
}

function alone(sheetNo: string): Flow {
  const { companyId, id: sysUserId } = userInfo()
  void getCompanyConfiguration()
  return {
    read: () => ask('getChangeOrderInfoAlone', { companyId, sheetNo }, { errAlert: false }),
    once: true,
    linesOf,
    idOf,
    checkStock: (goods, line) => store.companyConfig.supportNegative === false && checkStock(goods, line),
    question: '信息未保存，返回将清空单据信息',
    async add(order, visit) {
      write('orderGoodsOrderDetailInfo', order)
      await visit('/pages/customer/customerInfo_alone/chooseGoodsList', { orderGoodsOperType: 2 })
      return read('orderGoodsOrderDetailInfo')!
    },
    save: (order, gone) =>
      save(sheetNo, 'changeOrderChildInfoAlone', {
        companyId,
        sysUserId,
        id: order.orderInfo.id,
        delChildIdList: removed(order, gone),
        reviseGoodsList: ordered(order).map((line) => {
          const { packId, goodsUnit, unitFactor, isSpecification } = line
          return { ...figuresOf(line), packId, goodsUnit, unitFactor, isSpecification }
        }),
      }),
    dropsRefused: true,
  }
}

export const orderEdits: Record<Mode, (sheetNo: string) => Flow> = { dock, alone }
