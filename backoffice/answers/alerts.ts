import type { Goods } from '../model/goods.ts'
import type { Model } from '../model.ts'
import { type Answers, type Params, pageOf, Refuse } from '../reply.ts'
import { find, wanted } from './goods.ts'

const labels = ['', '低库存', '高库存', '正常库存']

type Pack = Goods['packs'][number]
const specOf = ({ isSpecification }: Goods, { id }: Pack) => (isSpecification ? id : null)

function describe(goods: Goods, pack: Pack, warehouseId: number, { alerts }: Model) {
  const specId = specOf(goods, pack)
  const alert = alerts.find(
    (one) => one.goodsId === goods.id && one.specId === specId && one.warehouseId === warehouseId,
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

/** What can have limits: goods, or each of their specifications. */
const offered = (params: Params, model: Model) => {
  const suits = wanted(params, model)
  return model.goods
    .filter((goods) => suits(goods) && (params.isSpecification !== 'true' || goods.isSpecification))
    .flatMap((goods) =>
      (goods.isSpecification ? goods.packs : goods.packs.slice(0, 1)).map((pack) =>
        describe(goods, pack, Number(params.warehouseId), model),
      ),
    )
}

const limit = (value: string) => (value ? Number(value) : undefined)

export const alerts: Answers = {
  getInventoryAlertMobileList(params, model) {
    const status = Number(params.inventoryAlertStatus)
    const found = offered(params, model).filter((row) => row.id && (!status || row.inventoryAlertStatus === status))
    return { list: pageOf(found, params), totalCount: found.length }
  },
  delInventoryAlertMobileInfo({ id }, { alerts }) {
    alerts.splice(alerts.indexOf(find(alerts, id)), 1)
  },
  getInventoryAlertMobileGoodsList(params, model) {
    const found = offered(params, model)
    return { list: pageOf(found, params), totalCount: found.length }
  },
  scanInventoryAlertMobileGoodsList({ keyWord, warehouseId }, model) {
    const found = offered({ barcode: keyWord, warehouseId }, model)
    if (!found.length) throw new Refuse(400, '未找到商品')
    if (found.length > 1) throw new Refuse(300, '请选择商品')
    return found[0]
  },
  addOrUpdateInventoryAlertMobileInfo({ warehouseId, goodsList }, { alerts }) {
    for (const { goodsId, specId, minInventoryAlert, maxInventoryAlert } of goodsList) {
      const key = { goodsId: Number(goodsId), specId: limit(specId) ?? null, warehouseId: Number(warehouseId) }
      const limits = { least: limit(minInventoryAlert), most: limit(maxInventoryAlert) }
      const known = alerts.find(
        (one) => one.goodsId === key.goodsId && one.specId === key.specId && one.warehouseId === key.warehouseId,
      )
      if (known) Object.assign(known, limits)
      else alerts.push({ id: (alerts.at(-1)?.id ?? 98000) + 1, ...key, ...limits })
    }
  },
}
