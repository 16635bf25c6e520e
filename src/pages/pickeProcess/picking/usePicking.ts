import { showSuccessToast, showToast } from 'vant'
import { computed, type Ref, reactive, ref } from 'vue'
import { loadBeforeSubmit, useAction } from '@/composables/actions'
import { createLoads, useAsyncData } from '@/composables/asyncData'
import { useList } from '@/composables/lists'
import { speak } from '@/platform/speech'
import { NoResponseError, request, requestList, requestReply, rowsOf, ServiceError, showError } from '@/service/api'
import type { ApiName } from '@/service/endpoints'
import { askToConfirm, notify } from '@/shell/dialogs'
import { onShow } from '@/shell/screen'
import { relaunch } from '@/shell/stack'
import { reviewsPickedOrders } from '@/store/companySwitches'
import { read } from '@/store/storage'
import { store } from '@/store/store'
import { userInfo } from '@/store/user'
import { quantityText } from '../tasks/detail'
import { mergeLines, type PickingLine, type PickType, recordedNum, sortTypes, toPicked, validateEntry } from './lines'

/** A storage location with goods of this order. */
export interface PickLocation {
  areaName: string
  locationCode: string
  locationId: number
  /** Number of different goods to pick there. */
  typeCount: number
  isAllSort?: boolean
}

interface PickLines {
  list?: PickingLine[]
  goodsCount?: number
  uncheckedNum?: number
  pickedNum?: number
  outOfStockNum?: number
  /** Whether this picking may be cancelled. */
  isCancelSorting?: boolean
  /** 1: the picker picks all goods of the order. */
  sortPower?: number
}

interface Criteria {
  /** 0 all, 1 to be picked, 2 picked, 3 out of stock. */
  tab: number
  location?: PickLocation
}

/** Reactive lines: they change while they are shown. */
const linesOf = (lines: PickLines) => rowsOf(lines).map((line) => reactive(line))

const taskList = '/pages/pickeProcess/pickeTaskList'

/** The saves that are running, by `childId`. A line has only one at a time, also if the screen is opened again. */
const saving = reactive(new Map<number, PickType>())

export type Picking = ReturnType<typeof usePicking>

