// Names in the cells of a column whose field points at records of another table.
import type { TableField } from '@quendal/records'
import { namesToMatch, normaliseName, type RelationNameIndex, splitNameList } from '../typed-values'
import type { ImportRow } from './plan'

export interface LinkChoices {
  /** For names that no record has: add records, import without a link, or let the store refuse the rows. */
  readonly unmatched: 'create' | 'empty' | 'skip'
  /** For names that several records have. */
  readonly ambiguous: 'merge' | 'empty' | 'skip'
}

export const DEFAULT_LINK_CHOICES: LinkChoices = { unmatched: 'skip', ambiguous: 'skip' }

interface NamedRows {
  readonly name: string
  /** Places among the rows to import, counted from 1. */
  readonly lines: readonly number[]
}

interface LinkSummary {
  readonly header: string
  readonly field: TableField
  readonly index: RelationNameIndex
  /** Rows with a cell that isn't blank. */
  readonly named: number
  /** Those of them whose names each have one record. */
  readonly linked: number
  readonly unmatched: readonly NamedRows[]
  readonly ambiguous: readonly (NamedRows & { readonly count: number })[]
}

export const namesInColumn = (header: string, field: TableField, rows: readonly ImportRow[]): string[] => [
  ...new Set(rows.flatMap((row) => namesToMatch(field, row[header] ?? ''))),
]

export function linkSummary(
  header: string,
  field: TableField,
  rows: readonly ImportRow[],
  index: RelationNameIndex,
): LinkSummary {
  const [unmatched, ambiguous] = [
    new Map<string, { name: string; lines: number[] }>(),
    new Map<string, { name: string; lines: number[] }>(),
  ]
  let [named, linked] = [0, 0]
  for (const [place, row] of rows.entries()) {
    const text = row[header] ?? ''
    if (!text.trim()) continue
    named++
    let isLinked = true
    for (const name of namesToMatch(field, text)) {
      const key = normaliseName(name)
      const count = index.byName.get(key)?.length ?? 0
      if (count === 1) continue
      isLinked = false
      const open = count === 0 ? unmatched : ambiguous
      const entry = open.get(key) ?? { name, lines: [] }
      entry.lines.push(place + 1)
      open.set(key, entry)
    }
    if (isLinked) linked++
  }
  const counted = [...ambiguous].map(([key, entry]) => ({ ...entry, count: index.byName.get(key)?.length ?? 0 }))
  return { header, field, index, named, linked, unmatched: [...unmatched.values()], ambiguous: counted }
}

/** The cell with ids in place of the names that have one record. */
export function linkedCell(
  text: string,
  field: TableField,
  index: RelationNameIndex | undefined,
  choices: LinkChoices,
): string {
  if (!text.trim() || !index) return text
  const parts: string[] = []
  for (const part of field.multi ? splitNameList(text) : [text.trim()]) {
    const [name] = namesToMatch(field, part)
    const records = name === undefined ? undefined : (index.byName.get(normaliseName(name)) ?? [])
    if (!records) parts.push(part)
    else if (records.length === 1 && records[0]) parts.push(records[0].id)
    else if ((records.length === 0 ? choices.unmatched : choices.ambiguous) !== 'empty') return text
  }
  return parts.join('; ')
}
