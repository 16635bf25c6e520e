/** Review: picked orders are checked and packed into containers. */
import { documentNames } from '../model/goods.ts'
import { countKinds } from '../model/orders.ts'
import { addContainer, type Container, type PickingLine, type PickingOrder, packedOf } from '../model/pickingOrders.ts'
import { cents, roundQuantity } from '../model/random.ts'
import { formatTime } from '../model/time.ts'
import type { Model } from '../model.ts'
import { type Answer, type Answers, ErrorReply, findById, type Params, pageOf } from '../reply.ts'
import { sendOut } from './dispatch.ts'
import { goodsFilter } from './goods.ts'
import { describeLine, describePickingOrder, pickingOrderOf, pickingOrdersIn, total } from './picking.ts'

const pickedLines = ({ lines }: PickingOrder) => lines.filter(({ pickedNum }) => pickedNum)
const worthOf = (pickingOrder: PickingOrder, lines = pickingOrder.lines) =>
  cents(lines.reduce((sum, line) => sum + packedOf(pickingOrder, line) * line.price, 0))

/** 1 not reviewed, 2 quantity differs, 3 reviewed. */
function statusOf(pickingOrder: PickingOrder, line: PickingLine) {
  const num = packedOf(pickingOrder, line)
  return num ? (num < line.pickedNum! ? 2 : 3) : 1
}

function reviewLine(pickingOrder: PickingOrder, line: PickingLine, model: Model) {
  const num = packedOf(pickingOrder, line)
  const pickLine = describeLine(pickingOrder, line, model)
  const goods = findById(model.goods, line.goodsId)
  const { factor } = findById(goods.packs, line.packId)
  const containers = pickingOrder.containers.filter(({ goods }) => goods.some(({ lineId }) => lineId === line.id))
  return {
    ...pickLine,
    sheetNo: pickingOrder.sheetNo,
    conversionRules: factor > 1 ? `1${pickLine.goodsUnit}=${factor}${goods.unit}` : goods.unit,
    unitPrice: line.price,
    orderMaxNumStr: `${line.num}${documentNames(goods, line.packId).goodsUnit}`,
    pickNum: line.pickedNum,
    hasReviewNum: num,
    reviewNum: num,
    differenceNum: num ? roundQuantity(line.pickedNum! - num) : 0,
    reviewStatus: statusOf(pickingOrder, line),
    containerNo: containers.map(({ containerNo }) => containerNo).join(),
    pickerName: line.pickedBy && findById(model.staff, line.pickedBy).name,
  }
}

function reviewOf(pickingOrder: PickingOrder, model: Model) {
  const { userName: businessName, ...order } = describePickingOrder(pickingOrder, model)
  const { routeId } = findById(model.customers, pickingOrder.customerId)
  return {
    orderInfo: {
      ...order,
      businessName,
      containerNo: pickingOrder.containers.at(-1)!.containerNo,
      driverName: model.drivers.find(({ routeIdList }) => routeIdList.includes(routeId))?.name,
      routeName: findById(model.routes, routeId)?.routeName,
    },
    goodsInfo: pickedLines(pickingOrder).map((line) => reviewLine(pickingOrder, line, model)),
  }
}

const openReview = ({ reviewId }: Params, { pickingOrders }: Model) =>
  pickingOrders.filter(({ status, reviewerId }) => status === 4 && reviewerId === Number(reviewId)).at(-1)

/** Returns the order, or throws if it isn't under review. */
function underReview(params: Params, model: Model) {
  const pickingOrder = pickingOrderOf(params, model)
  if (pickingOrder.status !== 4) throw new ErrorReply(400, '该分拣单不在复核中')
  return pickingOrder
}

const contentOf = ({ goods }: Container) => ({
  goodsTypeCount: goods.length,
  goodsTotalCount: total(goods.map(({ num }) => num)),
})

function pack({ sortChildId, reviewNum, isAddOldContainer, ...params }: Params, model: Model) {
  const pickingOrder = underReview(params, model)
  const line = findById(pickingOrder.lines, sortChildId)
  const num = Number(reviewNum)
  if (num + packedOf(pickingOrder, line) > line.pickedNum!) throw new ErrorReply(400, '复核数量不能大于拣货数量')
  const containsLine = ({ goods }: Container) => goods.some(({ lineId }) => lineId === line.id)
  const container =
    isAddOldContainer === 'true' ? pickingOrder.containers.find(containsLine)! : pickingOrder.containers.at(-1)!
  const packed = container.goods.find(({ lineId }) => lineId === line.id)
  if (packed) packed.num = roundQuantity(packed.num + num)
  else container.goods.push({ lineId: line.id, num })
}

