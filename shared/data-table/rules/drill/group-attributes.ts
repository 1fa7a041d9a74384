// Facts that all rows of a group share, such as the city of a client.
import { cellText } from '@quendal/design-system/rows/cell-text'
import { findDimension, splitGrain, valueLabel } from './dimensions'
import { SEVERAL } from './group-labels'
import type { CountedRows } from './measures'
import type { DimensionRef, GroupValue } from './question'
import type { DrillModel } from './row-values'

const MOST_ATTRIBUTES = 4

/** Null where no row of the group has a value. */
type AttributeValue = { readonly text: string | null } | 'several'

/** By group, then by field. */
export type GroupAttributes = ReadonlyMap<GroupValue, ReadonlyMap<string, AttributeValue>>

const attributeText = (value: unknown) => cellText(value).trim() || null

export function groupAttributes(
  { values, places }: CountedRows,
  ref: DimensionRef,
  fields: readonly string[],
): GroupAttributes {
  const groups = values.groupValues(ref)
  const found = new Map<GroupValue, Map<string, AttributeValue>>()
  for (const field of fields) {
    const cells = values.cells(field)
    for (const place of places) {
      const group = groups[place] ?? null
      const attributes = found.get(group) ?? new Map<string, AttributeValue>()
      found.set(group, attributes)
      const known = attributes.get(field)
      if (known === 'several') continue
      const text = attributeText(cells[place])
      if (!known) attributes.set(field, { text })
      else if (known.text !== text) attributes.set(field, 'several')
    }
  }
  return found
}

function hasGroupsOfRows({ values, places }: CountedRows, ref: DimensionRef): boolean {
  const groups = values.groupValues(ref)
  const counts = new Map<GroupValue, number>()
  for (const place of places) {
    const group = groups[place] ?? null
    counts.set(group, (counts.get(group) ?? 0) + 1)
  }
  return [...counts.values()].filter((count) => count > 1).length > 1
}

/** The first few fields that say one thing of each group, and not the same of all. */
export function attributeCandidates<Row>(
  rows: CountedRows,
  ref: DimensionRef,
  { fields, dimensions, measures }: DrillModel<Row>,
): readonly string[] {
  const measured = new Set(measures.map(({ key, of = key }) => of))
  const { key: ownKey } = splitGrain(ref)
  const candidates = (fields.length > 0 ? fields : dimensions)
    .map(({ key }) => key)
    .filter((key) => key !== ownKey && !measured.has(key) && findDimension(dimensions, key)?.kind !== 'time')
  if (candidates.length === 0 || !hasGroupsOfRows(rows, ref)) return []
  const groups = [...groupAttributes(rows, ref, candidates).values()]
  const isTelling = (field: string) => {
    const texts = new Set<string | null>()
    for (const group of groups) {
      const value = group.get(field)
      if (!value || value === 'several') return false
      texts.add(value.text)
    }
    return texts.size > 1
  }
  return candidates.filter(isTelling).slice(0, MOST_ATTRIBUTES)
}

/** The fields shown beside the groups of a dimension: those that it declares, else those that tell them apart. */
export function attributeFields<Row>(rows: CountedRows, ref: DimensionRef, model: DrillModel<Row>): readonly string[] {
  const dimension = findDimension(model.dimensions, ref)
  return (
    dimension?.level?.attributes ??
    attributeCandidates(rows, ref, model).filter((field) => field !== dimension?.labelFrom)
  )
}

export const attributeLabel = <Row>({ fields, dimensions }: DrillModel<Row>, key: string): string =>
  fields.find((field) => field.key === key)?.label ?? findDimension(dimensions, key)?.label ?? key

/** An attribute in words. Null where the group has none. */
export function attributeWords<Row>(
  { dimensions }: DrillModel<Row>,
  field: string,
  value: AttributeValue | undefined,
): string | null {
  if (value === 'several') return SEVERAL
  if (value?.text == null) return null
  return findDimension(dimensions, field) ? valueLabel(dimensions, field, value.text) : value.text
}
