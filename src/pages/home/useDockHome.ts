import { showToast } from 'vant'
import { computed, reactive } from 'vue'
import type { Icon, Tile } from '@/components/tiles'
import { useAsyncData } from '@/composables/asyncData'
import { request } from '@/service/api'
import { loadDockRights } from '@/service/rights'
import type { Page } from '@/shell/routes'
import { open } from '@/shell/stack'
import { hasRestrictedHome } from '@/store/companySwitches'
import { type Records, write } from '@/store/storage'
import { userInfo } from '@/store/user'
import { openFiltered, openTodos, type Workspace } from './tiles'

interface Figures {
  todayTotalAmount?: number
  todayUserCount?: number
  todayPayAmount?: number
  refundAmount?: number
  notTranNum?: number
}

interface TodoCounts {
  notTranNum: number
  notReviewdRefundOrderNum: number
  notActivatedUserNum: number
  shortageNum: number
  notDeliverOrderNum: number
  notPaidOrderNum: number
  /** Shipping is a separate step of an order. */
  isStartDeliver: boolean
}

type Right =
  | 'valetOrder'
  | 'valetRefund'
  | 'purchaseWarehousing'
  | 'userAdd'
  | 'customerInvitation'
  | 'customerMap'
  | 'orderLook'
  | 'refundOrderLook'
  | 'customerLook'
  | 'shortageRefund'
type Rights = Partial<Record<Right, boolean>>

const orderList = '/pages/order/orderList/orderList'
const refundList = '/pages/order/orderList/refundGoodsList'
const shortageList = '/pages/order/shortageRefund/shortageRefundList'
const customerList = '/pages/customer/customerInfo/customerListOrder'

const openOrders = (filter: Records['orderSearchInfo']) => openTodos(orderList, 'orderSearchInfo', filter)
const openRefunds = () => openTodos(refundList, 'refundSearchInfo', { statusList: [1] })
const openCustomers = () => openTodos(customerList, 'customerSearchInfo', { customerStyle: [3] })
function openShortages() {
  open(shortageList, { type: 1 })
  write('refreshList', true)
}

/** Without the right, a tile shows no count. */
const todos: [name: string, icon: Icon, count: keyof TodoCounts, right: Right, open: () => void][] = [
  ['待转单订单', 'transfer', 'notTranNum', 'orderLook', () => openOrders({ statusList: [1] })],
  ['待审核退单', 'returned', 'notReviewdRefundOrderNum', 'refundOrderLook', openRefunds],
  ['待激活客户', 'activation', 'notActivatedUserNum', 'customerLook', openCustomers],
  ['缺货退款', 'refund', 'shortageNum', 'shortageRefund', openShortages],
  ['待发货订单', 'delivery', 'notDeliverOrderNum', 'orderLook', () => openOrders({ statusList: [3] })],
  ['待付款订单', 'money', 'notPaidOrderNum', 'orderLook', () => openOrders({ isPaidStr: [0, 2] })],
]

/** Functions without a right are available to everyone. */
const functions: [name: string, icon: Icon, screen: Page, right?: Right][] = [
  ['销售开单', 'orderNew', customerList, 'valetOrder'],
  ['销售退货', 'returnNew', '/pages/order/saleReturnGoods/selectCustomerList', 'valetRefund'],
  ['采购入库', 'warehouse', '/pages/order/purchaseOrder/selectSupplierInfoList', 'purchaseWarehousing'],
  ['客户建档', 'customerNew', '/pages/customer/customerInfo/addCustomer', 'userAdd'],
  ['客户邀请', 'invitation', '/pages/home/homePage/customerInvitate', 'customerInvitation'],
  ['客户地图', 'map', '/pages/customer/customerInfo/customerMap', 'customerMap'],
  ['订单查询', 'order', orderList],
  ['批发订单', 'wholesale', '/pages/order/orderList/wholesaleOrder'],
  ['退货单', 'returned', refundList],
  ['采购单', 'purchase', '/pages/order/orderList/purchaseOrder'],
  ['缺货退款', 'refund', shortageList],
  ['往来账款', 'account', '/pages/home/contactAccount/contactAccountList'],
  ['分拣', 'picking', '/pages/order/sortList/salesGoodStatic'],
  ['新客雷达', 'radar', '/pages/home/homePage/newPassengerRadar'],
  ['拜访日志', 'visit', '/pages/customer/customerInfo/visitRecord'],
]
const restrictedFunctions = ['销售开单', '销售退货', '订单查询', '退货单', '拜访日志']

/** The home tab of connected companies. */
export function useDockHome(): Workspace {
  const { companyId, id: sysUserId, roleId } = userInfo()
  const isRestricted = hasRestrictedHome()

  const figures = useAsyncData<Figures>(() => request('getHomePageTotalDataInfoDock', { companyId, sysUserId, roleId }))
  const todoCounts = useAsyncData<TodoCounts>(() => request('getToDoListDataInfoDock', { companyId, sysUserId }))
  const rights = useAsyncData(async (): Promise<Rights> => {
    const newRights = await loadDockRights()
    return { ...newRights, orderLook: newRights.orderLook || rights.data?.orderLook } // keeps visible counts
  })
  const todoTile = ([name, icon, count, right, open]: (typeof todos)[number]): Tile => ({
    name,
    icon,
    count: (rights.data?.[right] && Number(todoCounts.data?.[count])) || undefined,
    open() {
      if (count === 'notDeliverOrderNum' && !todoCounts.data?.isStartDeliver) showToast('暂未开启发货流程!')
      else open()
    },
  })

  return reactive({
    actions: computed(() => [
      {
        name: '待转单订单',
        icon: 'newOrders' as const,
        count: figures.data?.notTranNum || undefined,
        open: () => openFiltered(orderList, 'orderSearchInfo', { statusList: [1] }),
      },
    ]),
    figures: computed(() => ({
      total: figures.data?.todayTotalAmount,
      people: figures.data?.todayUserCount,
      paid: figures.data?.todayPayAmount,
      refunded: figures.data?.refundAmount,
    })),
    todos: computed(() => (isRestricted ? [] : todos.map(todoTile))),
    functions: computed(() =>
      functions
        .filter(([, , , right]) => !right || rights.data?.[right])
        .filter(([name]) => !isRestricted || restrictedFunctions.includes(name))
        .map(([name, icon, screen]) => ({ name, icon, open: () => open(screen) })),
    ),
    functionsState: computed(() => (rights.data ? 'done' : rights.state)),
    load() {
      rights.reload()
      todoCounts.reload()
      figures.reload()
    },
  })
}
