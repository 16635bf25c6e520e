import { levels } from './company.ts'
import { type Drawing, picture } from './pictures.ts'
import { cents, createRandom, roundQuantity, words } from './random.ts'
import { timeOnDay } from './time.ts'

/**
 * Class path | brands | products, some with a price factor | sizes, with the price of the smallest unit and the factors
 * of larger ones, or with variants | drawing and colour.
 */
const shelves = `
酒水饮料/饮料/饮用水 | 山泉谷 清溪源 | "轻&净"1#天然矿泉水 苏打气泡水:1.6 饮用纯净水 | 550ml:1.2瓶,24箱 1.5L:2.3瓶,12箱 5L:6.8桶,4箱 | bottle #4aa8dc
酒水饮料/饮料/果汁茶饮 | 果满枝 茶语山 | 冰红茶柠檬口味茶饮料 蜜桃乌龙茶 鲜榨橙汁:2.1 桂花酸梅汤 | 500ml:2.6瓶,15箱 1L:4.9瓶,6提,12箱 | bottle #c2691e
酒水饮料/酒类 | 古越坊 醇和 | 五年陈花雕酒:1.8 手工黄酒 精酿小麦啤酒 青梅果酒:1.5 | 330ml:6.2瓶,24箱 500ml:9.8瓶,6提,12箱 | bottle #8c3b2a
粮油调味/米面杂粮 | 金穗 禾香源 | 五常稻花香大米:1.7 东北珍珠米 高筋小麦粉 有机杂粮组合:2 | 1kg:6.9袋,10箱 5kg:32.8袋,4箱 25kg:148袋 | bag #2f7d4f
粮油调味/食用油 | 金穗 老灶坊 | 非转基因大豆油 压榨一级花生油:2.1 纯正菜籽油:1.3 | 1.8L:21.5桶,6箱 5L:56桶,4箱 20L:205桶 | jug #e0a021
粮油调味/调味品/酱油醋 | 老灶坊 鲜味斋 | 特级酿造生抽 红烧老抽 三年陈醋 蒸鱼豉油:1.4 | 500ml:7.9瓶,12箱 1.9L:19.8桶,6箱 | bottle #5b3a29
粮油调味/调味品/酱料 | 鲜味斋 湘辣妹 | 香辣牛肉酱:1.5 红油豆瓣酱 牛油火锅底料:1.8 蒜蓉辣椒酱 | 210g:7.6瓶,24箱 1kg:22瓶,6提,12箱 | jug #b3261e
休闲食品/饼干糕点 | 麦香园 小熊乐园 | 葱油苏打饼干 手撕面包 桂花绿豆糕:1.6 蛋黄酥礼盒:3.2 | 120g:5.5包,10盒,40箱 480g:18.9盒,12箱 | box #d98324
休闲食品/坚果炒货 | 果满枝 山里人家 | 手剥山核桃:2.2 原味开心果:2 五香瓜子 每日坚果混合装（独立小包·办公室零食）:2.4 | 160g:8.8袋,20箱 500g:25袋,10箱 | bag #a0642a
乳品冷饮/常温奶 | 悦牧 草原晨光 | 纯牛奶 高钙低脂牛奶:1.2 早餐核桃奶 原味酸牛奶:1.5 | 250ml:2.8盒,12提,24箱 1L:10.5盒,6提,12箱 | box #3a79d8
生鲜冻品/肉禽蛋 | 鲜达优选 土家园 | 冷鲜前腿肉 三黄鸡:1.3 散养土鸡蛋:0.7 调理牛排:3.1 手打鱼丸 | 500g:16.8份,20箱 2.5kg:79份,4箱 | box #d9645a
生鲜冻品/蔬菜水果 | 鲜达优选 | 红富士苹果:2.4 赣南脐橙:2 高山大白菜:0.7 黄心土豆 精品小番茄:3 阳光玫瑰葡萄:6.5 | 散装:1.9斤,20箱 精选:2.8斤,10箱 | produce #d1382f
日用百货/纸品洗护 | 洁之纯 绵柔坊 | 原木抽纸 厨房湿巾 无芯卷纸:1.2 薰衣草洗衣液:1.9 柠檬洗洁精 | 标准装:9.9提,8箱 家庭装:29.9提,4箱 | roll #6f8fe0
日用百货/家居用品 | 绵柔坊 居家良品 | 加厚纯棉毛巾 防滑浴室拖鞋:1.6 食堂围裙:1.3 保温饭盒:3.4 | 均码:12.8件/浅灰/藏青/豆沙粉 加大:15.8件/米白/墨绿 | box #7a8ea8
促销赠品 | 鲜达优选 | 定制购物袋 定制保温杯:9 | 赠品:2个 | box #f0a04b`

