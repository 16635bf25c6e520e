import { type CountLine, type Entry, type Sheet, sumOf, unitsOf } from '../model/counts.ts'
import type { Goods } from '../model/goods.ts'
import { countKinds } from '../model/orders.ts'
import { cents } from '../model/random.ts'
import { documentNumber, formatTime } from '../model/time.ts'
import type { Model } from '../model.ts'
import {
  type Answer,
  type Answers,
  ErrorReply,
  findById,
  includesCode,
  matchesId,
  type Params,
  pageOf,
} from '../reply.ts'
import { goodsFilter } from './goods.ts'

/** For example "2箱5瓶". */
function formatUnits(num: number, units: { unitFactor: number; goodsUnit: string }[]) {
  let rest = num
  const parts = [...units].reverse().map(({ unitFactor, goodsUnit }) => {
    const count = Math.floor(rest / unitFactor)
    rest %= unitFactor
    return count ? `${count}${goodsUnit}` : ''
  })
  return parts.join('')
}

/**
 * Goods to count, with the numbers counted so far. For every second product (`isAddMode`), the app adds a new count to
 * the earlier ones.
 */
function recordOf(goods: Goods, packId: number, stockNum: number, model: Model, counts: CountLine['counts'] = {}) {
  const { id: goodsId, goodsName, goodsCode, isSpecification, unit: goodsUnit } = goods
  const units = unitsOf(goods, packId)
  const [{ barcode, inPrice, unit }] = units
  const { num } = sumOf({ id: 0, goodsId, packId, counts, stock: stockNum }, model.goods)
  const childMap = units.map((pack) => ({
    goodsId,
    packId: pack.id,
    goodsUnit: isSpecification ? goodsUnit : pack.unit,
    unitFactor: pack.factor,
    inPrice: pack.inPrice,
    stockNum,
    number: String(counts[pack.id] ?? 0),
  }))
  return {
    goodsId,
    packId,
    isSpecification,
    isAddMode: goodsId % 2 === 0,
    goodsName,
    goodsCode,
    barcode,
    goodsImgUrl: goods.imageUrl,
    goodsSize: isSpecification ? unit : goods.size,
    goodsUnit,
    stockNum,
    inPrice,
    number: String(num),
    mediumStr: formatUnits(num, childMap),
    childMap,
  }
}

function lineOf(line: CountLine, model: Model) {
  const { num, gain, amount } = sumOf(line, model.goods)
  const record = recordOf(findById(model.goods, line.goodsId), line.packId, line.stock, model, line.counts)
  return {
    ...record,
    id: line.id,
    inventoryNumber: num,
    inventoryStock: line.stock,
    inventoryChangeNumber: gain,
    inInventoryPrice: record.inPrice,
    subAmount: amount,
    remark: '',
  }
}

function head({ id, sheetNo, status, time, remark, lines }: Sheet | Entry, sheet: Sheet, model: Model) {
  const sums = lines.map((line) => sumOf(line, model.goods))
  const total = (field: keyof (typeof sums)[number]) => cents(sums.reduce((sum, row) => sum + row[field], 0))
  return {
    id,
    sheetNo,
    status,
    remark,
    gmtCreate: time,
    warehouseId: sheet.warehouseId,
    warehouseName: findById(model.warehouses, sheet.warehouseId).name,
    inventoryOrderName: sheet.name,
    operName: findById(model.staff, sheet.operatorId).name,
    goodsTypeNum: countKinds(lines),
    goodsNum: total('num'),
    totalAmount: total('amount'),
    inventoryChangeNumber: total('gain'),
    inventoryChangeAmount: total('gainAmount'),
  }
}

const sheetHead = (sheet: Sheet, model: Model) => ({
  ...head(sheet, sheet, model),
  orderType: sheet.type,
  orderTypeStr: sheet.type === 1 ? '日常盘点' : '计划盘点',
})
const sheetOf = ({ sheetId }: Entry, { sheets }: Model) => findById(sheets, sheetId)
const entryHead = (entry: Entry, model: Model) => head(entry, sheetOf(entry, model), model)

/** Filters the rows of a list, newest first. In lists, `totalAmount` is the value of the difference. */
function filterRows<Row extends ReturnType<typeof head>>(rows: Row[], params: Params) {
  const { startTime = '', endTime = '9', keyWord = '', warehouseId } = params
  return rows
    .filter(
      (row) =>
        row.gmtCreate >= startTime &&
        row.gmtCreate <= endTime &&
        [row.sheetNo, row.warehouseName].some((text) => text.includes(keyWord)) &&
        matchesId(row.warehouseId, warehouseId),
    )
    .reverse()
    .map((row) => ({ ...row, totalAmount: row.inventoryChangeAmount }))
}

/** Throws if the document no longer has a status in `from`, for example after a colleague has changed it. */
function changeStatus(document: Sheet | Entry | undefined, from: number[], to: number) {
  if (!document || !from.includes(document.status)) throw new ErrorReply(400, '单据状态已变更，请刷新后重试')
  document.status = to
}

