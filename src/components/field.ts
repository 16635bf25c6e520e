import { Field } from 'vant'

/**
 * Makes `formatter` and `maxlength` of Vant's Field apply only to typed text. A stored text that is too long or
 * contains characters that can't be typed any more stays unchanged until the user edits it.
 */
const { setup } = Field
Field.setup = (props, context) => {
  const currentText = () => String(props.modelValue ?? '')
  const lenientProps = Object.create(props, {
    maxlength: { get: () => props.maxlength && Math.max(Number(props.maxlength), [...currentText()].length) },
    formatter: {
      get: () => props.formatter && ((text: string) => (text === currentText() ? text : props.formatter!(text))),
    },
  })
  const emit: typeof context.emit = (event, ...args) => {
    if (event !== 'update:modelValue' || args[0] !== currentText()) context.emit(event, ...args)
  }
  return setup!(lenientProps, { ...context, emit })
}
