import { shallowRef } from 'vue'
import { usePagedList } from '@/utils/lists'

const pageSize = 10

/** A paged list, with the sums that the service tells beside its rows. */
export function useSummedList<Row, Sums extends object>(
  load: (page: { pageNum: number; pageSize: number }) => Promise<Sums & { list: Row[] }>,
  by: (row: Row) => unknown,
) {
  const sums = shallowRef<Partial<Sums>>({})
  let newest: unknown
  const list = usePagedList(
    async (pageNum) => {
      const answer = load({ pageNum, pageSize })
      newest = answer
      const page = await answer
      if (answer === newest) sums.value = page // no new search has overtaken it
      return page.list
    },
    pageSize,
    by,
  )
  list.reload()
  return { list, sums }
}
