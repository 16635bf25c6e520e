/** Orders to be picked in the warehouse: their status, the user's actions, and how picking starts. */

import { whileLoading } from '@/composables/actions'
import { request } from '@/service/api'
import { open } from '@/shell/stack'
import { canPrioritizePicking, reviewsPickedOrders } from '@/store/companySwitches'
import type { PickingOrder } from '@/store/pickingOrder'
import { type CompanyConfig, store } from '@/store/store'
import { userInfo } from '@/store/user'
import type { Status } from '@/trade/documents/documents'

type Stage = 'new' | 'picking' | 'partial' | 'suspended' | 'done'

/** Companies that review picked goods use another field, with other codes. */
function stageOf({ sortingStatus, localSortingStatus }: PickingOrder): Stage {
  const stages: Record<number, Stage> = reviewsPickedOrders()
    ? { 1: 'new', 2: 'picking', 3: 'partial', 5: 'suspended' }
    : { 1: 'new', 2: 'picking', 6: 'picking' }
  return stages[reviewsPickedOrders() ? localSortingStatus : sortingStatus] ?? 'done'
}

const statuses: Record<Stage, Status> = {
  new: ['未拣货'],
  picking: ['拣货中', 'todo'],
  partial: ['部分分拣', 'todo'],
  suspended: ['拣货中', 'todo'],
  done: ['已拣完', 'good'],
}
export const statusOf = (order: PickingOrder) => statuses[stageOf(order)]
export const isDone = (order: PickingOrder) => stageOf(order) === 'done'

/** By `payStatus`. */
export const payStatuses: Record<number, Status> = {
  1: ['（未收款）', 'bad'],
  2: ['（已收款）', 'good'],
  3: ['（部分收款）', 'good'],
}
/** Which goods of an order the user picks, by `sortPower`. */
export const scopes: Record<number, string> = { 1: '[全部]', 2: '[仅整件]', 3: '[仅散件]' }

/** 0 all, 1 not started, 2 being picked, 3 picked, 4 suspended, 5 partly picked. */
export type Tab = 0 | 1 | 2 | 3 | 4 | 5

export type TaskAction = '优先' | '打印' | '分配拣货员' | '修改拣货员' | '开始拣货' | '辅助分拣' | '继续拣货'

const isOwn = ({ pickerId }: PickingOrder) => String(pickerId) === String(userInfo().id)

/** Rule 1: a manager assigns the picker. Rule 2: the first user to start an order becomes its picker. */
export const canPick = (order: PickingOrder, rule?: number) =>
  (isOwn(order) && (rule === 1 || rule === 2)) || (!order.pickerId && rule === 2)

export function actionsOf(order: PickingOrder, tab: Tab, { sortingRules }: CompanyConfig): TaskAction[] {
  const { isDefault } = userInfo()
  const isReviewed = reviewsPickedOrders()
  const stage = stageOf(order)
  const isBegun = stage === 'picking' || stage === 'partial' || stage === 'suspended'
  /** Without packing review, only this status ends the picking, although others are shown as done, too. */
  const isPicked = Number(order.sortingStatus) === 3
  const canBegin = isReviewed ? stage === 'new' && tab < 2 : !isPicked && tab !== 4
  const canResume = isReviewed ? (stage === 'partial' || stage === 'suspended') && tab !== 2 && tab !== 3 : tab === 4
  const canAssist = (isReviewed ? isBegun : !isPicked) && order.status && sortingRules === 2

  const actions: [TaskAction, unknown][] = [
    ['优先', canPrioritizePicking() && !order.isFirst && order.isSupper && stage !== 'done'],
    ['打印', tab > 2],
    [order.status ? '修改拣货员' : '分配拣货员', sortingRules === 1 && isDefault && stage === 'new'],
    ['开始拣货', canBegin && canPick(order, sortingRules)],
    ['辅助分拣', canAssist && !isDefault && !isOwn(order)],
    ['继续拣货', canResume && isOwn(order)],
  ]
  return actions.filter(([, isAvailable]) => isAvailable).map(([action]) => action)
}

const openPicking = (order: PickingOrder) => () => {
  store.pickInfo = order
  open('/pages/pickeProcess/taskSorteList', { sheetNo: order.sheetNo, sortId: order.id })
}

export const assist = (order: PickingOrder) => openPicking({ ...order, isPicker: false })()

/** Starts or resumes picking and returns a function that opens the screen. Fails if another picker was faster. */
export async function beginPicking(order: PickingOrder) {
  const { companyId, id: sysId, name } = userInfo()
  await whileLoading('加载中...', request('getSortOrderStatusInfo', { companyId, sortId: order.id, sysId }))
  const picker = order.pickerId ? {} : { pickerId: sysId, pickName: name }
  return openPicking({ ...order, ...picker, isPicker: true })
}