/** The app sends one row per unit; a line contains the counts of all units. */
function toCountLines(rows: Params[] = [], documentId: number, { goods }: Model) {
  const lines: CountLine[] = []
  for (const { goodsId, goodsPackId, packId = goodsPackId, inventoryNumber, inventoryStock } of rows) {
    const item = findById(goods, goodsId)
    const holder = item.isSpecification ? Number(packId) : item.packs[0].id
    let line = lines.find((other) => other.packId === holder)
    if (!line) {
      line = {
        id: documentId * 100 + lines.length,
        goodsId: item.id,
        packId: holder,
        counts: {},
        stock: Number(inventoryStock),
      }
      lines.push(line)
    }
    line.counts[packId] = Number(inventoryNumber)
  }
  return lines
}

const saveSheet: Answer = (params, model) => {
  const { sheetNo, inventoryOrderName: name, remark = '', submitType } = params
  const type = Number(params.orderType)
  const saved = model.sheets.find((sheet) => sheet.sheetNo === sheetNo)
  if (sheetNo && saved?.status !== 7) throw new ErrorReply(400, '盘点单已提交，不能修改')
  const id = saved?.id ?? model.sheets.at(-1)!.id + 11
  const time = saved?.time ?? formatTime()
  const sheet: Sheet = {
    id,
    sheetNo: saved?.sheetNo ?? documentNumber('PD', time, id),
    time,
    type,
    status: type === 2 ? 4 : submitType === '1' ? 7 : 1,
    name,
    remark,
    warehouseId: Number(params.warehouseId),
    operatorId: Number(params.operatorId),
    lines: toCountLines(params.inventoryGoodsList, id, model),
  }
  if (saved) Object.assign(saved, sheet)
  else model.sheets.push(sheet)
}

/** A request that is repeated after a lost response has the same `flagId`: it updates the entry. */
const saveEntry: Answer = (params, model) => {
  const { inventorySheetNo, flagId: flag = '', remark = '' } = params
  const sheet = model.sheets.find((row) => row.sheetNo === inventorySheetNo)!
  if (sheet.status !== 4 && sheet.status !== 5) throw new ErrorReply(300, '盘点单已合并')
  const saved = model.entries.find((entry) => entry.id === Number(params.id) || (flag && entry.flag === flag))
  if (saved && saved.status > 2) throw new ErrorReply(400, '录入单已作废')
  const id = saved?.id ?? model.entries.at(-1)!.id + 11
  const time = saved?.time ?? formatTime()
  const entry: Entry = {
    id,
    sheetNo: saved?.sheetNo ?? documentNumber('PL', time, id),
    time,
    sheetId: sheet.id,
    status: Number(params.status),
    userId: Number(params.sysUserId),
    flag,
    remark,
    lines: toCountLines(params.inventoryEntryGoodsList, id, model),
  }
  if (saved) Object.assign(saved, entry)
  else model.entries.push(entry)
  if (entry.status === 2) sheet.status = 5
}

/** Adds up the counts of all entries. */
function mergeEntries(sheet: Sheet, entries: Entry[]) {
  const lines: CountLine[] = []
  for (const line of entries.flatMap((entry) => entry.lines)) {
    const merged = lines.find(({ packId }) => packId === line.packId)
    if (!merged) lines.push({ ...line, id: sheet.id * 100 + lines.length, counts: { ...line.counts } })
    else
      for (const [unit, num] of Object.entries(line.counts))
        merged.counts[Number(unit)] = (merged.counts[Number(unit)] ?? 0) + num
  }
  return lines
}

const cancelEntry: Answer = ({ id }, { entries }) => changeStatus(findById(entries, id), [1, 2], 4)

function documentOf<Document extends Sheet | Entry>(all: Document[], { id }: Params) {
  const match = findById<Document>(all, id)
  if (!match) throw new ErrorReply(400, '单据不存在')
  return match
}

let lastFlag = 970001

