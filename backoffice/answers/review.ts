/** Review: picked orders are checked and packed into containers. */
import { countKinds } from '../model/orders.ts'
import { cents, roundQuantity } from '../model/random.ts'
import { addContainer, type Container, packedOf, type SortLine, type SortOrder } from '../model/sorting.ts'
import { formatTime } from '../model/time.ts'
import type { Model } from '../model.ts'
import { type Answer, type Answers, ErrorReply, findById, type Params, pageOf } from '../reply.ts'
import { sendOut } from './dispatch.ts'
import { goodsFilter } from './goods.ts'
import { describeLine, describeSortOrder, sortOrderOf, sortOrdersIn, total } from './picking.ts'

const pickedLines = ({ lines }: SortOrder) => lines.filter(({ pickedNum }) => pickedNum)
const worthOf = (sortOrder: SortOrder, lines = sortOrder.lines) =>
  cents(lines.reduce((sum, line) => sum + packedOf(sortOrder, line) * line.price, 0))

/** 1 not reviewed, 2 quantity differs, 3 reviewed. */
function statusOf(sortOrder: SortOrder, line: SortLine) {
  const num = packedOf(sortOrder, line)
  return num ? (num < line.pickedNum! ? 2 : 3) : 1
}

function reviewLine(sortOrder: SortOrder, line: SortLine, model: Model) {
  const num = packedOf(sortOrder, line)
  const pickLine = describeLine(sortOrder, line, model)
  const { packs, unit } = findById(model.goods, line.goodsId)
  const { factor } = findById(packs, line.packId)
  const containers = sortOrder.containers.filter(({ goods }) => goods.some(({ lineId }) => lineId === line.id))
  return {
    ...pickLine,
    sheetNo: sortOrder.sheetNo,
    conversionRules: factor > 1 ? `1${pickLine.goodsUnit}=${factor}${unit}` : unit,
    unitPrice: line.price,
    orderMaxNumStr: `${line.num}${pickLine.goodsUnit}`,
    pickNum: line.pickedNum,
    hasReviewNum: num,
    reviewNum: num,
    differenceNum: num ? roundQuantity(line.pickedNum! - num) : 0,
    reviewStatus: statusOf(sortOrder, line),
    containerNo: containers.map(({ containerNo }) => containerNo).join(),
    pickerName: line.pickedBy && findById(model.staff, line.pickedBy).name,
  }
}

function reviewOf(sortOrder: SortOrder, model: Model) {
  const { userName: businessName, ...order } = describeSortOrder(sortOrder, model)
  const { routeId } = findById(model.customers, sortOrder.customerId)
  return {
    orderInfo: {
      ...order,
      businessName,
      containerNo: sortOrder.containers.at(-1)!.containerNo,
      driverName: model.drivers.find(({ routeIdList }) => routeIdList.includes(routeId))?.name,
      routeName: findById(model.routes, routeId)?.routeName,
    },
    goodsInfo: pickedLines(sortOrder).map((line) => reviewLine(sortOrder, line, model)),
  }
}

const openReview = ({ reviewId }: Params, { sortOrders }: Model) =>
  sortOrders.filter(({ status, reviewerId }) => status === 4 && reviewerId === Number(reviewId)).at(-1)

/** Returns the order, or throws if it isn't under review. */
function underReview(params: Params, model: Model) {
  const sortOrder = sortOrderOf(params, model)
  if (sortOrder.status !== 4) throw new ErrorReply(400, '该分拣单不在复核中')
  return sortOrder
}

const contentOf = ({ goods }: Container) => ({
  goodsTypeCount: goods.length,
  goodsTotalCount: total(goods.map(({ num }) => num)),
})

