import { Field } from 'vant'

/**
 * A field cleans and cuts what is typed, never what it is given: a stored text may be longer, or hold what nobody may type any
 * more, and stays so until the user changes it.
 */
const { setup } = Field
Field.setup = (props, context) => {
  const held = () => String(props.modelValue ?? '')
  const gentle = Object.create(props, {
    maxlength: { get: () => props.maxlength && Math.max(Number(props.maxlength), [...held()].length) },
    formatter: {
      get: () => props.formatter && ((text: string) => (text === held() ? text : props.formatter!(text))),
    },
  })
  const emit: typeof context.emit = (event, ...given) => {
    if (event !== 'update:modelValue' || given[0] !== held()) context.emit(event, ...given)
  }
  return setup!(gentle, { ...context, emit })
}
