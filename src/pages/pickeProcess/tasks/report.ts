/** The picking report: what its rows show, by the `type` that groups them. */
import { yuan } from '@/utils/money'
import { phrase } from '@/utils/text'

export interface ReportRow {
  pickerName?: string
  goodsName?: string
  userName?: string
  sheetNo?: string
  gmtCreate?: string
  barcode?: string
  goodsUnit?: string
  isSpecification?: boolean
  orderNum?: number
  totalAmount?: number | string
  /** Quantities to pick and picked. */
  sortTotalNum?: number
  actualSortNum?: number
  actualSortAmount?: number | string
}

interface Kind {
  label: string
  placeholder: string
  title: 'pickerName' | 'goodsName' | 'userName' | 'sheetNo'
  /** Shown below the title. */
  facts(row: ReportRow): [label: string, figure: unknown][]
}

export const kinds: Record<number, Kind> = {
  1: {
    label: '按拣货员统计',
    placeholder: '输入拣货单号/订单号/拣货员名称',
    title: 'pickerName',
    facts: (row) => [
      ['分拣日期：', row.gmtCreate],
      ['分拣订单数：', row.orderNum],
      ['分拣商品数：', row.actualSortNum],
      ['分拣金额：', yuan(row.actualSortAmount)],
    ],
  },
  2: {
    label: '按商品统计',
    placeholder: '输入商品名称/货号/条形码/规格编码',
    title: 'goodsName',
    facts(row) {
      const unit = row.isSpecification ? '' : row.goodsUnit
      return [
        ['单位/规格：', row.goodsUnit],
        ['条形码：', row.barcode],
        ['计划分拣量：', phrase`${row.sortTotalNum}${unit}`],
        ['实际分拣量：', phrase`${row.actualSortNum}${unit}`],
      ]
    },
  },
  3: {
    label: '按客户统计',
    placeholder: '输入客户编码/客户名称',
    title: 'userName',
    facts: (row) => [
      ['订单量：', row.orderNum],
      ['分拣金额：', yuan(row.actualSortAmount)],
      ['计划分拣量：', phrase`${row.sortTotalNum}件`],
      ['实际分拣量：', phrase`${row.actualSortNum}件`],
    ],
  },
  4: {
    label: '按订单统计',
    placeholder: '输入订单编号/客户编号/客户名称',
    title: 'sheetNo',
    facts: (row) => [
      ['客户名称：', row.userName],
      ['订单金额：', row.totalAmount],
      ['实拣金额：', yuan(row.actualSortAmount)],
      ['计划分拣量：', phrase`${row.sortTotalNum}件`],
      ['实际分拣量：', phrase`${row.actualSortNum}件`],
    ],
  },
}
