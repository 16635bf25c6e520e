import { showToast } from 'vant'

/** Says what is wrong in a form and leads to its field, which is found by its `name`, or the `data-name` of a cell. */
export function tellFault(text: string, name = '') {
  showToast(text)
  const fields = [...document.querySelectorAll<HTMLElement>(`[name="${name}"], [data-name="${name}"]`)]
  fields.find((field) => field.getClientRects().length && !field.closest('.covered'))?.focus()
}

/** `@failed` of a form whose fields have rules. */
export const tellFirst = ({ errors: [{ message, name }] }: { errors: { message: string; name?: string }[] }) =>
  tellFault(message, name)
