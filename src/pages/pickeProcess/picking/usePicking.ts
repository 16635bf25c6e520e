import { showSuccessToast, showToast } from 'vant'
import { reactive, ref, shallowRef } from 'vue'
import { handleVoicePlay } from '@/platform/speech'
import { leaveField } from '@/shell/keyboard'
import { onShow } from '@/shell/screen'
import { relaunch } from '@/shell/stack'
import { computedSortingAndReviewingCompanyId } from '@/store/companySwitches'
import { read } from '@/store/storage'
import { store } from '@/store/store'
import { userInfo } from '@/store/user'
import { ask, askList, askReply, Refusal, rowsOf, tell, useAction } from '@/utils/ask'
import { useList, useLoaded } from '@/utils/lists'
import type { ApiName } from '@/utils/serverice'
import { submitPop } from '@/utils/submitPop'
import { enter, record, type SortLine, sortTypes, takeOver, type Way } from './lines'

/** A place in the warehouse, with the kinds of goods to fetch there. */
export interface Place {
  areaName: string
  locationCode: string
  locationId: number
  typeCount: number
  isAllSort?: boolean
}

interface Picks {
  list?: SortLine[]
  goodsCount?: number
  uncheckedNum?: number
  pickedNum?: number
  outOfStockNum?: number
  /** The picking may be given up. */
  isCancelSorting?: boolean
  /** 1: the picker fetches all goods. */
  sortPower?: number
}

interface Choice {
  /** 0 all, 1 to be picked, 2 picked, 3 missing. */
  tab: number
  place?: Place
}

const taskList = '/pages/pickeProcess/pickeTaskList'
const typed = store.typedPicks

/** The order that is being picked: the lines that the picker looks at, how he records them, and how it ends. */
export function usePicking() {
  const { id: sortId, sheetNo, pickerId, isPicker = false } = store.pickInfo!
  const { companyId, id: sysId } = userInfo()
  const key = { companyId, sheetNo }

  const wholeTypes = () =>
    read('searchInfo')
      ?.wholeTypeInfo?.map(({ value }) => value)
      .join()
  /** The lines of the order, as long as it is open. */
  async function find({ tab, place, keyWord }: Choice & { keyWord: string }, more?: object) {
    const who = {
      ...key,
      sysId,
      pickerId: pickerId || sysId,
      locationCode: place?.locationCode ?? '',
      isPicker,
      ...more,
    }
    await ask('getOpenSortingStatusInfo', who)
    const what = { keyWord, sortingStatus: tab || undefined, locationId: place?.locationId, wholeType: wholeTypes() }
    return ask<Picks>('getOpenSortGoodsInfoList', { ...what, ...who })
  }

  /** Those of the last answer stand while the next one is on its way. */
  const counts = shallowRef<Picks>({})
  const list = useList({
    choice: { tab: 1 } as Choice,
    async page(asked) {
      counts.value = await find(asked)
      return rowsOf(counts.value).map((line) => reactive(line))
    },
    by: 'childId',
    follows: true,
  })
  void list.find()

  const places = useLoaded(() => askList<Place>('getAreaLocationGoodsNumInfoList', key))
  onShow(() => {
    void places.reload()
    if (list.state === 'done') void refresh()
  })

  /** Others pick the same order. Without an answer the lines stay as they are. */
  let refreshes = 0
  async function refresh() {
    const mine = ++refreshes
    const { asked } = list
    const [all, here = all] = await Promise.all([
      find(asked, { locationCode: '' }), // the counts are those of all places
      asked.place && find(asked),
    ]).catch(() => [])
    if (!all || mine !== refreshes || asked !== list.asked) return
    counts.value = all
    list.rows = takeOver(list.rows, rowsOf(here))
  }

  const failures = ref(0)
  /** Tells the service what was picked of a line. Gives false when the picker has to put his figure right. */
  async function save(line: SortLine, way: Way): Promise<boolean> {
    leaveField()
    const { childId, goodsUnit } = line
    const { say, entry, pickNum = 0 } = way === 'missing' ? {} : enter(line, typed.get(childId))
    if (entry) typed.set(childId, entry)
    if (say) {
      showToast(say)
      return false
    }
    const figure = way === 'missing' ? {} : { pickNum }
    const what = { sortType: sortTypes[way], sortId: childId, aidPicked: !isPicker, goodsUnit, ...figure }
    const said = await ask<string | null>(
      'updateSortingGoodsInfo',
      { companyId, sysId, sysUserId: sysId, ...what },
      { stringify: false, errAlert: false },
    ).catch((error) => {
      failures.value++
      throw error
    })
    typed.delete(childId)
    const { line: state, leaves, isHeard } = record(line, way, pickNum, list.asked.tab)
    Object.assign(list.rows.find((one) => one.childId === childId) ?? {}, state)
    if (leaves) list.rows = list.rows.filter((one) => one.childId !== childId)
    if (isHeard && said && computedSortingAndReviewingCompanyId()) handleVoicePlay(` ${said} `)
    void refresh()
    void places.reload()
    return true
  }

  /** What the picker has typed counts, also on lines that he doesn't look at. */
  async function saveTyped() {
    if (!typed.size) return true
    const open = rowsOf(await find({ tab: 1, keyWord: '' }, { wholeType: '' }))
    for (const line of open.filter(({ childId }) => typed.get(childId))) {
      if (await save(line, 'typed')) continue
      void list.find({ tab: 1, place: undefined, keyWord: '' })
      return false
    }
    return true
  }

  /** After a lost answer: the order may be over. */
  async function reread() {
    try {
      await find(list.asked)
      await list.renew()
    } catch (error) {
      if (error instanceof Refusal) relaunch(taskList)
      tell(error)
    }
  }

  /** Ends the picking, unless a line that was on its way has failed since the tap. */
  const useEnding = (
    content: string,
    api: ApiName,
    params: object,
    lead: (data: object) => void,
    prepare = saveTyped,
  ) => {
    const end = useAction(async (known: number) => {
      if (failures.value !== known || !(await submitPop({ content }))) return
      if (!(await prepare())) return
      const { msg, data } = await askReply(api, { companyId, sysId, ...params })
      typed.clear()
      lead(data)
      showSuccessToast(msg)
    }, reread)
    return () => end(failures.value)
  }
  const toTaskList = () => relaunch(taskList)

  return {
    list,
    counts,
    places,
    save,
    submit: useEnding('是否确定提交?', 'getSubmitSortingInfo', { sheetNo, isPicker }, (data) =>
      relaunch('/pages/pickeProcess/successPickTask', { successInfo: JSON.stringify(data) }),
    ),
    hold: useEnding('是否确定暂存该分拣单！', 'updateSortTemporaryStorageStatusInfo', { sortId }, toTaskList),
    cancel: useEnding(
      '确定取消该笔拣货单吗？',
      'cancelSortingPicking',
      { sortId, sheetNo },
      toTaskList,
      async () => true,
    ),
  }
}
