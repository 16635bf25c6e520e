/** Picked orders are checked and packed into containers: the review under way, and the records of the others. */
import { cents } from '../model/random.ts'
import { addContainer, type Container, packedOf, type SortLine, type SortOrder } from '../model/sorting.ts'
import { stamp } from '../model/time.ts'
import type { Model } from '../model.ts'
import { type Answer, type Answers, type Params, pageOf, Refuse } from '../reply.ts'
import { find, wanted } from './goods.ts'
import { describeLine, describeSortOrder, kindsIn, sortOrderOf, sortOrdersIn, total } from './picking.ts'

const picked = ({ lines }: SortOrder) => lines.filter(({ pickedNum }) => pickedNum)
const worthOf = (one: SortOrder, lines = one.lines) =>
  cents(lines.reduce((sum, line) => sum + packedOf(one, line) * line.price, 0))

/** 1 not reviewed, 2 with a difference, 3 reviewed. */
function statusOf(one: SortOrder, line: SortLine) {
  const num = packedOf(one, line)
  return num ? (num < line.pickedNum! ? 2 : 3) : 1
}

function reviewLine(one: SortOrder, line: SortLine, model: Model) {
  const num = packedOf(one, line)
  const found = describeLine(one, line, model)
  const { packs, unit } = find(model.goods, line.goodsId)
  const { factor } = find(packs, line.packId)
  const containers = one.containers.filter(({ goods }) => goods.some(({ lineId }) => lineId === line.id))
  return {
    ...found,
    sheetNo: one.sheetNo,
    conversionRules: factor > 1 ? `1${found.goodsUnit}=${factor}${unit}` : unit,
    unitPrice: line.price,
    orderMaxNumStr: `${line.num}${found.goodsUnit}`,
    pickNum: line.pickedNum,
    hasReviewNum: num,
    reviewNum: num,
    differenceNum: num ? cents(line.pickedNum! - num) : 0,
    reviewStatus: statusOf(one, line),
    containerNo: containers.map(({ containerNo }) => containerNo).join(),
    pickerName: line.pickedBy && find(model.staff, line.pickedBy).name,
  }
}

function reviewOf(one: SortOrder, model: Model) {
  const { userName: businessName, ...order } = describeSortOrder(one, model)
  const { routeId } = find(model.customers, one.customerId)
  return {
    orderInfo: {
      ...order,
      businessName,
      containerNo: one.containers.at(-1)!.containerNo,
      driverName: model.drivers[one.id % model.drivers.length].name,
      routeName: find(model.routes, routeId).routeName,
    },
    goodsInfo: picked(one).map((line) => reviewLine(one, line, model)),
  }
}

const openOf = ({ reviewId }: Params, { sortOrders }: Model) =>
  sortOrders.find(({ status, reviewerId }) => status === 4 && reviewerId === Number(reviewId))

/** The order, as long as it is under review. */
function underReview(params: Params, model: Model) {
  const one = sortOrderOf(params, model)
  if (one.status !== 4) throw new Refuse(400, '该分拣单不在复核中')
  return one
}

const contentOf = ({ goods }: Container) => ({
  goodsTypeCount: goods.length,
  goodsTotalCount: total(goods.map(({ num }) => num)),
})

function pack({ sortChildId, reviewNum, isAddOldContainer, ...params }: Params, model: Model) {
  const one = underReview(params, model)
  const line = find(one.lines, sortChildId)
  const num = Number(reviewNum)
  if (num + packedOf(one, line) > line.pickedNum!) throw new Refuse(400, '复核数量不能大于拣货数量')
  const holds = ({ goods }: Container) => goods.some(({ lineId }) => lineId === line.id)
  const container = isAddOldContainer === 'true' ? one.containers.find(holds)! : one.containers.at(-1)!
  const packed = container.goods.find(({ lineId }) => lineId === line.id)
  if (packed) packed.num = cents(packed.num + num)
  else container.goods.push({ lineId: line.id, num })
}

