import { fieldOf } from '@quendal/kit/unknown-value'

/** Names one setting of the signed-in person. */
export interface SessionKnob {
  readonly feature: string
  readonly key: string
}

// Only looked at, never made: the slot belongs to rich content, which knows what else it must hold.
const HOST_STORE = Symbol.for('quendal.rich-content.host')

/** The embedding's answer for a knob. With none registered there is no answer, and the caller takes its default. */
export function readSessionKnob(knob: SessionKnob): unknown {
  const read = fieldOf(fieldOf(Reflect.get(globalThis, HOST_STORE), 'host'), 'readSessionKnob')
  return typeof read === 'function' ? read(knob) : undefined
}
