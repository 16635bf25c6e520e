import { reactive } from 'vue'
import { onShow } from '@/shell/screen'
import { useMode } from '@/store/user'
import { Denied } from '@/utils/ask'
import { useList } from '@/utils/lists'
import { useRights } from '@/utils/rights'
import { signInIfStopped } from '@/utils/stopped'
import { type Choice, goodsOf } from './goods'

/** The goods of the tab, with the user's rights to them. */
export function useGoodsList() {
  const kind = goodsOf[useMode()]
  const choice: Choice = { scanned: '', secondSelect: undefined, goodsClass: {} }

  const { rights, known, guard, forget } = useRights(async () => {
    const rights = await kind.rights()
    if (!rights.look) throw new Denied()
    return rights
  })
  const list = useList({
    choice,
    keep: 'goodsSearchInfo',
    async page(asked) {
      await known()
      return kind.page(asked).catch((error) => signInIfStopped(error, true))
    },
    pageSize: 10,
    by: 'goodsId',
    changed: kind.changed,
    row: (goodsId, { filter }) => kind.row(goodsId, filter),
  })
  guard(list, kind.refills)
  void list.find()
  onShow(() => void kind.prepare())

  return reactive({ kind, list, rights, forget })
}

export type GoodsList = ReturnType<typeof useGoodsList>
