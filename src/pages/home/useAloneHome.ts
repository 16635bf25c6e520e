import { showToast } from 'vant'
import { computed, reactive } from 'vue'
import type { Icon } from '@/components/tiles'
import { open, openAddress } from '@/shell/stack'
import type { SortOrder } from '@/store/sortOrder'
import { type Records, write } from '@/store/storage'
import { store } from '@/store/store'
import { userInfo } from '@/store/user'
import { ask, Refusal, whileLoading } from '@/utils/ask'
import { useLoaded } from '@/utils/lists'
import { aloneRights } from '@/utils/rights'
import { scanContainer } from '@/utils/scanContainer'
import type { ApiName } from '@/utils/serverice'
import { type HomeFunction, openFiltered, openWaiting, type Workspace } from './tiles'

interface Figures {
  todayTotalAmount?: number
  todayOrderUserNum?: number
  todayPaidAmount?: number
  todayRefundAmount?: number
}

interface Waiting {
  pendingNum: number
  outboundNum: number
  treatShipNum: number
  receivedNum: number
  collectionNum: number
  notActivatedUserNum: number
  pendingReturnNum: number
}

const orderList = '/pages/order/orderList_alone/orderList'
const refundList = '/pages/order/orderList_alone/refundGoodsList'
const customerList = '/pages/customer/customerInfo_alone/customerListOrder'

const openOrders = (filter: Records['orderSearchInfo']) => openWaiting(orderList, 'orderSearchInfo', filter)
const openRefunds = () => openWaiting(refundList, 'refundSearchInfo', { statusList: [1] })
const openCustomers = () => openWaiting(customerList, 'customerSearchInfo', { customerStyle: [3] })

const todos: [name: string, icon: Icon, count: keyof Waiting, open: () => void][] = [
  ['待审核订单', 'review', 'pendingNum', () => openOrders({ statusList: [1] })],
  ['待出库订单', 'stockOut', 'outboundNum', () => openOrders({ statusList: [2] })],
  ['待发货订单', 'delivery', 'treatShipNum', () => openOrders({ statusList: [4] })],
  ['待收货订单', 'received', 'receivedNum', () => openOrders({ statusList: [5] })],
  ['待收款订单', 'money', 'collectionNum', () => openOrders({ isPaidStr: [1, 2] })],
  ['待激活客户', 'activation', 'notActivatedUserNum', openCustomers],
  ['待审核退单', 'returned', 'pendingReturnNum', openRefunds],
]

/** The functions that do more than open their screen. */
const special = { sorting: 37, deliveries: 49, waybills: 50, purchase: 55, stockIn: 64 }

/** Nothing stands for none. */
const count = async (api: ApiName, params: object) => (await ask<number | null>(api, { ...params })) ?? 0

/** The home of companies that keep their orders here. */
export function useAloneHome(): Workspace {
  const { companyId, id: sysUserId, roleId, isDriver, isDefault, isDefaultPick, isDefaultAuditor } = userInfo()
  const user = { companyId, sysUserId }

  const figures = useLoaded<Figures>(() => ask('getHomePageTotalDataInfoAlone', { ...user, roleId }))
  const waiting = useLoaded<Waiting>(() => ask('getToDoListDataInfoAlone', user))
  const rights = useLoaded(() => aloneRights(7))
  const sorting = useLoaded(() => count('getNotSortOrderNumAlone', { companyId, pickerId: sysUserId }))
  const deliveries = useLoaded(() => count('getDeliveryTaskListTotalCount', user))
  const waybills = useLoaded(() => count('getWaybillInfoAloneListStatusNum', user))
  const grid = useLoaded<HomeFunction[]>(async () => {
    const { zqUserHomeFunctionAloneResDTOList } = await ask('getHomePageFunctionInfoAlone', { ...user, roleId })
    if (isDriver || isDefault) {
      deliveries.reload()
      waybills.reload()
    }
    sorting.reload()
    return zqUserHomeFunctionAloneResDTOList
  })

  /** The sort order that the user is picking, if there is one: it comes with status 300. */
  async function findRunningOrder(): Promise<SortOrder | undefined> {
    try {
      await whileLoading('加载中...', ask('getAllSortingInfoList', { ...user, sortingStatus: 2 }))
    } catch (error) {
      if (!(error instanceof Refusal)) throw error
      if (error.status === 300) return { ...error.data, isPicker: true }
    }
  }

  async function openFunction({ functionId, jumpUrl }: HomeFunction) {
    if (functionId === special.purchase && !rights.data?.addPurchaseOrder) return showToast('无操作权限，请联系管理员')
    if (functionId === special.stockIn) write('warehouseAction', 1)
    const running = functionId === special.sorting && (await findRunningOrder())
    if (!running) return openAddress(jumpUrl)
    store.pickInfo = running
    open('/pages/pickeProcess/taskSorteList', { sheetNo: running.sheetNo, sortId: running.id })
  }

  const functions = computed(() => {
    const counts = new Map([
      [special.sorting, sorting.data],
      [special.deliveries, deliveries.data],
      [special.waybills, waybills.data],
    ])
    return (grid.data ?? []).map((one) => {
      const count = counts.get(one.functionId!) || undefined
      counts.delete(one.functionId!) // a function that is there twice is counted once
      return { id: one.id, name: one.functionName, picture: one.iconUrl, count, open: () => openFunction(one) }
    })
  })

  return reactive({
    actions: computed(() => [
      { name: '扫码', icon: 'scan' as const, open: scanContainer },
      {
        name: '待审核订单',
        icon: 'newOrders' as const,
        count: Number(waiting.data?.pendingNum) > 99 ? waiting.data?.pendingNum : undefined,
        open: () => openFiltered(orderList, 'orderSearchInfo', { statusList: [1] }),
      },
    ]),
    figures: computed(() => ({
      total: figures.data?.todayTotalAmount,
      people: figures.data?.todayOrderUserNum,
      paid: figures.data?.todayPaidAmount,
      refunded: figures.data?.todayRefundAmount,
    })),
    todos: computed(() =>
      isDriver || isDefaultPick || isDefaultAuditor
        ? []
        : todos.map(([name, icon, field, open]) => {
            const count = waiting.data ? (waiting.data[field] ?? 0) : '...'
            return { name, icon, count, open }
          }),
    ),
    functions,
    functionsState: computed(() => (grid.data ? 'done' : grid.state)),
    load() {
      grid.reload()
      figures.reload()
      waiting.reload()
      rights.reload()
    },
    showAll: () => open('/pages/home/allFunction'),
  })
}