function pack({ sortChildId, reviewNum, isAddOldContainer, ...params }: Params, model: Model) {
  const sortOrder = underReview(params, model)
  const line = findById(sortOrder.lines, sortChildId)
  const num = Number(reviewNum)
  if (num + packedOf(sortOrder, line) > line.pickedNum!) throw new ErrorReply(400, '复核数量不能大于拣货数量')
  const containsLine = ({ goods }: Container) => goods.some(({ lineId }) => lineId === line.id)
  const container =
    isAddOldContainer === 'true' ? sortOrder.containers.find(containsLine)! : sortOrder.containers.at(-1)!
  const packed = container.goods.find(({ lineId }) => lineId === line.id)
  if (packed) packed.num = roundQuantity(packed.num + num)
  else container.goods.push({ lineId: line.id, num })
}

function recordOf(sortOrder: SortOrder, model: Model) {
  const { userName, reviewName, sortingStatus } = describeSortOrder(sortOrder, model)
  const [sortingNum, reviewNum] = [
    total(sortOrder.lines.map(({ pickedNum = 0 }) => pickedNum)),
    total(sortOrder.lines.map((line) => packedOf(sortOrder, line))),
  ]
  return {
    id: sortOrder.id,
    sheetNo: sortOrder.sheetNo,
    userName,
    sortingNum,
    reviewNum,
    differenceNum: roundQuantity(sortingNum - reviewNum),
    outAmount: worthOf(sortOrder),
    reviewName,
    reviewTime: sortOrder.reviewTime ?? sortOrder.pickedTime,
    sortingStatus,
    localReviewStatus: sortOrder.status === 7 ? 4 : 3,
    isContinueReviewed: sortOrder.status === 7,
  }
}
const reviewed = (params: Params, model: Model) =>
  sortOrdersIn(params, model).filter(({ status }) => status === 5 || status === 7)

const noData: Answer = () => undefined

