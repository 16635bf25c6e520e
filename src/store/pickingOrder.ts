/** A picking order: the picking task for one customer order. */
export interface PickingOrder {
  id: number
  sheetNo: string
  /** Of the customer. */
  userId: number
  userName: string
  mobile?: string
  warehouseId: number
  /** Time of the customer's order. */
  gmtCreate: string
  totalAmount: number | string
  /** 1 unpaid, 2 paid, 3 partly paid. Sales orders use other codes. */
  payStatus?: number
  /** Number of different goods. */
  goodsCount: number
  /** Total quantity. */
  goodsTotalNum: number
  remark?: string
  /** The picker, if one is assigned. */
  pickerId?: number
  pickName?: string
  /** Set when a picker is assigned. */
  status?: number
  /** Progress without packing review: 1 not started, 2 and 6 in progress, others done. */
  sortingStatus: number
  /** Progress with packing review: 1 not started, 2 in progress, 3 partly picked, 5 suspended, others done. */
  localSortingStatus: number
  /** Has priority. */
  isFirst?: boolean
  /** The user may give it priority. */
  isSupper?: boolean
  /** The user who checks and packs the picked goods. */
  reviewName?: string
  isReviewed?: boolean
  /** True if the user is the picker, false if the user only assists. */
  isPicker?: boolean
}

/** A quantity that was typed for a line and isn't saved yet. */
interface TypedPick {
  quantity: string
  /** The recorded quantity that it corrects. Undefined if the line hadn't been picked yet. */
  corrects?: number
  goodsName: string
}

/** Quantities typed while picking, by sheet number and line id. Kept until they are saved or the order is submitted. */
export type TypedPicks = Record<string, Record<number, TypedPick>>
