import type { IrResidue } from '../envelope'

export type KindPath = readonly (string | number)[]

/**
 * What the parser learns, in the order of the text. Values are alive: they go on growing until their object is closed,
 * so whoever keeps one copies it at once.
 */
export type KindParserEvent = (
  | { readonly type: 'object_start'; readonly path: KindPath }
  /** A list begins inside the list that the field holds. */
  | { readonly type: 'array_start'; readonly path: KindPath; readonly field: string }
  | { readonly type: 'kind_identified'; readonly kind: string; readonly path: KindPath; readonly speculative?: true }
  | { readonly type: 'pending_kind'; readonly path: KindPath }
  | { readonly type: 'pending_schema'; readonly kind: string; readonly path: KindPath }
  | { readonly type: 'kind_wait_end'; readonly path: KindPath; readonly outcome: 'identified'; readonly kind: string }
  | {
      readonly type: 'kind_wait_end'
      readonly path: KindPath
      readonly outcome: 'raw_fallback'
      readonly reason: string
    }
  | {
      readonly type: 'field'
      readonly kind: string
      readonly path: KindPath
      readonly key: string
      readonly value: unknown
    }
  | KindSnapshot
  | RawObject
  | { readonly type: 'object_complete'; readonly kind: string; readonly path: KindPath; readonly value: unknown }
  | {
      readonly type: 'optional_field_missing' | 'extra_field'
      readonly kind: string
      readonly path: KindPath
      readonly field: string
    }
  | { readonly type: 'complete'; readonly kind: string; readonly value: unknown }
  | { readonly type: 'error'; readonly reason: string }
) & {
  /** How many characters had been read. */
  readonly at: number
}

/** A typed object as its schema has it. Made when it is first read, of the object as it was at the event. */
export interface KindSnapshot {
  readonly type: 'block_snapshot'
  readonly kind: string
  readonly path: KindPath
  readonly value: Record<string, unknown>
  readonly residue: IrResidue | null
  readonly complete: boolean
}

/** An object that is held as plain data from now on. */
export interface RawObject {
  readonly type: 'raw_object'
  readonly path: KindPath
  readonly value: unknown
  readonly reason: string
  readonly kind?: string
  /** Whether it is wrong, or nobody can tell since a schema is missing. */
  readonly cause: 'invalid' | 'unverified'
}