/** 13 digits, the last one is a check digit. */
function barcodeOf(id: number) {
  const text = `69${String(id * 7919).padStart(10, '0')}`
  const sum = [...text].reduce((total, digit, index) => total + Number(digit) * (index % 2 ? 3 : 1), 0)
  return text + ((10 - (sum % 10)) % 10)
}

export interface GoodsClass {
  id: number
  name: string
  children?: GoodsClass[]
}

type Ids = { id: number }[]
interface CompanyData {
  levels: { id: number; discount: number }[]
  warehouses: Ids
  suppliers: { id: number; name: string }[]
  goodsTags: Ids
  storageAreas: { reservoirAreaName: string; locations: Ids }[]
}

/** Neighbours in the catalogue share a storage location. */
const goodsPerLocation = 8

export function createGoods({ levels, warehouses, suppliers, goodsTags, storageAreas }: CompanyData) {
  const { between, chance, pick } = createRandom(7)
  const classes: GoodsClass[] = []
  const brands: { id: number; typeNo: string; label: string }[] = []

  let lastClass = 650
  function classIdOf(siblings: GoodsClass[], [name, ...rest]: string[]): number {
    let goodsClass = siblings.find((row) => row.name === name)
    if (!goodsClass) {
      goodsClass = { id: ++lastClass, name }
      siblings.push(goodsClass)
    }
    if (!rest.length) return goodsClass.id
    goodsClass.children ??= []
    return classIdOf(goodsClass.children, rest)
  }

  function brandOf(label: string) {
    const existing = brands.find((brand) => brand.label === label)
    if (existing) return existing.id
    const id = 601 + brands.length
    brands.push({ id, typeNo: `P${id}`, label })
    return id
  }

  /** Finds the company of a brand, or that of another brand on its shelf. The last supplier sells everything else. */
  function makerOf(brand: string, neighbours: string[]) {
    const companies = [brand, ...neighbours].flatMap(
      (label) => suppliers.find(({ name }) => name.includes(label)) ?? [],
    )
    return { brand, brandId: brandOf(brand), supplierId: (companies[0] ?? suppliers.at(-1)!).id }
  }

  /** The storage locations for a class: chilled and frozen goods have areas of their own. */
  function placesFor(path: string) {
    const temperature = path.includes('肉禽') ? '冷冻' : /乳品|蔬菜/.test(path) ? '冷藏' : '常温'
    return storageAreas
      .filter(({ reservoirAreaName }) => reservoirAreaName.startsWith(temperature))
      .flatMap(({ locations }) => locations)
  }

  const packOf = (
    id: number,
    unit: string,
    factor: number,
    inPrice: number,
    price: number,
    hasLevelPrices: boolean,
  ) => ({
    id,
    unit,
    /** Number of smallest units. */
    factor,
    barcode: barcodeOf(id),
    inPrice: cents(inPrice),
    price: cents(price),
    /** By id of the customer's price level. Null for levels that pay `price` with their discount. */
    levelPrices: Object.fromEntries(
      levels.map((level) => [level.id, hasLevelPrices ? cents(price * level.discount) : null]),
    ) as Record<number, number | null>,
    isShow: true,
    /** By warehouse id. */
    stock: Object.fromEntries(warehouses.map(({ id }) => [id, factor === 1 && chance(0.8) ? between(3, 900) : 0])),
    /** Location, and another one for further stock. Units stored together use that of the smallest unit. */
    locationId: undefined as number | undefined,
    extraLocationId: undefined as number | undefined,
    /** Fields that only the goods form reads, as it saved them. */
    saved: {} as object,
  })

  function goodsOf(
    id: number,
    { classId, imageUrl, places }: { classId: number; imageUrl: string; places: Ids },
    { brand, brandId, supplierId }: ReturnType<typeof makerOf>,
    article: string,
    packing: string,
  ) {
    const [name, priceFactor = 1] = article.split(':')
    const [size, units] = packing.split(':')
    const isSpecification = units.includes('/')
    const parts = units.split(/[,/]/).map((text) => text.match(/([\d.]*)(.+)/)!)
    const [, listPrice, unit] = parts[0]
    const price = Number(listPrice) * Number(priceFactor) * (between(92, 115) / 100)
    const inPrice = cents(price * 0.7)
    const packs = (isSpecification ? parts.slice(1) : parts).map(([, number, packUnit], index) => {
      const factor = isSpecification || !index ? 1 : Number(number)
      const packPrice = price * factor * (factor > 1 ? 0.97 : 1)
      return packOf(id * 10 + index, packUnit, factor, inPrice * factor, packPrice, id % 2 === 0)
    })
    const lessFlag = pick([1, 1, 1, 1, 2, 3] as const)
    return {
      id,
      goodsName: `${brand} ${name} ${size}`,
      goodsCode: String(classId * 10000 + id),
      barcode: packs[0].barcode,
      unit,
      size,
      classId,
      brandId: brandId as number | undefined,
      supplierId,
      tagIds: chance(0.25) ? [pick(goodsTags).id] : [],
      /**
       * Units in which the goods are sold, smallest first; the smallest one has the stock of all. Goods with
       * variants have one unit for each of them, with its own stock.
       */
      packs: [
        {
          ...packs[0],
          locationId: places[Math.floor((id - 1001) / goodsPerLocation) % places.length].id,
          extraLocationId: chance(0.2) ? pick(places).id : undefined,
        },
        ...packs.slice(1),
      ],
      pictures: chance(0.85) ? [imageUrl] : [],
      detailPictures: [imageUrl],
      get imageUrl(): string {
        return this.pictures[0] ?? ''
      },
      description: '',
      /** Added to the real stock and sales that customers see. */
      virtualStock: 0,
      virtualSaleNum: 0,
      /** 1 any quantity, 2 multiples of `lessLimit`, 3 at least `lessLimit`, in smallest units. */
      lessFlag,
      lessLimit: lessFlag === 1 ? 1 : pick([2, 3, 6]),
      /** Order rules of single price levels, by level id. */
      rules: {} as Record<number, { lessFlag: 1 | 2 | 3; lessLimit: number }>,
      isSpecification,
      shelfTime: timeOnDay(120 + (id % 200), 0.2),
      isShelve: chance(0.93),
      isRefund: chance(0.8),
      /** Not in the catalogue until it is enabled again. */
      isDisable: id % 60 === 0,
      /** Can be ordered without stock. */
      supportNegative: chance(0.1),
      /** A special price. `userLimit` is the maximum quantity per customer, 0 for no limit. */
      activity: chance(0.12)
        ? { id: id + 40000, discount: pick([0.85, 0.9, 0.95]), isValid: chance(0.85), userLimit: pick([0, 10, 20]) }
        : undefined,
      /** Fields that only the goods form reads, as it saved them. */
      saved: {} as object,
      /** Customers who buy at least `from` of a unit get `num` smallest units for free. */
      gift: chance(0.08) ? { promotionId: id + 70000, from: 10, num: pick([1, 2]) } : undefined,
    }
  }

  const goods: ReturnType<typeof goodsOf>[] = []
  for (const line of shelves.trim().split('\n')) {
    const [path, makers, articles, packings, pictureSpec] = line.split(' | ')
    const [drawing, colour] = words(pictureSpec)
    const imageUrl = picture(drawing as Drawing, colour)
    const shelf = { classId: classIdOf(classes, path.split('/')), imageUrl, places: placesFor(path) }
    for (const brand of words(makers)) {
      const maker = makerOf(brand, words(makers))
      for (const article of words(articles)) {
        for (const packing of words(packings)) {
          goods.push(goodsOf(1001 + goods.length, shelf, maker, article, packing))
        }
      }
    }
  }
  return { classes, brands, goods }
}
export type Goods = ReturnType<typeof createGoods>['goods'][number]

