/** Requests, content and user rights of the goods detail, for connected (`dock`) and standalone (`alone`) companies. */
import { type GoodsRights, goodsApis } from '@/pages/goods/goods'
import { request } from '@/service/api'
import { getCompanyConfiguration } from '@/service/companyConfig'
import type { Data } from '@/service/http'
import { store } from '@/store/store'
import { type Mode, userInfo } from '@/store/user'
import { phrase } from '@/utils/text'

interface Table {
  title: string
  /** Columns with names are aligned left. */
  columns: [heading: string, field: string, look?: 'name'][]
  rows?: Data[]
}

interface Description {
  pictures: string[]
  detailPictures: string[]
  /** The warehouse that the goods belong to. */
  owner?: string
  /** The price of each unit. */
  prices?: { title: string; lines: [unit: string, price: number | string | undefined, per: string][] }
  facts: [label: string, value?: string | number][]
  tags?: string[]
  tables: Table[]
  /** Prices by level and unit. Missing if the user may not see prices. */
  levels?: { units: string[]; rows: [level: string, prices: (number | string | undefined)[]][] }
}

interface GoodsDetailApi {
  /** The detail is reloaded every time the screen is shown. */
  reloads?: true
  load(goodsId: string, storeNo?: string): Promise<Data>
  describe(goods: Data, rights?: GoodsRights): Description
  /** Whether the screen has buttons for changes. */
  showsButtons(rights?: GoodsRights): boolean
  /** The message if the user lacks the right for an action. */
  deniedText(action: '上架' | '下架' | '编辑', rights?: GoodsRights): string | undefined
}

const rules: Record<number, string> = { 1: '无限制', 2: '起订量倍数', 3: '最小起订量' }

const orderPrices = [
  ['一级批发价', 'basePrice'],
  ['二级批发价', 'basePrice2'],
  ['三级批发价', 'basePrice3'],
  ['四级批发价', 'basePrice4'],
  ['五级批发价', 'basePrice5'],
  ['售价', 'salePrice'],
  ['一级会员价', 'vipPrice'],
  ['二级会员价', 'vipPrice2'],
  ['三级会员价', 'vipPrice3'],
]

const linksIn = (pictures: Data[] | null, field: string): string[] => (pictures ?? []).map((picture) => picture[field])

const dock: GoodsDetailApi = {
  load(goodsId, storeNo) {
    const { companyId, id: sysUserId, roleId } = userInfo()
    return request('getNewGoodsInfoDetail', { companyId, goodsId, sysUserId, roleId, storeNo })
  },

  describe(goods) {
    const units: Data[] = goods.goodsPackResDTOList ?? []
    const levels = [
      ...(goods.lookGoodsInPrice ? [['进价', 'price']] : []),
      ...(goods.lookGoodsOrderPrice ? orderPrices : []),
    ]
    return {
      pictures: linksIn(goods.goodsImageList, 'url'),
      detailPictures: linksIn(goods.goodsDetailImageList, 'url'),
      prices: {
        title: '零售价',
        lines: units.map(({ unitNo, packNum, salePrice }) => [
          unitNo,
          salePrice == null ? undefined : (Number(salePrice) / (packNum || 1)).toFixed(2),
          goods.goodsUnit,
        ]),
      },
      facts: [
        ['货号：', goods.goodsCode],
        ['条码：', goods.barcode],
        ['分类：', goods.goodsTypeName],
        ['品牌：', goods.brandName],
        ['起订量：', goods.lessLimit && phrase`${goods.lessLimit}${goods.goodsUnit}`],
        ...(rules[goods.lessFlag] ? [['订货规则：', rules[goods.lessFlag]] as [string, string]] : []),
      ],
      tags: goods.goodsPromoNameList,
      tables: [
        {
          title: '库存详情',
          columns: [
            ['仓库编号', 'branchNo', 'name'],
            ['仓库名称', 'branchName', 'name'],
            ['仓库数量', 'goodsStock'],
          ],
          rows: goods.goodsBranchStockList,
        },
      ],
      levels: levels.length
        ? {
            units: units.map(({ unitNo }) => unitNo),
            rows: levels.map(([level, field]) => [level, units.map((unit) => unit[field])]),
          }
        : undefined,
    }
  },

  showsButtons: (rights) => !!rights,
  deniedText: (action, rights) =>
    (action === '编辑' ? rights?.edit : rights?.shelve) ? undefined : `您没有${action}商品的权限!`,
}

const alone: GoodsDetailApi = {
  reloads: true,

  load(goodsId) {
    getCompanyConfiguration() // describe() needs it to show the warehouse
    const { companyId, id: searchUserId } = userInfo()
    return request('getGoodsDetailInfoAlone', { companyId, goodsId, searchUserId })
  },

  describe(goods, rights) {
    const { isSpecification } = goods
    const specifications: Data[] = goods.goodsSpecificationInfoList ?? []
    const packs: Data[] = goods.goodsPackInfoList ?? []
    const units = isSpecification ? specifications : packs
    const pricesOf = (unit: Data) =>
      (isSpecification ? unit.goodsSpecificationLevelPriceList : unit.goodsPackLevelPriceList) ?? []
    const rows = (goods.levelNameList ?? []).map((level: string, row: number) => [
      level,
      units.map((unit) => pricesOf(unit)[row]),
    ])
    return {
      pictures: linksIn(goods.goodsImageInfoList, 'imageUrl'),
      detailPictures: linksIn(goods.goodsDetailImageInfoList, 'imageUrl'),
      owner: store.companyConfig.isOpenWarehouseDivisionMode ? goods.bindWarehouseName : undefined,
      prices: isSpecification
        ? undefined
        : { title: '订货价', lines: packs.map(({ goodsUnit, orderPrice }) => [goodsUnit, orderPrice, goodsUnit]) },
      facts: [
        ['货号：', goods.goodsCode],
        ['条码：', goods.barcode],
        ['分类：', goods.goodsTypeName],
        ['品牌：', goods.goodsBrandName],
        ['规格：', goods.goodsSize],
      ],
      tags: goods.promoNameSet,
      tables: [
        {
          title: '库位详情',
          columns: [
            ['规格/单位', 'packOrSpecification', 'name'],
            ['库区', 'areaName', 'name'],
            ['库位', 'locationName', 'name'],
            ['备货库位', 'extra', 'name'],
          ],
          rows: goods.locationList?.map((place: Data) => ({
            ...place,
            extra: [place.extraAreaName, place.extraLocationName].filter(Boolean).join('_') || '--',
          })),
        },
        {
          title: '库存详情',
          columns: [
            ['规格/单位', 'goodsUnit', 'name'],
            ['虚拟库存', 'virtualStockNum'],
            ['仓库名称', 'warehouseName', 'name'],
            ['实际库存', 'stockNum'],
          ],
          rows: goods.goodsStockInfoList,
        },
        {
          title: '规格价格',
          columns: [
            ['规格名称', 'goodsUnit', 'name'],
            ['虚拟库存', 'virtualStock'],
            ['订货价', 'orderPrice'],
          ],
          rows: specifications,
        },
      ],
      levels: {
        units: units.map(({ goodsUnit }) => goodsUnit),
        rows: rows.slice(rights?.inPrice ? 0 : 1), // the first row contains purchase prices
      },
    }
  },

  showsButtons: (rights) => !!rights?.shelve,
  deniedText: (action) =>
    goodsApis.alone.canAdd!() ? undefined : `您没有${action === '编辑' ? action : '上下架'}商品的权限!`,
}

export const goodsDetailApis: Record<Mode, GoodsDetailApi> = { dock, alone }
