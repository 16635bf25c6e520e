/** A valet order, which a salesman enters for a customer: what its screens need of the two kinds of company. */
import { showToast } from 'vant'
import { open, type Query, top } from '@/shell/stack'
import { pickers } from '@/store/pickers'
import type { Warehouse } from '@/store/searchInfo'
import { read } from '@/store/storage'
import { type Mode, userInfo } from '@/store/user'
import type { CartFlow, CartGoods } from '@/trade/cart'
import type { ChooserFlow } from '@/trade/chooser'
import { usableWarehouse } from '@/trade/warehouse'
import { whileLoading } from '@/utils/ask'
import type { Data } from '@/utils/request'
import { isEmpty } from '@/utils/util'
import { aloneGoods } from './goodsAlone'
import { dockGoods } from './goodsDock'
import { aloneCart } from './valetAlone'
import { dockCart } from './valetDock'

interface Valet {
  folder: '/pages/customer/customerInfo' | '/pages/customer/customerInfo_alone'
  pickers: (typeof pickers)[Mode]
  cart: CartFlow<CartGoods, Data>
  goods: ChooserFlow<CartGoods, Data>
  /** Connected companies choose the class of goods in their filter. */
  hasClasses?: boolean
  ownWarehouse(): Warehouse
  warehouseName(warehouse: Warehouse): string | undefined
  /** The warehouse that is to be used in place of the chosen one. */
  checked?(chosen: Warehouse): Promise<Warehouse>
  /** Tells the goods chooser of standalone companies that it fills a cart. */
  goodsQuery?: Query
  beforeSettlement?(): Promise<void>
}

const dock: Valet = {
  folder: '/pages/customer/customerInfo',
  pickers: pickers.dock,
  cart: dockCart,
  goods: dockGoods,
  ownWarehouse() {
    const { branchNo, branchName } = userInfo()
    return isEmpty(branchNo) && isEmpty(branchName) ? {} : { branchNo, branchName }
  },
  warehouseName: ({ branchName }) => branchName,
}

const alone: Valet = {
  folder: '/pages/customer/customerInfo_alone',
  pickers: pickers.alone,
  cart: aloneCart,
  goods: aloneGoods,
  hasClasses: true,
  ownWarehouse() {
    const { branchId: id, branchName: warehouseName } = userInfo()
    return isEmpty(id) && isEmpty(warehouseName) ? {} : { id, warehouseName }
  },
  warehouseName: ({ warehouseName }) => warehouseName,
  checked: usableWarehouse,
  goodsQuery: { orderGoodsOperType: 1 },
  beforeSettlement: () => whileLoading('加载中...', new Promise((done) => setTimeout(done, 500))),
}

export const valetOf: Record<Mode, Valet> = { dock, alone }

export const toGoods = ({ folder, goodsQuery }: Valet) => open(`${folder}/chooseGoodsList`, goodsQuery)

/** A cart, or the chooser that fills it. */
interface Filled {
  lines: { settled(): Promise<boolean> }
  isEmpty(): boolean | Promise<boolean>
  isFree(): boolean
}

/** Goes on to the settlement when every change has reached the service and there is something to pay. */
export async function toSettlement({ folder, beforeSettlement }: Valet, { lines, isEmpty, isFree }: Filled) {
  const screen = top.value
  if (!(await lines.settled())) return
  if (await isEmpty()) return showToast('请选择下单商品')
  if (isFree()) return showToast('总价格不能为0')
  if (!Object.keys(read('selectBranchOrder') ?? {}).length) return showToast('请选择仓库')
  await beforeSettlement?.()
  if (screen === top.value) open(`${folder}/settlementDetail`) // unless the user has left meanwhile
}
