/** A sort order: the picking of one customer's order in the warehouse. */
export interface SortOrder {
  id: number
  sheetNo: string
  /** The customer. */
  userId: number
  userName: string
  mobile?: string
  warehouseId: number
  /** When the customer ordered. */
  gmtCreate: string
  totalAmount: number | string
  /** 1 nothing is paid, 2 all, 3 a part: not as on sales orders. */
  payStatus?: number
  /** Kinds of goods, and pieces. */
  goodsCount: number
  goodsTotalNum: number
  remark?: string
  /** Who picks it, if anybody. */
  pickerId?: number
  pickName?: string
  /** Set once somebody is to pick it. */
  status?: number
  /** How far it is, for companies that don't review what was picked (1 not begun, 2 and 6 being picked, others done) … */
  sortingStatus: number
  /** … and for those that do (1 not begun, 2 being picked, 3 picked in part, 5 put aside, others done). */
  localSortingStatus: number
  /** Comes before the others; `isSupper`: the user may say so. */
  isFirst?: boolean
  isSupper?: boolean
  /** Who checks and packs what was picked. */
  reviewName?: string
  isReviewed?: boolean
  /** True: the user picks it; false: he helps the one who does. */
  isPicker?: boolean
}
