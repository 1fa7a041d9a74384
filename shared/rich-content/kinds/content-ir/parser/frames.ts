import { ownValue } from '@quendal/kit/own-value'
import type { KindFields, RecordValueType } from '../schema/kind-schema'
import type { KindPath } from './events'

/** An object or a list of the text, from where it opens. It keeps what is known of it after it has closed, too. */
export type Frame = ObjectFrame | ListFrame

interface FrameBase {
  readonly path: KindPath
  readonly parent: Frame | undefined
  /** It lies in a field that takes any JSON, so nothing in it has a type. */
  readonly isOpaque: boolean
  /** The nearest one around it in which things have types. */
  readonly outer: Frame | undefined
}

export interface ListFrame extends FrameBase {
  readonly form: 'list'
  readonly value: unknown[]
  expects: 'valueOrEnd' | 'value' | 'commaOrEnd'
}

export interface ObjectFrame extends FrameBase {
  readonly form: 'object'
  readonly value: Record<string, unknown>
  expects: 'keyOrEnd' | 'key' | 'colon' | 'value' | 'commaOrEnd'
  /** The key whose value comes next. */
  key?: string | undefined
  /** Named by the object itself, or guessed from its place. */
  kind?: string | undefined
  isGuessed: boolean
  /** The fields of an object that has some of its own, in place of a kind. */
  fields?: KindFields | undefined
  /** The type of the members of an object with free keys. */
  recordValues?: RecordValueType
  awaitsKind: boolean
  awaitsSchema: boolean
  isClosed: boolean
  /** It is held as plain data. */
  isRaw: boolean
  /** The fields that came before a kind was known. */
  readonly early: { readonly key: string; readonly value: unknown; readonly at: number }[]
}

/** Where a value stands: in an object or a list, under a key or an index. */
export interface Place {
  readonly parent: Frame
  readonly step: string | number
}

/** The field that holds the list of which the frame is an item, and the object with that field. */
export function listField({ parent, path }: Frame): { readonly owner: ObjectFrame; readonly key: string } | undefined {
  const key = path.at(-2)
  const owner = parent?.parent
  return parent?.form === 'list' && owner?.form === 'object' && typeof key === 'string' ? { owner, key } : undefined
}

/** The nearest object around this place that has a kind. */
export function typedOwner(frame: Frame | undefined): ObjectFrame | undefined {
  for (let at = frame; at; at = at.parent) if (at.form === 'object' && at.kind) return at
  return undefined
}

/** Whether another value stands in its place by now, since a key came twice. */
export function isReplaced(frame: Frame): boolean {
  for (let inner = frame; inner.parent; inner = inner.parent) {
    const { form, value } = inner.parent
    if (form === 'object' && ownValue(value, `${inner.path.at(-1)}`) !== inner.value) return true
  }
  return false
}
