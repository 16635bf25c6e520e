import { reactive, ref } from 'vue'
import { onShow } from '@/shell/screen'
import { read, take, write } from '@/store/storage'
import { useMode } from '@/store/user'
import { Denied, tell } from '@/utils/ask'
import { useGuardedList } from '@/utils/guarded'
import { signInIfStopped } from '@/utils/stopped'
import { goodsOf, pageSize, type Search } from './goods'

/** The goods of the tab: what is searched for, the filter that lies in storage, and the rows with the user's rights to them. */
export function useGoodsList() {
  const kind = goodsOf[useMode()]
  const search = reactive<Search>({ keyWord: '', barcode: '', goodsClass: {} })
  const filter = ref(read('goodsSearchInfo'))

  const { list, rights, forget } = useGuardedList({
    async rights() {
      const rights = await kind.rights()
      if (!rights.look) throw new Denied()
      return rights
    },
    rightsFirst: true,
    page: (pageNum) => kind.page(pageNum, search, filter.value ?? {}).catch(signInIfStopped),
    pageSize,
    by: 'goodsId',
    refills: kind.refills,
  })
  write('refreshList', false)
  list.reload()

  /** Reads the row of goods again that something has happened to. */
  const refresh = (goodsId: number) => kind.row(goodsId, filter.value ?? {}).then(list.update, tell)

  onShow(() => {
    void kind.prepare()
    const changed = list.rows.length && take(kind.changed)
    if (changed) return void refresh(changed)
    filter.value = read('goodsSearchInfo')
    if (!read('refreshList')) return
    write('refreshList', false)
    list.reload()
  })

  return reactive({
    kind,
    search,
    filter,
    list,
    rights,
    forget,
    refresh,
    find(wanted: Partial<Search>) {
      Object.assign(search, wanted)
      list.reload()
    },
  })
}

export type GoodsList = ReturnType<typeof useGoodsList>
