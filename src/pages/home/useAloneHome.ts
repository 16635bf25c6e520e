import { showToast } from 'vant'
import { computed, reactive } from 'vue'
import type { Icon } from '@/components/tiles'
import { whileLoading } from '@/composables/actions'
import { useAsyncData } from '@/composables/asyncData'
import { scanContainer } from '@/pages/pickeProcess/scanContainer'
import { request, ServiceError } from '@/service/api'
import type { ApiName } from '@/service/endpoints'
import { loadAloneRights } from '@/service/rights'
import { open, openAddress } from '@/shell/stack'
import type { PickingOrder } from '@/store/pickingOrder'
import { type Records, write } from '@/store/storage'
import { store } from '@/store/store'
import { userInfo } from '@/store/user'
import { type HomeFunction, openFiltered, openTodos, type Workspace } from './tiles'

interface Figures {
  todayTotalAmount?: number
  todayOrderUserNum?: number
  todayPaidAmount?: number
  todayRefundAmount?: number
}

interface TodoCounts {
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

const openOrders = (filter: Records['orderSearchInfo']) => openTodos(orderList, 'orderSearchInfo', filter)
const openRefunds = () => openTodos(refundList, 'refundSearchInfo', { statusList: [1] })
const openCustomers = () => openTodos(customerList, 'customerSearchInfo', { customerStyle: [3] })

const todos: [name: string, icon: Icon, count: keyof TodoCounts, open: () => void][] = [
  ['待审核订单', 'review', 'pendingNum', () => openOrders({ statusList: [1] })],
  ['待出库订单', 'stockOut', 'outboundNum', () => openOrders({ statusList: [2] })],
  ['待发货订单', 'delivery', 'treatShipNum', () => openOrders({ statusList: [4] })],
  ['待收货订单', 'received', 'receivedNum', () => openOrders({ statusList: [5] })],
  ['待收款订单', 'money', 'collectionNum', () => openOrders({ isPaidStr: [1, 2] })],
  ['待激活客户', 'activation', 'notActivatedUserNum', openCustomers],
  ['待审核退单', 'returned', 'pendingReturnNum', openRefunds],
]

/** Ids of the functions that do more than open a screen. */
const special = { sorting: 37, deliveries: 49, waybills: 50, purchase: 55, stockIn: 64 }

/** The service returns null instead of 0. */
const count = async (api: ApiName, params: object) => (await request<number | null>(api, { ...params })) ?? 0

/** The home tab of standalone companies. */
export function useAloneHome(): Workspace {
  const { companyId, id: sysUserId, roleId, isDriver, isDefault, isDefaultPick, isDefaultAuditor } = userInfo()
  const user = { companyId, sysUserId }

  const figures = useAsyncData<Figures>(() => request('getHomePageTotalDataInfoAlone', { ...user, roleId }))
  const todoCounts = useAsyncData<TodoCounts>(() => request('getToDoListDataInfoAlone', user))
  const rights = useAsyncData(() => loadAloneRights(7))
  const sorting = useAsyncData(() => count('getNotSortOrderNumAlone', { companyId, pickerId: sysUserId }))
  const deliveries = useAsyncData(() => count('getDeliveryTaskListTotalCount', user))
  const waybills = useAsyncData(() => count('getWaybillInfoAloneListStatusNum', user))
  const grid = useAsyncData<HomeFunction[]>(async () => {
    const { zqUserHomeFunctionAloneResDTOList = [] } = await request('getHomePageFunctionInfoAlone', {
      ...user,
      roleId,
    })
    if (isDriver || isDefault) {
      void deliveries.reload()
      void waybills.reload()
    }
    void sorting.reload()
    return zqUserHomeFunctionAloneResDTOList
  })

  /** Returns the order that the user is picking, if any. The service sends it with status 300. */
  async function findRunningOrder(): Promise<PickingOrder | undefined> {
    try {
      await whileLoading('加载中...', request('getAllSortingInfoList', { ...user, sortingStatus: 2 }))
    } catch (error) {
      if (!(error instanceof ServiceError)) throw error
      if (error.status === 300) return { ...error.data, isPicker: true }
    }
  }

  async function openFunction({ functionId, jumpUrl }: HomeFunction) {
    if (functionId === special.purchase) {
      if (!rights.data) await whileLoading('加载中...', rights.reload())
      if (!rights.data) return // a message shows why
      if (!rights.data.addPurchaseOrder) return showToast('无操作权限，请联系管理员')
    }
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
    return (grid.data ?? []).map((item) => {
      const count = counts.get(item.functionId!) || undefined
      counts.delete(item.functionId!) // the list may contain a function twice: only the first one shows the count
      return { id: item.id, name: item.functionName, picture: item.iconUrl, count, open: () => openFunction(item) }
    })
  })

  return reactive({
    actions: computed(() => [
      { name: '扫码', icon: 'scan' as const, open: scanContainer },
      {
        name: '待审核订单',
        icon: 'newOrders' as const,
        count: Number(todoCounts.data?.pendingNum) > 99 ? todoCounts.data?.pendingNum : undefined,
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
            const count = todoCounts.data ? (todoCounts.data[field] ?? 0) : '...'
            return { name, icon, count, open }
          }),
    ),
    functions,
    functionsState: computed(() => (grid.data ? 'done' : grid.state)),
    load() {
      grid.reload()
      figures.reload()
      todoCounts.reload()
      rights.reload()
    },
    showAll: () => open('/pages/home/allFunction'),
  })
}
