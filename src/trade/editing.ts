/** Orders whose lines staff change before somebody reviews them. All changes stay on the phone until they are saved together. */
import { showSuccessToast, showToast } from 'vant'
import { computed } from 'vue'
import { onShow, useVisit } from '@/shell/screen'
import type { Edited, EditedGoods, EditedLine } from '@/store/orderGoods'
import { Refusal, useAction, whileLoading } from '@/utils/ask'
import { useLoaded } from '@/utils/lists'
import type { ServiceReply } from '@/utils/request'
import { submitPop } from '@/utils/submitPop'
import { modeOf } from '@/utils/typed'
import { useLeave } from '@/utils/unsaved'
import { amountOf, type CartRow, onPhone, Stop, useLines } from './cart'
import { moveByOne } from './quantity'
import { packOf, unitOf } from './units'

export interface EditFlow<Goods extends EditedGoods, Line extends EditedLine> {
  /** `commodityUnit` are the decimals of quantities, as a mode of changeNum: those of its lines if the order doesn't tell. */
  read(): Promise<Edited<Goods> & { commodityUnit?: number }>
  /** The order is read only when the screen opens, not on every show. */
  once?: true
  linesOf(goods: Goods): Line[]
  /** What the service knows a line by. New ones have none. */
  idOf(line: Line): number | undefined
  /** Throws a Stop when there isn't so much of the goods. */
  checkStock?(goods: Goods, line: Line): void
  /** What the user reads who takes the last goods away, where some have to stay. */
  lastStays?: string
  /** Asked on every way back, changed or not. */
  question?: string
  /** Lets the user choose more goods on another screen. Gives the order with them. */
  add?(order: Edited<Goods>, visit: ReturnType<typeof useVisit>): Promise<Edited<Goods>>
  /** `gone` are lines of goods that have left the order. */
  save(order: Edited<Goods>, gone: Line[]): Promise<ServiceReply>
  /** A refusal drops all changes: the user sees the order as it is. */
  dropsRefused?: true
}

const tags: Record<number, string> = { 1: '秒', 2: '拼', 3: '特', 4: '组', 6: '赠' }

export function useEditor<Goods extends EditedGoods, Line extends EditedLine>(flow: EditFlow<Goods, Line>) {
  let known = '' // as the service told it
  let gone: Line[] = []

  const loaded = useLoaded(async (): Promise<unknown> => {
    const found = await flow.read()
    found.commodityUnit ??= modeOf(...found.goodsInfo.flatMap(flow.linesOf).map(({ goodsNum }) => goodsNum))
    const text = JSON.stringify(found)
    if (text === known) return loaded.data // the changes on the phone stand
    known = text
    gone = []
    return found
  })
  const order = computed(() => loaded.data as Awaited<ReturnType<typeof flow.read>> | undefined)
  if (flow.once) loaded.reload()
  else onShow(() => void (isChanged() || loaded.reload()))

  const isChanged = () => !!order.value && JSON.stringify(order.value) !== known

  const isOrdered = ({ goodsNum }: Line) => Number(goodsNum) > 0
  const keyOf = (line: Line) => flow.idOf(line) ?? -line.packId
  const mayGo = () => !flow.lastStays || order.value!.goodsInfo.length > 1

  function drop(goods: Goods) {
    gone.push(...flow.linesOf(goods).filter(({ hiddenItem }) => hiddenItem))
    order.value!.goodsInfo = order.value!.goodsInfo.filter(({ goodsId }) => goodsId !== goods.goodsId)
  }

  const lines = useLines<Goods, Line>(
    {
      ...onPhone,
      get commodityUnit() {
        return order.value?.commodityUnit
      },
      fit(change) {
        moveByOne(change)
        change.line.hiddenItem = !Number(change.line.goodsNum)
      },
      check({ goods, line, isPrice, move }) {
        if (isPrice) return
        const others = flow.linesOf(goods).filter((other) => keyOf(other) !== keyOf(line))
        if (line.hiddenItem && !others.some(isOrdered) && !mayGo()) throw new Stop(flow.lastStays)
        if (!line.hiddenItem && move !== 'down') flow.checkStock?.(goods, line)
      },
    },
    (goods) => {
      if (goods && !flow.linesOf(goods).some(isOrdered)) drop(goods)
    },
  )
  void lines.askRights()

  const rows = (goods: Goods) =>
    flow
      .linesOf(goods)
      .filter(({ hiddenItem }) => !hiddenItem)
      .map((line): CartRow<Line> => {
        const { isSpecification, minUnit } = goods
        const unit = unitOf(line)
        return {
          line,
          id: keyOf(line),
          unit: isSpecification ? '' : unit,
          pack: isSpecification ? unit : minUnit && packOf(line, minUnit),
          count: 'goodsNum',
          price: 'goodsPrice',
          tag: tags[line.goodsType!] ? { text: tags[line.goodsType!], look: 'sale' } : undefined,
        }
      })
  /** Gifts don't count, whatever their price. */
  const amount = (...goods: Goods[]) => amountOf(goods.flatMap(rows).filter(({ line }) => line.goodsType !== 6))
  const total = computed(() => amount(...(order.value?.goodsInfo ?? [])))

  const leave = useLeave(() => !!flow.question || isChanged(), flow.question)

  const save = useAction(async () => {
    if (!(await lines.settled())) return
    if (!order.value?.goodsInfo.length) return showToast('请选择下单商品')
    if (!Number(total.value)) return showToast('订单价格不能为0')
    if (!(await submitPop({ content: '是否确定修改订单?' }))) return
    try {
      const { msg } = await whileLoading('提交中，请稍等...', flow.save(order.value, gone))
      showSuccessToast(msg)
      leave()
    } catch (error) {
      if (error instanceof Refusal && flow.dropsRefused) known = ''
      throw error
    }
  }, loaded.reload)

  const visit = useVisit()

  return {
    loaded,
    order,
    lines,
    rows,
    amount,
    total,
    save,
    async remove(goods: Goods) {
      if (!mayGo()) return showToast(flow.lastStays!)
      if (!(await submitPop({ content: `是否确定删除${goods.goodsName}?` }))) return
      for (const line of flow.linesOf(goods)) line.hiddenItem = true
      drop(goods)
    },
    async add() {
      await lines.settled()
      const { goodsInfo } = await flow.add!(order.value!, visit)
      order.value!.goodsInfo = goodsInfo
    },
  }
}
