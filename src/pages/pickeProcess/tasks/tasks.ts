/** Orders that the warehouse is to pick: how far they are, what a user may do with them, and how he begins. */
import { open } from '@/shell/stack'
import { computedLimitCompanyId100912, computedSortingAndReviewingCompanyId } from '@/store/companySwitches'
import type { SortOrder } from '@/store/sortOrder'
import { type CompanyConfig, store } from '@/store/store'
import { userInfo } from '@/store/user'
import type { Status } from '@/trade/documents'
import { ask, whileLoading } from '@/utils/ask'

type Stage = 'new' | 'picking' | 'part' | 'held' | 'done'

/** Companies that review what was picked have codes of their own. */
function stageOf({ sortingStatus, localSortingStatus }: SortOrder): Stage {
  const stages: Record<number, Stage> = computedSortingAndReviewingCompanyId()
    ? { 1: 'new', 2: 'picking', 3: 'part', 5: 'held' }
    : { 1: 'new', 2: 'picking', 6: 'picking' }
  return stages[computedSortingAndReviewingCompanyId() ? localSortingStatus : sortingStatus] ?? 'done'
}

const statuses: Record<Stage, Status> = {
  new: ['未拣货'],
  picking: ['拣货中', 'todo'],
  part: ['部分分拣', 'todo'],
  held: ['拣货中', 'todo'],
  done: ['已拣完', 'good'],
}
export const statusOf = (order: SortOrder) => statuses[stageOf(order)]
export const isDone = (order: SortOrder) => stageOf(order) === 'done'

/** What the order has been paid, and what the user picks of it, by their codes. */
export const payments: Record<number, Status> = {
  1: ['（未收款）', 'bad'],
  2: ['（已收款）', 'good'],
  3: ['（部分收款）', 'good'],
}
export const scopes: Record<number, string> = { 1: '[全部]', 2: '[仅整件]', 3: '[仅散件]' }

/** The tabs above the list: all, not begun, being picked, picked, put aside, picked in part. */
export type Tab = 0 | 1 | 2 | 3 | 4 | 5

export type Deed = '优先' | '打印' | '分配拣货员' | '修改拣货员' | '开始拣货' | '辅助分拣' | '继续拣货'

const isOwn = ({ pickerId }: SortOrder) => String(pickerId) === String(userInfo().id)

/** By rule 1 a manager says who picks an order, by rule 2 whoever comes first does. */
export const mayTake = (order: SortOrder, rule?: number) =>
  (isOwn(order) && (rule === 1 || rule === 2)) || (!order.pickerId && rule === 2)

/** What the user may do with an order. */
export function deedsOf(order: SortOrder, tab: Tab, { sortingRules }: CompanyConfig): Deed[] {
  const { isDefault } = userInfo()
  const isReviewed = computedSortingAndReviewingCompanyId()
  const stage = stageOf(order)
  const isBegun = stage === 'picking' || stage === 'part' || stage === 'held'
  const begins = isReviewed ? stage === 'new' && tab < 2 : stage !== 'done' && tab !== 4
  const resumes = isReviewed ? (stage === 'part' || stage === 'held') && tab !== 2 && tab !== 3 : tab === 4
  const assists = (isReviewed ? isBegun : stage !== 'done') && order.status && sortingRules === 2

  const deeds: [Deed, unknown][] = [
    ['优先', computedLimitCompanyId100912() && !order.isFirst && order.isSupper && stage !== 'done'],
    ['打印', tab > 2],
    [order.status ? '修改拣货员' : '分配拣货员', sortingRules === 1 && isDefault && stage === 'new'],
    ['开始拣货', begins && mayTake(order, sortingRules)],
    ['辅助分拣', assists && !isDefault && !isOwn(order)],
    ['继续拣货', resumes && isOwn(order)],
  ]
  return deeds.filter(([, isOffered]) => isOffered).map(([deed]) => deed)
}

const toPicking = (order: SortOrder) => () => {
  store.pickInfo = order
  open('/pages/pickeProcess/taskSorteList', { sheetNo: order.sheetNo, sortId: order.id })
}

export const assist = (order: SortOrder) => toPicking({ ...order, isPicker: false })()

/** The user begins, or goes on. The service refuses when somebody else was faster. Gives what leads on. */
export async function beginPicking(order: SortOrder) {
  const { companyId, id: sysId, name } = userInfo()
  await whileLoading('加载中...', ask('getSortOrderStatusInfo', { companyId, sortId: order.id, sysId }))
  const picker = order.pickerId ? {} : { pickerId: sysId, pickName: name }
  return toPicking({ ...order, ...picker, isPicker: true })
}
