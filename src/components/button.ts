import { Button, Loading } from 'vant'
import { h } from 'vue'

/** Keeps the width of Vant's Button while it is loading: its text stays below the spinner, but is invisible. */
const { setup } = Button
Button.setup = (props, context) => {
  const text = () => h('span', { class: 'van-button__text' }, context.slots.default?.() ?? props.text)
  const loading = () => h('span', { class: 'busy' }, [h(Loading, { size: 20 }), text()])
  const slots = Object.create(context.slots, { loading: { get: () => (props.loadingText ? undefined : loading) } })
  return setup!(props, { ...context, slots })
}
