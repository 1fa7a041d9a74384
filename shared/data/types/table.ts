/** A table: the members of its stored document, and where it was read. */
export interface RecordTable {
  readonly id: string
  readonly organization_id: string
  readonly name?: string | null
  readonly slug?: string | null
  /** The key of the field that names a record. */
  readonly title_field?: string | null
  readonly kind?: string | null
  /** What the platform keeps the table for, such as "choices". */
  readonly kept_for?: string | null
  readonly home_id?: string | null
  readonly archived_at?: string | null
  readonly [member: string]: unknown
}

/** The tables of the store that every organization shares. */
export const KERNEL_TABLE_IDS = {
  Table: '11111111-0000-4000-8000-000000000001',
  Field: '11111111-0000-4000-8000-000000000002',
  Rule: '11111111-0000-4000-8000-000000000003',
  Organization: '11111111-0000-4000-8000-000000000004',
  Person: '11111111-0000-4000-8000-000000000005',
  File: '11111111-0000-4000-8000-000000000006',
  Presentation: '11111111-0000-4000-8000-000000000007',
  Widget: '11111111-0000-4000-8000-000000000008',
  'Merge Field': '11111111-0000-4000-8000-000000000009',
} as const