/** The picking of one order: its lines, saving what was picked, and submitting, suspending or cancelling the order. */
export function usePicking() {
  const { id: sortId, sheetNo, pickerId, isPicker = false } = store.pickInfo!
  const { companyId, id: sysId } = userInfo()

  store.typedPicks[sheetNo] ??= {}
  const typedPicks = store.typedPicks[sheetNo]

  /** The quantity that was typed for a line. Undefined if a colleague has recorded another one in the meantime. */
  function typedOf(line: PickingLine) {
    const typed = typedPicks[line.childId]
    return typed?.corrects === recordedNum(line) ? typed?.quantity : undefined
  }
  function rememberTyped(line: PickingLine, quantity: string) {
    const { childId, goodsName } = line
    if (quantity) typedPicks[childId] = { quantity, goodsName, corrects: recordedNum(line) }
    else delete typedPicks[childId]
  }

  const wholeTypes = () =>
    read('searchInfo')
      ?.wholeTypeInfo?.map(({ value }) => value)
      .join()

  /** Loads lines of the order. Throws if the order is no longer open, or if the response is empty. */
  async function loadLines({ tab, location, keyWord }: Criteria & { keyWord: string }, overrides?: object) {
    const params = {
      companyId,
      sheetNo,
      sysId,
      pickerId: pickerId || sysId,
      locationCode: location?.locationCode ?? '',
      isPicker,
      ...overrides,
    }
    await request('getOpenSortingStatusInfo', params)
    const filter = {
      keyWord,
      sortingStatus: tab || undefined,
      locationId: location?.locationId,
      wholeType: wholeTypes(),
    }
    const lines = await request<PickLines | null>('getOpenSortGoodsInfoList', { ...filter, ...params })
    if (!lines) throw new TypeError('The service sent no lines')
    return lines
  }

  const refreshes = createLoads()
  const list = useList({
    initial: { tab: 1 } as Criteria,
    async loadPage(query) {
      refreshes.cancel() // a pending refresh would replace newer lines
      const lines = await loadLines(query)
      return { ...lines, list: linesOf(lines) }
    },
    rowKey: 'childId',
    followsRefreshFlag: true,
  })
  list.search()
  /** The response with the counts for the tabs. Keeps the previous counts while the next request is pending. */
  const counts = computed<PickLines>(() => list.firstPage.data ?? {})

  const locations = useAsyncData(() =>
    requestList<PickLocation>('getAreaLocationGoodsNumInfoList', { companyId, sheetNo }),
  )
  onShow(() => {
    locations.reload()
    if (list.state === 'done') refresh()
  })

  /** Updates lines and counts in place, because colleagues may pick the same order. A failure changes nothing. */
  async function refresh() {
    const isLatest = refreshes.start()
    const { query } = list
    const [all, shown = all] = await Promise.all([
      loadLines(query, { locationCode: '' }), // the counts are for all locations
      query.location && loadLines(query),
    ]).catch(() => [])
    if (!all || !isLatest()) return
    list.firstPage.data = { ...all, list: list.rows }
    list.rows = mergeLines(list.rows, linesOf(shown))
  }

  const failedSaves = ref(0)
  /** Lines with a save that got no response, by `childId`: it may still replace a later one. */
  const uncertainLines = new Set<number>()
  /** Sends what was picked of a line, and updates the line in the list. */
  async function record(line: PickingLine, type: PickType, pickNum: number) {
    const { childId, goodsName, goodsUnit } = line
    const params = {
      companyId,
      sysId,
      sysUserId: sysId,
      sortType: sortTypes[type],
      sortId: childId,
      aidPicked: !isPicker,
      goodsUnit,
      ...(type !== 'missing' && { pickNum }),
    }
    const options = { stringify: false, errAlert: false }
    saving.set(childId, type)
    const spokenText = await request<string | null>('updateSortingGoodsInfo', params, options)
      .catch((error) => {
        failedSaves.value++
        if (error instanceof NoResponseError) uncertainLines.add(childId)
        throw error
      })
      .finally(() => saving.delete(childId))
    // Before the order is submitted, `saveAllTyped` compares this quantity with the recorded one.
    if (uncertainLines.has(childId)) typedPicks[childId] = { quantity: String(pickNum), goodsName }
    else delete typedPicks[childId]
    const { line: changes, leaves, isSpoken } = toPicked(line, type, pickNum, list.query.tab)
    Object.assign(list.rows.find((row) => row.childId === childId) ?? {}, changes)
    if (leaves) list.rows = list.rows.filter((row) => row.childId !== childId)
    if (list.state === 'loading') void list.reload() // the pending response may contain the old line
    if (isSpoken && spokenText && reviewsPickedOrders()) speak(` ${spokenText} `)
  }

  /** Saves what was picked of a line. Returns false if the picker has to correct the quantity first. */
  async function save(line: PickingLine, type: PickType, quantity: Ref<string>) {
    if (saving.has(line.childId)) return false
    const { error, corrected, pickNum = 0 } = type === 'missing' ? {} : validateEntry(line, quantity.value)
    if (corrected) quantity.value = corrected
    if (error) {
      showToast(error)
      return false
    }
    await record(line, type, pickNum)
    void refresh()
    void locations.reload()
    return true
  }

  /** Saves a quantity that was typed but not confirmed. Returns an error if the picker has to check it. */
  async function saveTyped(childId: number, lines: PickingLine[]) {
    const { quantity } = typedPicks[childId]
    const line = lines.find((line) => line.childId === childId)
    if (!line || typedOf(line) === undefined) {
      delete typedPicks[childId]
      if (!line) return '已不在分拣单中'
      return recordedNum(line) === Number(quantity) ? '' : `已有拣货记录：${quantityText(line, line.pickedNum)}`
    }
    const { error, corrected, pickNum = 0 } = validateEntry(line, quantity)
    if (corrected) rememberTyped(line, corrected)
    if (error) return error
    try {
      await record(line, 'typed', pickNum)
    } catch (error) {
      if (error instanceof ServiceError) return error.message
      throw error
    }
  }

  /** Saves all typed quantities, also of lines that the current tab or search hides. Returns false if one can't be. */
  async function saveAllTyped() {
    if (!counts.value.list) {
      await list.reload() // the user hasn't seen the lines yet, and those without a quantity count as missing
      return false
    }
    if (!Object.keys(typedPicks).length) return true
    const lines = rowsOf(await loadBeforeSubmit(loadLines({ tab: 0, keyWord: '' }, { wholeType: '' })))
    const results = Object.entries(typedPicks).map(async ([childId, { goodsName }]) => {
      const error = await saveTyped(Number(childId), lines)
      return error && `${goodsName}：${error}`
    })
    const errors = (await Promise.all(results)).filter(Boolean)
    if (!errors.length) return true
    notify(['以下商品的数量未保存，请核对：', ...errors].join('\n'))
    void list.search({ tab: 0, location: undefined, keyWord: '' })
    return false
  }

  /** After a lost response the order may already be closed: then the task list opens. */
  async function reload() {
    try {
      await loadLines(list.query)
      await list.reload()
    } catch (error) {
      if (error instanceof ServiceError) relaunch(taskList)
      showError(error)
    }
  }

  /** Returns a click handler that ends the picking after a confirmation. */
  function useEnding(
    question: Parameters<typeof askToConfirm>[0],
    api: ApiName,
    params: object,
    openNext: (data: object) => void,
    prepare = saveAllTyped,
  ) {
    const end = useAction(async (failedBefore: number) => {
      if (failedSaves.value !== failedBefore) return // a line that was still being saved at the tap has failed
      if (!(await askToConfirm(question))) return
      if (!(await prepare())) return
      const { msg, data } = await requestReply(api, { companyId, sysId, ...params })
      delete store.typedPicks[sheetNo]
      openNext(data)
      showSuccessToast(msg)
    }, reload)
    return () => end(failedSaves.value)
  }
  const openTaskList = () => relaunch(taskList)

  return {
    list,
    counts,
    locations,
    typedOf,
    rememberTyped,
    saving,
    save,
    submit: useEnding({ content: '是否确定提交?' }, 'getSubmitSortingInfo', { sheetNo, isPicker }, (data) =>
      relaunch('/pages/pickeProcess/successPickTask', { successInfo: JSON.stringify(data) }),
    ),
    suspend: useEnding(
      { content: '是否确定暂存该分拣单！' },
      'updateSortTemporaryStorageStatusInfo',
      { sortId },
      openTaskList,
    ),
    cancel: useEnding(
      { content: '确定取消该笔拣货单吗？', destroys: true },
      'cancelSortingPicking',
      { sortId, sheetNo },
      openTaskList,
      async () => true,
    ),
  }
}
