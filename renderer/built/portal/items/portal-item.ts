import { filledOr, recordOf, recordsOf, type Stored, textOr, textsOf } from '@quendal/data/stored-values'

/** Something that an organization has placed on a portal's page. The store may keep more members than are named here. */
export interface PortalItem {
  /** "kpi", "bar", "line", "donut", "kind", "block", "table", "cards" or a form of list. */
  readonly kind: string
  readonly table_id: string | null
  readonly title: string
  readonly measure_op: string
  /** The field that is measured. */
  readonly measure_key: string | null
  /** The field by whose values a chart groups. */
  readonly group_by: string | null
  /** By field key. */
  readonly filter: Stored
  /** The fields that a list shows. None means all that the portal shows. */
  readonly fields: readonly string[]
  /** The content of a "block". */
  readonly block: unknown
  readonly [member: string]: unknown
}

const readPortalItem = (item: Stored): PortalItem => ({
  ...item,
  kind: textOr(item.kind, ''),
  table_id: filledOr(item.table_id, null),
  title: textOr(item.title, '').trim(),
  measure_op: filledOr(item.measure_op, 'count'),
  measure_key: filledOr(item.measure_key, null),
  group_by: filledOr(item.group_by, null),
  filter: recordOf(item.filter),
  fields: textsOf(item.fields),
  block: item.block ?? null,
})

export const readPortalItems = (items: unknown): PortalItem[] => recordsOf(items).map(readPortalItem)
