import { showSuccessToast, showToast } from 'vant'
import { reactive, ref, shallowRef } from 'vue'
import { useAction } from '@/composables/actions'
import { useAsyncData, useList } from '@/composables/lists'
import { handleVoicePlay } from '@/platform/speech'
import { request, requestList, requestReply, rowsOf, ServiceError, showError } from '@/service/api'
import type { ApiName } from '@/service/serverice'
import { submitPop } from '@/shell/dialogs'
import { blurInput } from '@/shell/keyboard'
import { onShow } from '@/shell/screen'
import { relaunch } from '@/shell/stack'
import { computedSortingAndReviewingCompanyId } from '@/store/companySwitches'
import { read } from '@/store/storage'
import { store } from '@/store/store'
import { userInfo } from '@/store/user'
import { mergeLines, type PickType, type SortLine, sortTypes, toPicked, validateEntry } from './lines'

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
  list?: SortLine[]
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

const taskList = '/pages/pickeProcess/pickeTaskList'
/** Quantities that were typed but not saved yet, by `childId`. */
const typedPicks = store.typedPicks

/** The picking of one order: its lines, saving what was picked, and submitting, suspending or cancelling the order. */
export function usePicking() {
  const { id: sortId, sheetNo, pickerId, isPicker = false } = store.pickInfo!
  const { companyId, id: sysId } = userInfo()

  const wholeTypes = () =>
    read('searchInfo')
      ?.wholeTypeInfo?.map(({ value }) => value)
      .join()

  /** Loads lines of the order. Throws if the order is no longer open. */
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
    return request<PickLines>('getOpenSortGoodsInfoList', { ...filter, ...params })
  }

  /** The response with the counts for the tabs. Keeps the previous counts while the next request is pending. */
  const counts = shallowRef<PickLines>({})
  const list = useList({
    initial: { tab: 1 } as Criteria,
    async loadPage(query) {
      counts.value = await loadLines(query)
      return rowsOf(counts.value).map((line) => reactive(line))
    },
    rowKey: 'childId',
    followsRefreshFlag: true,
  })
  void list.search()

  const locations = useAsyncData(() =>
    requestList<PickLocation>('getAreaLocationGoodsNumInfoList', { companyId, sheetNo }),
  )
  onShow(() => {
    void locations.reload()
    if (list.state === 'done') void refresh()
  })

  let latestRefresh = 0
  /** Updates lines and counts in place, because colleagues may pick the same order. A failure changes nothing. */
  async function refresh() {
    const thisRefresh = ++latestRefresh
    const { query } = list
    const [all, shown = all] = await Promise.all([
      loadLines(query, { locationCode: '' }), // the counts are for all locations
      query.location && loadLines(query),
    ]).catch(() => [])
    if (!all || thisRefresh !== latestRefresh || query !== list.query) return
    counts.value = all
    list.rows = mergeLines(list.rows, rowsOf(shown))
  }

  const failedSaves = ref(0)
  /** Saves what was picked of a line. Returns false if the picker has to correct the quantity first. */
  async function save(line: SortLine, type: PickType): Promise<boolean> {
    blurInput()
    const { childId, goodsUnit } = line
    const isMissing = type === 'missing'
    const { error, corrected, pickNum = 0 } = isMissing ? {} : validateEntry(line, typedPicks.get(childId))
    if (corrected) typedPicks.set(childId, corrected)
    if (error) {
      showToast(error)
      return false
    }
    const params = {
      companyId,
      sysId,
      sysUserId: sysId,
      sortType: sortTypes[type],
      sortId: childId,
      aidPicked: !isPicker,
      goodsUnit,
      ...(!isMissing && { pickNum }),
    }
    const options = { stringify: false, errAlert: false }
    const spokenText = await request<string | null>('updateSortingGoodsInfo', params, options).catch((error) => {
      failedSaves.value++
      throw error
    })
    typedPicks.delete(childId)
    const { line: changes, leaves, isSpoken } = toPicked(line, type, pickNum, list.query.tab)
    Object.assign(list.rows.find((row) => row.childId === childId) ?? {}, changes)
    if (leaves) list.rows = list.rows.filter((row) => row.childId !== childId)
    if (isSpoken && spokenText && computedSortingAndReviewingCompanyId()) handleVoicePlay(` ${spokenText} `)
    void refresh()
    void locations.reload()
    return true
  }

  /**
   * Saves all typed quantities, also of lines that the current tab or search hides. If one is invalid, shows all open
   * lines and returns false.
   */
  async function saveTyped() {
    if (!typedPicks.size) return true
    const openLines = rowsOf(await loadLines({ tab: 1, keyWord: '' }, { wholeType: '' }))
    for (const line of openLines.filter(({ childId }) => typedPicks.get(childId))) {
      if (await save(line, 'typed')) continue
      void list.search({ tab: 1, location: undefined, keyWord: '' })
      return false
    }
    return true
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
    question: string,
    api: ApiName,
    params: object,
    openNext: (data: object) => void,
    prepare = saveTyped,
  ) {
    const end = useAction(async (failedBefore: number) => {
      if (failedSaves.value !== failedBefore) return // a line that was still being saved at the tap has failed
      if (!(await submitPop({ content: question }))) return
      if (!(await prepare())) return
      const { msg, data } = await requestReply(api, { companyId, sysId, ...params })
      typedPicks.clear()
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
    save,
    submit: useEnding('是否确定提交?', 'getSubmitSortingInfo', { sheetNo, isPicker }, (data) =>
      relaunch('/pages/pickeProcess/successPickTask', { successInfo: JSON.stringify(data) }),
    ),
    suspend: useEnding('是否确定暂存该分拣单！', 'updateSortTemporaryStorageStatusInfo', { sortId }, openTaskList),
    cancel: useEnding(
      '确定取消该笔拣货单吗？',
      'cancelSortingPicking',
      { sortId, sheetNo },
      openTaskList,
      async () => true,
    ),
  }
}