export const review: Answers = {
  getNotReviewSortingOrderInfoAlone: (_, model) =>
    sortOrdersIn({}, model)
      .filter(({ status }) => status === 3)
      .map((sortOrder) => {
        const { sheetNo, userName, totalAmount, pickName: pickerName } = describeSortOrder(sortOrder, model)
        return { sheetNo, userName, totalAmount, pickerName }
      }),
  getReviewingSortOrderInfoAlone(params, model) {
    const open = openReview(params, model)
    if (!open) throw new ErrorReply(300, '没有正在复核的单据')
    return reviewOf(open, model)
  },
  getReviewSortingGoodsInfoAlone(params, model) {
    const open = openReview(params, model)
    const sortOrder = sortOrderOf(params, model)
    if (open && open !== sortOrder) throw new ErrorReply(400, '您有正在复核的单据')
    if (!open && ![3, 7].includes(sortOrder.status)) throw new ErrorReply(100, '该分拣单正在复核或已复核')
    Object.assign(sortOrder, { status: 4, reviewerId: Number(params.reviewId) })
    if (!sortOrder.containers.length) addContainer(sortOrder)
    return reviewOf(sortOrder, model)
  },

  scanReviewSortingGoodsAlone({ barcode, ...params }, model) {
    const sortOrder = underReview(params, model)
    return pickedLines(sortOrder)
      .filter((line) => packedOf(sortOrder, line) < line.pickedNum!)
      .map((line) => ({ ...reviewLine(sortOrder, line, model), reviewNum: 1 }))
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
    const sortOrder = underReview(params, model)
    const container = sortOrder.containers.at(-1)!
    if (!container.goods.length) throw new ErrorReply(200, '当前容器没有商品')
    container.isSealed = true
    addContainer(sortOrder)
    throw new ErrorReply(300, '封箱成功', { id: container.id, containerNo: container.containerNo })
  },
  updateContainerBoxRemarkInfoAloneAfterBy({ id, boxName }, { sortOrders }) {
    findById(
      sortOrders.flatMap(({ containers }) => containers),
      id,
    ).remark = boxName
  },
  getContainerNumAlone: (params, model) => sortOrderOf(params, model).containers.length,
  getStackedContainersNumber: (params, model) => sortOrderOf(params, model).printed,
  stackedContainersNumber(params, model) {
    const sortOrder = underReview(params, model)
    sortOrder.printed = (sortOrder.printed ?? 0) + 1
  },
  getContainerInfoAlone(params, model) {
    const sortOrder = sortOrderOf(params, model)
    return sortOrder.containers.map((container) => ({
      id: container.id,
      containerNo: container.containerNo,
      sheetNo: sortOrder.sheetNo,
      ...contentOf(container),
      containerGoodsInfoList: container.goods.map(({ lineId, num }) => ({
        ...reviewLine(sortOrder, findById(sortOrder.lines, lineId), model),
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
    const sortOrder = underReview(params, model)
    const order = findById(model.orders, sortOrder.orderId)
    const containers = sortOrder.containers.filter(({ goods }) => goods.length)
    Object.assign(sortOrder, { status: 5, reviewTime: formatTime(), containers })
    const lines = sortOrder.lines.flatMap((line) => {
      const { orderLineId: id, goodsId, packId, price } = line
      const num = packedOf(sortOrder, line)
      return num ? { id, goodsId, packId, price, num } : []
    })
    order.isStopped = true // missing goods aren't delivered later
    sendOut(order, lines, 2, sortOrder.reviewerId!, model)
    if (pickedLines(sortOrder).every((line) => statusOf(sortOrder, line) === 3)) {
      throw new ErrorReply(200, '已全部复核完，请打印配送单！')
    }
  },

  getAllReviewRecordAlone(params, model) {
    const { orderSheetNo = '', userKeyWord = '', goodsKeyWord: keyWord } = params
    const isMatch = goodsFilter({ keyWord }, model)
    const matches = reviewed(params, model).filter(
      (sortOrder) =>
        sortOrder.sheetNo.includes(orderSheetNo) &&
        findById(model.customers, sortOrder.customerId).businessName.includes(userKeyWord) &&
        sortOrder.lines.some(({ goodsId }) => isMatch(findById(model.goods, goodsId))),
    )
    return { list: pageOf(matches, params).map((sortOrder) => recordOf(sortOrder, model)) }
  },
  getReviewRecordDetailInfoAlone(params, model) {
    const sortOrder = sortOrderOf(params, model)
    const order = findById(model.orders, sortOrder.orderId)
    const { userName: businessName, totalAmount, pickName: pickerName } = describeSortOrder(sortOrder, model)
    return {
      orderInfo: {
        ...recordOf(sortOrder, model),
        typeCount: countKinds(sortOrder.lines),
        goodsNum: total(sortOrder.lines.map(({ num }) => num)),
        businessName,
        addr: order.address.addr + order.address.detailAddr,
        orderAmt: totalAmount,
        discountTotalAmount: order.discount,
        pickerName,
        gmtCreate: sortOrder.pickedTime,
        remarkStr: order.remark,
      },
      goodsInfo: sortOrder.lines.map((line) => ({ ...reviewLine(sortOrder, line, model), pickedNum: line.pickedNum })),
    }
  },
  /** One row per reviewer and day. */
  getReviewStatisticsAlone(params, model) {
    const isMatch = goodsFilter({ goodsPromoIds: params.goodsPromo }, model)
    const rows = new Map<string, { reviewName: string; reviewTime: string; all: SortOrder[] }>()
    for (const sortOrder of reviewed(params, model)) {
      const reviewName = findById(model.staff, sortOrder.reviewerId).name
      const reviewTime = sortOrder.time.slice(0, 10)
      if (!reviewName.includes(params.reviewName ?? '')) continue
      const row = rows.get(reviewName + reviewTime) ?? { reviewName, reviewTime, all: [] }
      rows.set(reviewName + reviewTime, row)
      row.all.push(sortOrder)
    }
    const list = [...rows.values()].map(({ all, ...row }) => {
      const linesIn = (sortOrder: SortOrder) =>
        sortOrder.lines.filter(({ goodsId }) => isMatch(findById(model.goods, goodsId)))
      return {
        ...row,
        orderCount: all.length,
        reviewNum: total(all.flatMap((sortOrder) => linesIn(sortOrder).map((line) => packedOf(sortOrder, line)))),
        reviewAmount: total(all.map((sortOrder) => worthOf(sortOrder, linesIn(sortOrder)))),
      }
    })
    return { list: pageOf(list, params) }
  },
}
