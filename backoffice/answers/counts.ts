import { type CountLine, type Entry, type Sheet, sumOf, unitsOf } from '../model/counts.ts'
import type { Goods } from '../model/goods.ts'
import { cents } from '../model/random.ts'
import { numberOf, stamp } from '../model/time.ts'
import type { Model } from '../model.ts'
import { type Answer, type Answers, type Params, pageOf, Refuse } from '../reply.ts'
import { find, wanted } from './goods.ts'
import { isAny, names } from './orders.ts'

/** "2箱5瓶" */
function spell(num: number, units: { unitFactor: number; goodsUnit: string }[]) {
  let rest = num
  const parts = [...units].reverse().map(({ unitFactor, goodsUnit }) => {
    const count = Math.floor(rest / unitFactor)
    rest %= unitFactor
    return count ? `${count}${goodsUnit}` : ''
  })
  return parts.join('')
}

/** Goods to count, or what was counted of them. Every second article adds up its counts. */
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
    mediumStr: spell(num, childMap),
    childMap,
  }
}

function lineOf(line: CountLine, model: Model) {
  const { num, gain, amount } = sumOf(line, model.goods)
  const record = recordOf(find(model.goods, line.goodsId), line.packId, line.stock, model, line.counts)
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
  const total = (field: keyof (typeof sums)[number]) => cents(sums.reduce((sum, one) => sum + one[field], 0))
  return {
    id,
    sheetNo,
    status,
    remark,
    gmtCreate: time,
    warehouseId: sheet.warehouseId,
    warehouseName: find(model.warehouses, sheet.warehouseId).name,
    inventoryOrderName: sheet.name,
    operName: find(model.staff, sheet.operatorId).name,
    goodsTypeNum: new Set(lines.map(({ goodsId }) => goodsId)).size,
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
const masterOf = ({ sheetId }: Entry, { sheets }: Model) => find(sheets, sheetId)
const entryHead = (entry: Entry, model: Model) => head(entry, masterOf(entry, model), model)

/** What lists are searched for. They tell what was gained or lost. */
function listed<Row extends ReturnType<typeof head>>(rows: Row[], params: Params) {
  const { startTime = '', endTime = '9', keyWord = '', warehouseId } = params
  return rows
    .filter(
      (row) =>
        row.gmtCreate >= startTime &&
        row.gmtCreate <= endTime &&
        [row.sheetNo, row.warehouseName].some((text) => text.includes(keyWord)) &&
        isAny(row.warehouseId, warehouseId),
    )
    .reverse()
    .map((row) => ({ ...row, totalAmount: row.inventoryChangeAmount }))
}

/** Takes a document from one state to the next: once, whoever else tries. */
function move(document: Sheet | Entry | undefined, from: number[], to: number) {
  if (!document || !from.includes(document.status)) throw new Refuse(400, '单据状态已变更，请刷新后重试')
  document.status = to
}

/** The app sends a line for each unit. */
function linesFrom(sent: Params[] = [], documentId: number, { goods }: Model) {
  const lines: CountLine[] = []
  for (const { goodsId, goodsPackId, packId = goodsPackId, inventoryNumber, inventoryStock } of sent) {
    const one = find(goods, goodsId)
    const holder = one.isSpecification ? Number(packId) : one.packs[0].id
    let line = lines.find((other) => other.packId === holder)
    if (!line) {
      line = {
        id: documentId * 100 + lines.length,
        goodsId: one.id,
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
  const known = model.sheets.find((sheet) => sheet.sheetNo === sheetNo)
  if (sheetNo && known?.status !== 7) throw new Refuse(400, '盘点单已提交，不能修改')
  const id = known?.id ?? model.sheets.at(-1)!.id + 11
  const time = known?.time ?? stamp()
  const sheet: Sheet = {
    id,
    sheetNo: known?.sheetNo ?? numberOf('PD', time, id),
    time,
    type,
    status: type === 2 ? 4 : submitType === '1' ? 7 : 1,
    name,
    remark,
    warehouseId: Number(params.warehouseId),
    operatorId: Number(params.operatorId),
    lines: linesFrom(params.inventoryGoodsList, id, model),
  }
  if (known) Object.assign(known, sheet)
  else model.sheets.push(sheet)
}

/** One that comes again, since its answer got lost, is the same. */
const saveEntry: Answer = (params, model) => {
  const { inventorySheetNo, flagId: flag = '', remark = '' } = params
  const sheet = model.sheets.find((one) => one.sheetNo === inventorySheetNo)!
  if (sheet.status !== 4 && sheet.status !== 5) throw new Refuse(300, '盘点单已合并')
  const known = model.entries.find((entry) => entry.id === Number(params.id) || (flag && entry.flag === flag))
  if (known && known.status > 2) throw new Refuse(400, '录入单已作废')
  const id = known?.id ?? model.entries.at(-1)!.id + 11
  const time = known?.time ?? stamp()
  const entry: Entry = {
    id,
    sheetNo: known?.sheetNo ?? numberOf('PL', time, id),
    time,
    sheetId: sheet.id,
    status: Number(params.status),
    userId: Number(params.sysUserId),
    flag,
    remark,
    lines: linesFrom(params.inventoryEntryGoodsList, id, model),
  }
  if (known) Object.assign(known, entry)
  else model.entries.push(entry)
  if (entry.status === 2) sheet.status = 5
}

/** What several people have counted, added up. */
function together(sheet: Sheet, entries: Entry[]) {
  const lines: CountLine[] = []
  for (const line of entries.flatMap((entry) => entry.lines)) {
    const same = lines.find(({ packId }) => packId === line.packId)
    if (!same) lines.push({ ...line, id: sheet.id * 100 + lines.length, counts: { ...line.counts } })
    else
      for (const [unit, num] of Object.entries(line.counts))
        same.counts[Number(unit)] = (same.counts[Number(unit)] ?? 0) + num
  }
  return lines
}

const cancelEntry: Answer = ({ id }, { entries }) => move(find(entries, id), [1, 2], 4)

function documentOf<Document extends Sheet | Entry>(all: Document[], { id }: Params) {
  const found = find<Document>(all, id)
  if (!found) throw new Refuse(400, '单据不存在')
  return found
}

let lastFlag = 970001

export const counts: Answers = {
  getInventoryOrderAloneList(params, model) {
    const rows = model.sheets.filter(({ operatorId }) => isAny(operatorId, params.operatorId))
    const found = listed(
      rows.map((sheet) => sheetHead(sheet, model)),
      params,
    )
    return { list: pageOf(found, params), totalCount: found.length }
  },
  getInventoryOrderAloneDetail(params, model) {
    const sheet = documentOf(model.sheets, params)
    const { operatorId, time: gmtInventory, lines } = sheet
    const own = { companyId: params.companyId, operatorId, sysUserId: operatorId, gmtInventory }
    return {
      ...sheetHead(sheet, model),
      ...own,
      inventoryOrderGoodsAloneResDTOList: lines.map((line) => lineOf(line, model)),
    }
  },
  getInventoryBucketAlone(params, model) {
    const sheet = documentOf(model.sheets, params)
    const inventoryOrderGoodsAloneResDTOList = sheet.lines.map((line) => lineOf(line, model))
    return { ...sheetHead(sheet, model), operatorId: sheet.operatorId, inventoryOrderGoodsAloneResDTOList }
  },
  addInventoryOrderAlone: saveSheet,
  editInventoryOrderAlone: saveSheet,
  cancelInventoryOrderAlone: ({ id }, { sheets }) => move(find(sheets, id), [1, 4, 7], 3),
  delInventoryOrderAloneMainInfo({ id }, { sheets }) {
    move(find(sheets, id), [4], 3)
    sheets.splice(sheets.indexOf(find(sheets, id)), 1)
  },
  updateInventoryOrderAloneMainInfoStatus({ id }, model) {
    const sheet = find(model.sheets, id)
    move(sheet, [5], 6)
    const entries = model.entries.filter((entry) => entry.sheetId === sheet.id && entry.status === 2)
    sheet.lines = together(sheet, entries)
    for (const entry of entries) entry.status = 3
  },
  submitToUpdateInventoryOrderAloneMainInfoStatus: ({ id }, { sheets }) => move(find(sheets, id), [6], 1),
  /** From now on there is as much as was counted. */
  updateInventoryOrderStatusAlone({ id, zqInventoryGoodsList = [] }, { sheets, goods }) {
    const sheet = find(sheets, id)
    move(sheet, [1], 2)
    for (const { id, inventoryNumber, warehouseId } of zqInventoryGoodsList) {
      const { goodsId, packId } = find(sheet.lines, id)
      find(find(goods, goodsId).packs, packId).stock[warehouseId] = Number(inventoryNumber)
    }
  },

  getInventoryEntryOrderAloneList(params, model) {
    const rows = model.entries.filter((entry) => isAny(masterOf(entry, model).operatorId, params.operatorId))
    return {
      inventoryEntryOrderAloneResDTOList: listed(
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
      inventorySheetNo: masterOf(entry, model).sheetNo,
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

  /** Goods in all their units; specifications one by one. */
  getInventoryGoodsAloneInfo(params, model) {
    const { keyWord = '', warehouseId, purchaseId: supplierId, isDisableStr, isShelveStr } = params
    const suits = wanted({ ...params, supplierId }, model)
    const found = model.goods
      .filter(
        (goods) =>
          suits(goods) && names(isDisableStr, Number(goods.isDisable)) && names(isShelveStr, Number(goods.isShelve)),
      )
      .flatMap((goods) => {
        const own = goods.packs.filter(({ barcode }) => keyWord && barcode.includes(keyWord))
        const packs = goods.isSpecification ? (own.length ? own : goods.packs) : goods.packs.slice(0, 1)
        return packs.map(({ id, stock }) => recordOf(goods, id, stock[warehouseId], model))
      })
    return { list: pageOf(found, params), totalCount: found.length }
  },
  getInventoryGoodsAloneDetailInfo({ goodsId, packId, warehouseId }, model) {
    const goods = find(model.goods, goodsId)
    return recordOf(goods, Number(packId), find(goods.packs, packId).stock[warehouseId], model)
  },
}