/** What the records tell of a review. */
function recordOf(one: SortOrder, model: Model) {
  const { userName, reviewName, sortingStatus } = describeSortOrder(one, model)
  const [sortingNum, reviewNum] = [
    total(one.lines.map(({ pickedNum = 0 }) => pickedNum)),
    total(one.lines.map((line) => packedOf(one, line))),
  ]
  return {
    id: one.id,
    sheetNo: one.sheetNo,
    userName,
    sortingNum,
    reviewNum,
    differenceNum: cents(sortingNum - reviewNum),
    outAmount: worthOf(one),
    reviewName,
    reviewTime: one.reviewTime ?? one.pickedTime,
    sortingStatus,
    localReviewStatus: one.status === 7 ? 4 : 3,
    isContinueReviewed: one.status === 7,
  }
}
const reviewed = (params: Params, model: Model) =>
  sortOrdersIn(params, model).filter(({ status }) => status === 5 || status === 7)

const done: Answer = () => undefined

export const review: Answers = {
  getNotReviewSortingOrderInfoAlone: (_, model) =>
    sortOrdersIn({}, model)
      .filter(({ status }) => status === 3)
      .map((one) => {
        const { sheetNo, userName, totalAmount, pickName: pickerName } = describeSortOrder(one, model)
        return { sheetNo, userName, totalAmount, pickerName }
      }),
  getReviewingSortOrderInfoAlone(params, model) {
    const open = openOf(params, model)
    if (!open) throw new Refuse(300, '没有正在复核的单据')
    return reviewOf(open, model)
  },
  getReviewSortingGoodsInfoAlone(params, model) {
    const open = openOf(params, model)
    const one = sortOrderOf(params, model)
    if (open && open !== one) throw new Refuse(400, '您有正在复核的单据')
    if (!open && ![3, 7].includes(one.status)) throw new Refuse(100, '该分拣单正在复核或已复核')
    Object.assign(one, { status: 4, reviewerId: Number(params.reviewId) })
    if (!one.containers.length) addContainer(one)
    return reviewOf(one, model)
  },

  scanReviewSortingGoodsAlone({ barcode, ...params }, model) {
    const one = underReview(params, model)
    return picked(one)
      .filter((line) => packedOf(one, line) < line.pickedNum!)
      .map((line) => ({ ...reviewLine(one, line, model), reviewNum: 1 }))
      .filter((line) => line.barcode === barcode || find(model.goods, line.goodsId).barcode === barcode)
  },
  checkGoodsPriceInfo({ goodsInfoList: [{ goodsId, packId, unitPrice }] }, model) {
    if (unitPrice < find(find(model.goods, goodsId).packs, packId).inPrice) throw new Refuse(400, '低于进货价')
  },
  getPackedContainerInfoByGoodsInfo({ id, ...params }, model) {
    const packed = underReview(params, model).containers.filter(({ isSealed }) => isSealed)
    return packed.find(({ goods }) => goods.some(({ lineId }) => lineId === Number(id)))
  },
  setSortingGoodsToContainerAlone: pack,

  /** A container is sealed by 300; 200 tells why it isn't. */
  addContainerInfoAlone(params, model) {
    const one = underReview(params, model)
    const container = one.containers.at(-1)!
    if (!container.goods.length) throw new Refuse(200, '当前容器没有商品')
    container.isSealed = true
    addContainer(one)
    throw new Refuse(300, '封箱成功', { id: container.id, containerNo: container.containerNo })
  },
  updateContainerBoxRemarkInfoAloneAfterBy({ id, boxName }, { sortOrders }) {
    find(
      sortOrders.flatMap(({ containers }) => containers),
      id,
    ).remark = boxName
  },
  getContainerNumAlone: (params, model) => sortOrderOf(params, model).containers.length,
  getStackedContainersNumber: (params, model) => sortOrderOf(params, model).printed,
  stackedContainersNumber(params, model) {
    const one = underReview(params, model)
    one.printed = (one.printed ?? 0) + 1
  },
  getContainerInfoAlone(params, model) {
    const one = sortOrderOf(params, model)
    return one.containers.map((container) => ({
      id: container.id,
      containerNo: container.containerNo,
      sheetNo: one.sheetNo,
      ...contentOf(container),
      containerGoodsInfoList: container.goods.map(({ lineId, num }) => ({
        ...reviewLine(one, find(one.lines, lineId), model),
        reviewNum: num,
      })),
    }))
  },
  printBoxCode: done,

  temporaryStorageReviewSortOrderAlone(params, model) {
    underReview(params, model).status = 7
  },
  cancelReviewSortingAlone(params, model) {
    Object.assign(underReview(params, model), { status: 3, reviewerId: undefined, containers: [] })
  },
  /** What is packed can be delivered. */
  submitReviewSortingAlone(params, model) {
    const one = underReview(params, model)
    const order = find(model.orders, one.orderId)
    const containers = one.containers.filter(({ goods }) => goods.length)
    Object.assign(one, { status: 5, reviewTime: stamp(), containers })
    order.status = 4
    for (const line of order.lines) {
      const sorted = one.lines.find(({ packId, price }) => packId === line.packId && price === line.price)
      line.outNum = sorted ? packedOf(one, sorted) : 0
    }
    if (picked(one).every((line) => statusOf(one, line) === 3)) {
      throw new Refuse(200, '已全部复核完，请打印配送单！')
    }
  },

  getAllReviewRecordAlone(params, model) {
    const { orderSheetNo = '', userKeyWord = '', goodsKeyWord: keyWord } = params
    const suits = wanted({ keyWord }, model)
    const found = reviewed(params, model).filter(
      (one) =>
        one.sheetNo.includes(orderSheetNo) &&
        find(model.customers, one.customerId).businessName.includes(userKeyWord) &&
        one.lines.some(({ goodsId }) => suits(find(model.goods, goodsId))),
    )
    return { list: pageOf(found, params).map((one) => recordOf(one, model)) }
  },
  getReviewRecordDetailInfoAlone(params, model) {
    const one = sortOrderOf(params, model)
    const order = find(model.orders, one.orderId)
    const { userName: businessName, totalAmount, pickName: pickerName } = describeSortOrder(one, model)
    return {
      orderInfo: {
        ...recordOf(one, model),
        typeCount: kindsIn(one.lines),
        goodsNum: total(one.lines.map(({ num }) => num)),
        businessName,
        addr: order.address.addr + order.address.detailAddr,
        orderAmt: totalAmount,
        discountTotalAmount: order.discount,
        pickerName,
        gmtCreate: one.pickedTime,
        remarkStr: order.remark,
      },
      goodsInfo: one.lines.map((line) => ({ ...reviewLine(one, line, model), pickedNum: line.pickedNum })),
    }
  },
  /** Of each reviewer, day by day. */
  getReviewStatisticsAlone(params, model) {
    const suits = wanted({ goodsPromoIds: params.goodsPromo }, model)
    const rows = new Map<string, { reviewName: string; reviewTime: string; all: SortOrder[] }>()
    for (const one of reviewed(params, model)) {
      const reviewName = find(model.staff, one.reviewerId).name
      const reviewTime = one.time.slice(0, 10)
      if (!reviewName.includes(params.reviewName ?? '')) continue
      const row = rows.get(reviewName + reviewTime) ?? { reviewName, reviewTime, all: [] }
      rows.set(reviewName + reviewTime, row)
      row.all.push(one)
    }
    const list = [...rows.values()].map(({ all, ...row }) => {
      const linesIn = (one: SortOrder) => one.lines.filter(({ goodsId }) => suits(find(model.goods, goodsId)))
      return {
        ...row,
        orderCount: all.length,
        reviewNum: total(all.flatMap((one) => linesIn(one).map((line) => packedOf(one, line)))),
        reviewAmount: total(all.map((one) => worthOf(one, linesIn(one)))),
      }
    })
    return { list: pageOf(list, params) }
  },
}