const discounts = new Map(levels().map(({ id, discount }) => [id, discount]))

/** What customers of a price level pay. */
export const priceFor = ({ price, levelPrices }: Goods['packs'][number], levelId: number) =>
  levelPrices[levelId] ?? cents(price * (discounts.get(levelId) ?? 1))

/** Goods in a document. Variants have the common unit, and their value is part of the name. */
export function documentNames({ goodsName, barcode, unit, packs, isSpecification }: Goods, packId: number) {
  const pack = packs.find(({ id }) => id === packId)!
  return isSpecification
    ? { goodsName: `${goodsName} ${pack.unit}`, barcode: pack.barcode, goodsUnit: unit }
    : { goodsName, barcode, goodsUnit: pack.unit }
}

/** In smallest units. */
export const stockOf = ({ packs }: Goods, warehouseId: number) =>
  roundQuantity(packs.reduce((sum, pack) => sum + pack.stock[warehouseId], 0))

/** The unit that has the stock: each variant has its own, for other goods it is the smallest unit. */
const stockPackOf = ({ packs, isSpecification }: Goods, packId: number) =>
  isSpecification ? packs.find(({ id }) => id === packId)! : packs[0]

/** Units without a location of their own are stored with the smallest one. */
export function placeOf({ packs }: Goods, packId: number) {
  const pack = packs.find(({ id }) => id === packId)!
  return pack.locationId ? pack : packs[0]
}

const factorOf = ({ packs }: Goods, packId: number) => packs.find(({ id }) => id === packId)!.factor

export function addToStock(goods: Goods, packId: number, num: number, warehouseId: number) {
  const { stock } = stockPackOf(goods, packId)
  stock[warehouseId] = roundQuantity(stock[warehouseId] + num * factorOf(goods, packId))
}

/** Stock in the given unit. */
export const availableNum = (goods: Goods, packId: number, warehouseId: number) =>
  cents(stockPackOf(goods, packId).stock[warehouseId] / factorOf(goods, packId))
