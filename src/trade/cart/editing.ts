/** Editing of orders that aren't approved yet. All changes stay on the phone until the user saves them. */
import { showSuccessToast, showToast } from 'vant'
import { computed } from 'vue'
import { useAction, whileLoading } from '@/composables/actions'
import { useAsyncData } from '@/composables/asyncData'
import { useConfirmLeave } from '@/composables/unsaved'
import { ServiceError } from '@/service/api'
import type { ServiceReply } from '@/service/http'
import { askToConfirm } from '@/shell/dialogs'
import { onShow, useQuery, useSetQuery } from '@/shell/screen'
import type { Edited, EditedGoods, EditedLine } from '@/store/orderGoods'
import { decimalsMode } from '@/utils/numberInput'
import { amountOf, type CartRow } from './cart'
import { onPhone, RefusedChange } from './lineFlow'
import { useLines } from './lines'
import { moveByOne } from './quantity'
import { packOf, unitOf } from './units'

export interface EditFlow<Goods extends EditedGoods, Line extends EditedLine> {
  /** `commodityUnit`: the decimals of quantities, as in `Totals`. Default: as many as the lines have. */
  read(): Promise<Edited<Goods> & { commodityUnit?: number }>
  /** Loads the order only when the screen opens, not every time it is shown. */
  once?: true
  linesOf(goods: Goods): Line[]
  /** The service's id of the line. New lines have none. */
  idOf(line: Line): number | undefined
  /** Throws a `RefusedChange` if the quantity exceeds the stock. */
  checkStock?(goods: Goods, line: Line): void
  /** Error message for removing the last goods. Without it, they can be removed. */
  lastStays?: string
  /** Question before the user leaves the screen, asked even without changes. */
  question?: string
  /** The screen on which the user adds goods. It gets the order through the storage, and adds the goods there. */
  chooser?: { open(order: Edited<Goods>): void; readOrder(): Edited<Goods> }
  /** `removedIds` are the ids of the lines that the user has removed from the order. */
  save(order: Edited<Goods>, removedIds: number[]): Promise<ServiceReply>
  /** If the service refuses to save, the changes are discarded and the order is reloaded. */
  dropsRefused?: true
}

const tags: Record<number, string> = { 1: '秒', 2: '拼', 3: '特', 4: '组', 6: '赠' }

export function useEditor<Goods extends EditedGoods, Line extends EditedLine>(flow: EditFlow<Goods, Line>) {
  let savedJson = '' // the lines as last loaded
  let savedIds: number[] = []

  // `isChoosing` is a query parameter because the phone may reload the app while the goods chooser is open.
  const query = useQuery()
  const setQuery = useSetQuery()
  function takeChosenGoods() {
    setQuery({ isChoosing: '' })
    return flow.chooser!.readOrder().goodsInfo
  }

  const loaded = useAsyncData(async (): Promise<unknown> => {
    const response = await flow.read()
    response.goodsInfo ??= []
    response.commodityUnit ??= decimalsMode(...response.goodsInfo.flatMap(flow.linesOf).map(({ goodsNum }) => goodsNum))
    const json = toJson(response)
    if (json === savedJson) {
      updateStock(response)
      return loaded.data // keeps the user's changes
    }
    savedJson = json
    savedIds = response.goodsInfo.flatMap(flow.linesOf).flatMap((line) => flow.idOf(line) ?? [])
    if (query.isChoosing) response.goodsInfo = takeChosenGoods()
    return response
  })
  const order = computed(() => loaded.data as Awaited<ReturnType<typeof flow.read>> | undefined)
  if (flow.once) loaded.reload()
  else onShow(() => void (isChanged() || loaded.reload()))
  onShow(() => {
    if (query.isChoosing && order.value) order.value.goodsInfo = takeChosenGoods()
  })

  const toJson = ({ goodsInfo }: Edited<Goods>) =>
    JSON.stringify(
      goodsInfo.flatMap(flow.linesOf).map((line) => [keyOf(line), Number(line.goodsNum), Number(line.goodsPrice)]),
    )
  const isChanged = () => !!order.value && toJson(order.value) !== savedJson

  function updateStock({ goodsInfo }: Edited<Goods>) {
    const current = new Map(goodsInfo.flatMap(flow.linesOf).map((line) => [keyOf(line), line.goodsStock]))
    for (const goods of order.value!.goodsInfo) {
      const same = goodsInfo.find(({ goodsId }) => goodsId === goods.goodsId)
      if (!same) continue // added by the user
      goods.goodsStock = same.goodsStock
      for (const line of flow.linesOf(goods)) line.goodsStock = current.get(keyOf(line)) ?? line.goodsStock
    }
  }

  const isOrdered = ({ goodsNum }: Line) => Number(goodsNum) > 0
  function removedIds() {
    const lines = order.value!.goodsInfo.flatMap(flow.linesOf).filter(({ hiddenItem }) => !hiddenItem)
    return savedIds.filter((id) => !lines.some((line) => flow.idOf(line) === id))
  }
  /** Negative for new lines, so that it never equals the id of another line. */
  const keyOf = (line: Line) => flow.idOf(line) ?? -line.packId
  const canRemoveGoods = () => !flow.lastStays || order.value!.goodsInfo.length > 1

  function removeGoods(goods: Goods) {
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
        if (line.hiddenItem && !others.some(isOrdered) && !canRemoveGoods()) throw new RefusedChange(flow.lastStays)
        if (!line.hiddenItem && move !== 'down') flow.checkStock?.(goods, line)
      },
    },
    (goods) => {
      if (goods && !flow.linesOf(goods).some(isOrdered)) removeGoods(goods)
    },
  )
  lines.loadRights()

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
  /** Free gifts are left out, whatever their price. */
  const amount = (...goods: Goods[]) => amountOf(goods.flatMap(rows).filter(({ line }) => line.goodsType !== 6))
  const total = computed(() => amount(...(order.value?.goodsInfo ?? [])))

  const leave = useConfirmLeave(() => !!flow.question || isChanged(), flow.question)

  const save = useAction(async () => {
    if (!(await lines.waitUntilSaved())) return
    if (!order.value?.goodsInfo.length) return showToast('请选择下单商品')
    if (!Number(total.value)) return showToast('订单价格不能为0')
    if (!(await askToConfirm({ content: '是否确定修改订单?' }))) return
    try {
      const { msg } = await whileLoading('提交中，请稍等...', flow.save(order.value, removedIds()))
      showSuccessToast(msg)
      leave()
    } catch (error) {
      if (error instanceof ServiceError && flow.dropsRefused) savedJson = ''
      throw error
    }
  }, loaded.reload)

  return {
    loaded,
    order,
    lines,
    rows,
    amount,
    total,
    save,
    async remove(goods: Goods) {
      if (!canRemoveGoods()) return showToast(flow.lastStays!)
      if (!(await askToConfirm({ content: `是否确定删除${goods.goodsName}?`, destroys: true }))) return
      for (const line of flow.linesOf(goods)) line.hiddenItem = true
      removeGoods(goods)
    },
    async add() {
      await lines.waitUntilSaved()
      setQuery({ isChoosing: '1' })
      flow.chooser!.open(order.value!)
    },
  }
}