export const counts: Answers = {
  getInventoryOrderAloneList(params, model) {
    const rows = model.sheets.filter(({ operatorId }) => matchesId(operatorId, params.operatorId))
    const matches = filterRows(
      rows.map((sheet) => sheetHead(sheet, model)),
      params,
    )
    return { list: pageOf(matches, params), totalCount: matches.length }
  },
  getInventoryOrderAloneDetail(params, model) {
    const sheet = documentOf(model.sheets, params)
    const { operatorId, time: gmtInventory, lines } = sheet
    const extraFields = { companyId: params.companyId, operatorId, sysUserId: operatorId, gmtInventory }
    return {
      ...sheetHead(sheet, model),
      ...extraFields,
      ...(lines.length && { inventoryOrderGoodsAloneResDTOList: lines.map((line) => lineOf(line, model)) }),
    }
  },
  getInventoryBucketAlone(params, model) {
    const sheet = documentOf(model.sheets, params)
    return {
      ...sheetHead(sheet, model),
      operatorId: sheet.operatorId,
      ...(sheet.lines.length && { inventoryOrderGoodsAloneResDTOList: sheet.lines.map((line) => lineOf(line, model)) }),
    }
  },
  addInventoryOrderAlone: saveSheet,
  editInventoryOrderAlone: saveSheet,
  cancelInventoryOrderAlone: ({ id }, { sheets }) => changeStatus(findById(sheets, id), [1, 4, 7], 3),
  delInventoryOrderAloneMainInfo({ id }, { sheets }) {
    changeStatus(findById(sheets, id), [4], 3)
    sheets.splice(sheets.indexOf(findById(sheets, id)), 1)
  },
  updateInventoryOrderAloneMainInfoStatus({ id }, model) {
    const sheet = findById(model.sheets, id)
    changeStatus(sheet, [5], 6)
    const entries = model.entries.filter((entry) => entry.sheetId === sheet.id && entry.status === 2)
    sheet.lines = mergeEntries(sheet, entries)
    for (const entry of entries) entry.status = 3
  },
  submitToUpdateInventoryOrderAloneMainInfoStatus: ({ id }, { sheets }) => changeStatus(findById(sheets, id), [6], 1),
  /** Sets the stock to the counted numbers. */
  updateInventoryOrderStatusAlone({ id, zqInventoryGoodsList = [] }, { sheets, goods }) {
    const sheet = findById(sheets, id)
    changeStatus(sheet, [1], 2)
    for (const { id, inventoryNumber, warehouseId } of zqInventoryGoodsList) {
      const { goodsId, packId } = findById(sheet.lines, id)
      findById(findById(goods, goodsId).packs, packId).stock[warehouseId] = Number(inventoryNumber)
    }
  },

  getInventoryEntryOrderAloneList(params, model) {
    const rows = model.entries.filter((entry) => matchesId(sheetOf(entry, model).operatorId, params.operatorId))
    return {
      inventoryEntryOrderAloneResDTOList: filterRows(
        rows.map((entry) => entryHead(entry, model)),
        params,
      ),
    }
  },
  getInventoryEntryOrderAloneDetail(params, model) {
    const entry = documentOf(model.entries, params)
    const lines = entry.lines.map((line) => lineOf(line, model))
    return { ...entryHead(entry, model), inventoryEntryOrderChildAloneResDTOList: lines }
  },
  getInventoryEntryOrderAloneUniqueFlagId: () => ({ id: String(lastFlag++) }),
  getTemporaryInventoryEntryOrderAlone({ sysUserId }, model) {
    const entry = model.entries.filter(({ userId, status }) => userId === Number(sysUserId) && status === 1).at(-1)
    if (!entry) return null
    return {
      ...entryHead(entry, model),
      inventorySheetNo: sheetOf(entry, model).sheetNo,
      inventoryEntryOrderChildAloneResDTOList: entry.lines.map((line) => lineOf(line, model)),
    }
  },
  getNotCountingAndCountingInventoryOrderAlone: ({ keyWord = '' }, model) =>
    model.sheets
      .filter(({ status, sheetNo, name }) => (status === 4 || status === 5) && `${sheetNo} ${name}`.includes(keyWord))
      .map((sheet) => {
        const {
          sheetNo: inventorySheetNo,
          inventoryOrderName,
          warehouseId,
          warehouseName,
          operName,
        } = sheetHead(sheet, model)
        return { inventorySheetNo, inventoryOrderName, warehouseId, warehouseName, operName }
      }),
  addInventoryEntryOrderAlone: saveEntry,
  updateInventoryEntryOrderAlone: saveEntry,
  dealInventoryOrderAlone: cancelEntry,
  dealInventoryEntryOrderAlone: cancelEntry,

  /** One row per product with all its units, or one per variant. */
  getInventoryGoodsAloneInfo(params, model) {
    const { keyWord = '', warehouseId, purchaseId: supplierId, isDisableStr, isShelveStr } = params
    const isMatch = goodsFilter({ ...params, supplierId }, model)
    const matches = model.goods
      .filter(
        (goods) =>
          isMatch(goods) &&
          includesCode(isDisableStr, Number(goods.isDisable)) &&
          includesCode(isShelveStr, Number(goods.isShelve)),
      )
      .flatMap((goods) => {
        const matchingPacks = goods.packs.filter(({ barcode }) => keyWord && barcode.includes(keyWord))
        const packs = goods.isSpecification
          ? matchingPacks.length
            ? matchingPacks
            : goods.packs
          : goods.packs.slice(0, 1)
        return packs.map(({ id, stock }) => recordOf(goods, id, stock[warehouseId], model))
      })
    return { list: pageOf(matches, params), totalCount: matches.length }
  },
  getInventoryGoodsAloneDetailInfo({ goodsId, packId, warehouseId }, model) {
    const goods = findById(model.goods, goodsId)
    return recordOf(goods, Number(packId), findById(goods.packs, packId).stock[warehouseId], model)
  },
}
