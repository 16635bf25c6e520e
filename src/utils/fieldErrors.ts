import { showToast } from 'vant'

/** Shows a validation error and focuses its field. `name` is the `name` of a field or the `data-name` of a cell. */
export function showFieldError(text: string, name = '') {
  showToast(text)
  const fields = [...document.querySelectorAll<HTMLElement>(`[name="${name}"], [data-name="${name}"]`)]
  fields.find((field) => field.getClientRects().length && !field.closest('.covered'))?.focus()
}

/** Handler for `@failed` of a form: shows the first validation error. */
export const showFirstError = ({ errors: [{ message, name }] }: { errors: { message: string; name?: string }[] }) =>
  showFieldError(message, name)
