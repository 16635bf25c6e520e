import type { Goods } from '../model/goods.ts'
import type { Model } from '../model.ts'
import { type Answers, ErrorReply, findById, type Params, pageOf } from '../reply.ts'
import { goodsFilter } from './goods.ts'

const labels = ['', '低库存', '高库存', '正常库存']

type Pack = Goods['packs'][number]
const specOf = ({ isSpecification }: Goods, { id }: Pack) => (isSpecification ? id : null)

function describe(goods: Goods, pack: Pack, warehouseId: number, { alerts }: Model) {
  const specId = specOf(goods, pack)
  const alert = alerts.find(
    (row) => row.goodsId === goods.id && row.specId === specId && row.warehouseId === warehouseId,
  )
  const stockNum = pack.stock[warehouseId]
  const isLow = alert?.least && stockNum < alert.least
  const isHigh = alert?.most && stockNum > alert.most
  const inventoryAlertStatus = isLow ? 1 : isHigh ? 2 : 3
  return {
    id: alert?.id,
    goodsId: goods.id,
    specId,
    warehouseId,
    goodsName: goods.goodsName,
    goodsCode: goods.goodsCode,
    barcode: pack.barcode,
    imageUrl: goods.imageUrl,
    goodsSize: goods.isSpecification ? pack.unit : goods.size,
    goodsUnit: goods.unit,
    goodsPrice: pack.price,
    stockNum,
    maxInventoryAlert: alert?.most ?? null,
    minInventoryAlert: alert?.least ?? null,
    inventoryAlertStatus,
    inventoryAlertStatusStr: labels[inventoryAlertStatus],
  }
}

/** Everything that can have stock limits: goods, or each of their variants. */
const alertTargets = (params: Params, model: Model) => {
  const isMatch = goodsFilter(params, model)
  return model.goods
    .filter((goods) => isMatch(goods) && (params.isSpecification !== 'true' || goods.isSpecification))
    .flatMap((goods) =>
      (goods.isSpecification ? goods.packs : goods.packs.slice(0, 1)).map((pack) =>
        describe(goods, pack, Number(params.warehouseId), model),
      ),
    )
}

const toLimit = (value: string) => (value ? Number(value) : undefined)

export const alerts: Answers = {
  getInventoryAlertMobileList(params, model) {
    const status = Number(params.inventoryAlertStatus)
    const matches = alertTargets(params, model).filter(
      (row) => row.id && (!status || row.inventoryAlertStatus === status),
    )
    return { list: pageOf(matches, params), totalCount: matches.length }
  },
  delInventoryAlertMobileInfo({ id }, { alerts }) {
    alerts.splice(alerts.indexOf(findById(alerts, id)), 1)
  },
  getInventoryAlertMobileGoodsList(params, model) {
    const matches = alertTargets(params, model)
    return { list: pageOf(matches, params), totalCount: matches.length }
  },
  scanInventoryAlertMobileGoodsList({ keyWord, warehouseId }, model) {
    const matches = alertTargets({ barcode: keyWord, warehouseId }, model)
    if (!matches.length) throw new ErrorReply(400, '未找到商品')
    if (matches.length > 1) throw new ErrorReply(300, '请选择商品')
    return matches[0]
  },
  addOrUpdateInventoryAlertMobileInfo({ warehouseId, goodsList }, { alerts }) {
    for (const { goodsId, specId, minInventoryAlert, maxInventoryAlert } of goodsList) {
      const key = { goodsId: Number(goodsId), specId: toLimit(specId) ?? null, warehouseId: Number(warehouseId) }
      const limits = { least: toLimit(minInventoryAlert), most: toLimit(maxInventoryAlert) }
      const existing = alerts.find(
        (row) => row.goodsId === key.goodsId && row.specId === key.specId && row.warehouseId === key.warehouseId,
      )
      if (existing) Object.assign(existing, limits)
      else alerts.push({ id: (alerts.at(-1)?.id ?? 98000) + 1, ...key, ...limits })
    }
  },
}
