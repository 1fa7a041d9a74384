import type { ScalarType } from '../field-types'

/** What a value of a kind carries. */
export interface KindSchema {
  readonly kind: string
  /** In the order of their source. Names come from organizations, so look them up as own keys only. */
  readonly fields: KindFields
  /** Stands for the whole value when that is no object of named fields. There are no fields then. */
  readonly root?: KindField
}

export type KindFields = Readonly<Record<string, KindField>>

export type KindField = FieldTraits & FieldForm

interface FieldTraits {
  readonly required?: true
  readonly nullable?: true
  readonly description?: string
  readonly default?: unknown
}

export type FieldForm =
  | { readonly type: 'string' | 'boolean' | 'number[]' | 'boolean[]' | 'json' | 'json[]' }
  | { readonly type: 'number'; readonly min?: number; readonly max?: number; readonly step?: number }
  /** An open list allows other texts as well. */
  | { readonly type: 'enum'; readonly values: readonly string[]; readonly open?: true }
  | { readonly type: 'string[]'; readonly values?: readonly string[]; readonly open?: true }
  /** An object with free keys, whose members are all of one type. */
  | { readonly type: 'record'; readonly values: RecordValueType }
  | { readonly type: 'union'; readonly scalars: readonly ScalarType[]; readonly kinds?: readonly string[] }
  | { readonly type: 'union[]'; readonly scalars: readonly ScalarType[] }
  /** One value of another kind. */
  | { readonly type: 'object'; readonly kind: string }
  /** Values of one or more other kinds. */
  | { readonly type: 'array'; readonly itemKinds: readonly string[] }
  /** An open object allows other keys as well. */
  | { readonly type: 'inline_object'; readonly fields: KindFields; readonly open?: true }

export type RecordValueType = ScalarType | 'json'

/** The families in which kinds of content are sorted. */
export const CONTENT_IR_FAMILIES = [
  'markdown',
  'reasoning',
  'kind',
  'data',
  'artifact',
  'decision',
  'protocol',
] as const

/** The kinds that these fields hold, each once, in the order in which they are named. */
export function referencedKinds(fields: KindFields): string[] {
  return [...new Set(Object.values(fields).flatMap(kindsOfField))]
}

function kindsOfField(field: KindField): readonly string[] {
  switch (field.type) {
    case 'object':
      return [field.kind]
    case 'array':
      return field.itemKinds
    case 'union':
      return field.kinds ?? []
    case 'inline_object':
      return referencedKinds(field.fields)
    default:
      return []
  }
}
