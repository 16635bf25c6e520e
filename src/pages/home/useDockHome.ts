import { showToast } from 'vant'
import { computed, reactive } from 'vue'
import type { Icon, Tile } from '@/components/tiles'
import type { Page } from '@/shell/routes'
import { open } from '@/shell/stack'
import { computedRestrictedHomeRole } from '@/store/companySwitches'
import { type Records, write } from '@/store/storage'
import { userInfo } from '@/store/user'
import { ask } from '@/utils/ask'
import { useLoaded } from '@/utils/lists'
import { dockRights } from '@/utils/rights'
import { openFiltered, openWaiting, type Workspace } from './tiles'

interface Figures {
  todayTotalAmount?: number
  todayUserCount?: number
  todayPayAmount?: number
  refundAmount?: number
  notTranNum?: number
}

interface Waiting {
  notTranNum: number
  notReviewdRefundOrderNum: number
  notActivatedUserNum: number
  shortageNum: number
  notDeliverOrderNum: number
  notPaidOrderNum: number
  /** Whether the company ships in a step of its own. */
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

const openOrders = (filter: Records['orderSearchInfo']) => openWaiting(orderList, 'orderSearchInfo', filter)
const openRefunds = () => openWaiting(refundList, 'refundSearchInfo', { statusList: [1] })
const openCustomers = () => openWaiting(customerList, 'customerSearchInfo', { customerStyle: [3] })
function openShortages() {
  open(shortageList, { type: 1 })
  write('refreshList', true)
}

/** Without the right a tile doesn't tell how many wait. */
const todos: [name: string, icon: Icon, count: keyof Waiting, right: Right, open: () => void][] = [
  ['待转单订单', 'transfer', 'notTranNum', 'orderLook', () => openOrders({ statusList: [1] })],
  ['待审核退单', 'returned', 'notReviewdRefundOrderNum', 'refundOrderLook', openRefunds],
  ['待激活客户', 'activation', 'notActivatedUserNum', 'customerLook', openCustomers],
  ['缺货退款', 'refund', 'shortageNum', 'shortageRefund', openShortages],
  ['待发货订单', 'delivery', 'notDeliverOrderNum', 'orderLook', () => openOrders({ statusList: [3] })],
  ['待付款订单', 'money', 'notPaidOrderNum', 'orderLook', () => openOrders({ isPaidStr: [0, 2] })],
]

/** What needs no right is there for everybody. */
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
const ofRestrictedRole = ['销售开单', '销售退货', '订单查询', '退货单', '拜访日志']

/** The home of companies whose orders live on an outside platform. */
export function useDockHome(): Workspace {
  const { companyId, id: sysUserId, roleId } = userInfo()
  const isRestricted = computedRestrictedHomeRole()

  const figures = useLoaded<Figures>(() => ask('getHomePageTotalDataInfoDock', { companyId, sysUserId, roleId }))
  const waiting = useLoaded<Waiting>(() => ask('getToDoListDataInfoDock', { companyId, sysUserId }))
  const rights = useLoaded(async (): Promise<Rights> => {
    const given = await dockRights()
    return { ...given, orderLook: given.orderLook || rights.data?.orderLook } // once seen, these counts stay
  })
  const todoTile = ([name, icon, count, right, open]: (typeof todos)[number]): Tile => ({
    name,
    icon,
    count: (rights.data?.[right] && Number(waiting.data?.[count])) || undefined,
    open() {
      if (count === 'notDeliverOrderNum' && !waiting.data?.isStartDeliver) showToast('暂未开启发货流程!')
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
        .filter(([name]) => !isRestricted || ofRestrictedRole.includes(name))
        .map(([name, icon, screen]) => ({ name, icon, open: () => open(screen) })),
    ),
    functionsState: computed(() => (rights.data ? 'done' : rights.state)),
    load() {
      rights.reload()
      waiting.reload()
      figures.reload()
    },
  })
}
