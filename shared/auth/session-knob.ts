import { fieldOf } from '@quendal/kit/unknown-value'

/** Names one setting of the signed-in person. */
export interface SessionKnob {
  readonly feature: string
  readonly key: string
}

// Rich content makes this slot. Here it is only read.
const HOST_STORE = Symbol.for('quendal.rich-content.host')

/** The setting as the embedding page knows it. Without such a page there is none, and the caller uses its default. */
export function readSessionKnob(knob: SessionKnob): unknown {
  const read = fieldOf(fieldOf(Reflect.get(globalThis, HOST_STORE), 'host'), 'readSessionKnob')
  return typeof read === 'function' ? read(knob) : undefined
}