function recordOf(pickingOrder: PickingOrder, model: Model) {
  const { userName, reviewName, sortingStatus } = describePickingOrder(pickingOrder, model)
  const [sortingNum, reviewNum] = [
    total(pickingOrder.lines.map(({ pickedNum = 0 }) => pickedNum)),
    total(pickingOrder.lines.map((line) => packedOf(pickingOrder, line))),
  ]
  return {
    id: pickingOrder.id,
    sheetNo: pickingOrder.sheetNo,
    userName,
    sortingNum,
    reviewNum,
    differenceNum: roundQuantity(sortingNum - reviewNum),
    outAmount: worthOf(pickingOrder),
    reviewName,
    reviewTime: pickingOrder.reviewTime ?? pickingOrder.pickedTime,
    sortingStatus,
    localReviewStatus: pickingOrder.status === 7 ? 4 : 3,
    isContinueReviewed: pickingOrder.status === 7,
  }
}
const reviewed = (params: Params, model: Model) =>
  pickingOrdersIn(params, model).filter(({ status }) => status === 5 || status === 7)

const noData: Answer = () => undefined

export const review: Answers = {
  getNotReviewSortingOrderInfoAlone: (_, model) =>
    pickingOrdersIn({}, model)
      .filter(({ status }) => status === 3)
      .map((pickingOrder) => {
        const { sheetNo, userName, totalAmount, pickName: pickerName } = describePickingOrder(pickingOrder, model)
        return { sheetNo, userName, totalAmount, pickerName }
      }),
  getReviewingSortOrderInfoAlone(params, model) {
    const open = openReview(params, model)
    if (!open) throw new ErrorReply(300, '没有正在复核的单据')
    return reviewOf(open, model)
  },
  getReviewSortingGoodsInfoAlone(params, model) {
    const open = openReview(params, model)
    const pickingOrder = pickingOrderOf(params, model)
    if (open && open !== pickingOrder) throw new ErrorReply(400, '您有正在复核的单据')
    if (!open && ![3, 7].includes(pickingOrder.status)) throw new ErrorReply(100, '该分拣单正在复核或已复核')
    Object.assign(pickingOrder, { status: 4, reviewerId: Number(params.reviewId) })
    if (!pickingOrder.containers.length) addContainer(pickingOrder)
    return reviewOf(pickingOrder, model)
  },

  scanReviewSortingGoodsAlone({ barcode, ...params }, model) {
    const pickingOrder = underReview(params, model)
    return pickedLines(pickingOrder)
      .filter((line) => packedOf(pickingOrder, line) < line.pickedNum!)
      .map((line) => ({ ...reviewLine(pickingOrder, line, model), reviewNum: 1 }))
      .filter((line) => line.barcode === barcode || findById(model.goods, line.goodsId).barcode === barcode)
  },
  checkGoodsPriceInfo({ goodsInfoList: [{ goodsId, packId, unitPrice }] }, model) {
    if (unitPrice < findById(findById(model.goods, goodsId).packs, packId).inPrice)
      throw new ErrorReply(400, '低于进货价')
  },
  getPackedContainerInfoByGoodsInfo({ id, ...params }, model) {
    const packed = underReview(params, model).containers.filter(({ isSealed }) => isSealed)
    return packed.find(({ goods }) => goods.some(({ lineId }) => lineId === Number(id)))
  },
  setSortingGoodsToContainerAlone: pack,

  /** Status 300: the container is sealed. Status 200: it isn't, and the message says why. */
  addContainerInfoAlone(params, model) {
    const pickingOrder = underReview(params, model)
    const container = pickingOrder.containers.at(-1)!
    if (!container.goods.length) throw new ErrorReply(200, '当前容器没有商品')
    container.isSealed = true
    addContainer(pickingOrder)
    throw new ErrorReply(300, '封箱成功', { id: container.id, containerNo: container.containerNo })
  },
  updateContainerBoxRemarkInfoAloneAfterBy({ id, boxName }, { pickingOrders }) {
    findById(
      pickingOrders.flatMap(({ containers }) => containers),
      id,
    ).remark = boxName
  },
  getContainerNumAlone: (params, model) => pickingOrderOf(params, model).containers.length,
  getStackedContainersNumber: (params, model) => pickingOrderOf(params, model).printed,
  stackedContainersNumber(params, model) {
    const pickingOrder = underReview(params, model)
    pickingOrder.printed = (pickingOrder.printed ?? 0) + 1
  },
  getContainerInfoAlone(params, model) {
    const pickingOrder = pickingOrderOf(params, model)
    return pickingOrder.containers.map((container) => ({
      id: container.id,
      containerNo: container.containerNo,
      sheetNo: pickingOrder.sheetNo,
      ...contentOf(container),
      containerGoodsInfoList: container.goods.map(({ lineId, num }) => ({
        ...reviewLine(pickingOrder, findById(pickingOrder.lines, lineId), model),
        reviewNum: num,
      })),
    }))
  },
  printBoxCode: noData,

  temporaryStorageReviewSortOrderAlone(params, model) {
    underReview(params, model).status = 7
  },
  cancelReviewSortingAlone(params, model) {
    Object.assign(underReview(params, model), { status: 3, reviewerId: undefined, containers: [] })
  },
  /** Completes the review. The order can now be delivered. */
  submitReviewSortingAlone(params, model) {
    const pickingOrder = underReview(params, model)
    const order = findById(model.orders, pickingOrder.orderId)
    const containers = pickingOrder.containers.filter(({ goods }) => goods.length)
    Object.assign(pickingOrder, { status: 5, reviewTime: formatTime(), containers })
    const lines = pickingOrder.lines.flatMap((line) => {
      const { orderLineId: id, goodsId, packId, price } = line
      const num = packedOf(pickingOrder, line)
      return num ? { id, goodsId, packId, price, num } : []
    })
    order.isStopped = true // missing goods aren't delivered later
    sendOut(order, lines, 2, pickingOrder.reviewerId!, model)
    if (pickedLines(pickingOrder).every((line) => statusOf(pickingOrder, line) === 3)) {
      throw new ErrorReply(200, '已全部复核完，请打印配送单！')
    }
  },

  getAllReviewRecordAlone(params, model) {
    const { orderSheetNo = '', userKeyWord = '', goodsKeyWord: keyWord } = params
    const isMatch = goodsFilter({ keyWord }, model)
    const matches = reviewed(params, model).filter(
      (pickingOrder) =>
        pickingOrder.sheetNo.includes(orderSheetNo) &&
        findById(model.customers, pickingOrder.customerId).businessName.includes(userKeyWord) &&
        pickingOrder.lines.some(({ goodsId }) => isMatch(findById(model.goods, goodsId))),
    )
    return { list: pageOf(matches, params).map((pickingOrder) => recordOf(pickingOrder, model)) }
  },
  getReviewRecordDetailInfoAlone(params, model) {
    const pickingOrder = pickingOrderOf(params, model)
    const order = findById(model.orders, pickingOrder.orderId)
    const { userName: businessName, totalAmount, pickName: pickerName } = describePickingOrder(pickingOrder, model)
    return {
      orderInfo: {
        ...recordOf(pickingOrder, model),
        typeCount: countKinds(pickingOrder.lines),
        goodsNum: total(pickingOrder.lines.map(({ num }) => num)),
        businessName,
        addr: order.address.addr + order.address.detailAddr,
        orderAmt: totalAmount,
        discountTotalAmount: order.discount,
        pickerName,
        gmtCreate: pickingOrder.pickedTime,
        remarkStr: order.remark,
      },
      goodsInfo: pickingOrder.lines.map((line) => ({
        ...reviewLine(pickingOrder, line, model),
        pickedNum: line.pickedNum,
      })),
    }
  },
  /** One row per reviewer and day. */
  getReviewStatisticsAlone(params, model) {
    const isMatch = goodsFilter({ goodsPromoIds: params.goodsPromo }, model)
    const rows = new Map<string, { reviewName: string; reviewTime: string; all: PickingOrder[] }>()
    for (const pickingOrder of reviewed(params, model)) {
      const reviewName = findById(model.staff, pickingOrder.reviewerId).name
      const reviewTime = pickingOrder.time.slice(0, 10)
      if (!reviewName.includes(params.reviewName ?? '')) continue
      const row = rows.get(reviewName + reviewTime) ?? { reviewName, reviewTime, all: [] }
      rows.set(reviewName + reviewTime, row)
      row.all.push(pickingOrder)
    }
    const list = [...rows.values()].map(({ all, ...row }) => {
      const linesIn = (pickingOrder: PickingOrder) =>
        pickingOrder.lines.filter(({ goodsId }) => isMatch(findById(model.goods, goodsId)))
      return {
        ...row,
        orderCount: all.length,
        reviewNum: total(
          all.flatMap((pickingOrder) => linesIn(pickingOrder).map((line) => packedOf(pickingOrder, line))),
        ),
        reviewAmount: total(all.map((pickingOrder) => worthOf(pickingOrder, linesIn(pickingOrder)))),
      }
    })
    return { list: pageOf(list, params) }
  },
}
