import type { Stored } from '@quendal/data/stored-values'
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
  /** The field as the organization declares it. */
  readonly declared?: Stored
  /** Writes the values that no format covers, such as a length of time; nothing for all others. */
  readonly textOf?: (value: unknown) => string | undefined
}

export type RecordDocument = Readonly<Record<string, unknown>>

export const isRelation = ({ type }: ShownField): boolean => type === 'relation'
