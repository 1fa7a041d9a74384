import type { FieldFormat } from '@quendal/design-system/value-formats'

/** A field of a table as its client sees it. */
export interface ShownField {
  readonly key: string
  readonly label: string
  /** The name of its database type, such as "timestamptz". */
  readonly type: string
  readonly editable: boolean
  readonly format: FieldFormat | null
  /** The organization's time zone. */
  readonly zone: string | null
}

export type RecordDocument = Readonly<Record<string, unknown>>

export const isRelation = ({ type }: ShownField): boolean => type === 'relation'
