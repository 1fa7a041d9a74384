import { recordOf } from '@quendal/data/stored-values'
import type { AggregateRow, WithheldMeasure } from '@quendal/data/types'
import { isRecord } from '@quendal/kit/unknown-value'

/** A group as the store returns it. */
export interface StoredAggregateRow extends Omit<AggregateRow, 'row_count' | 'withheld'> {
  readonly row_count?: number | null
}

function withheldMeasureOf(note: unknown): WithheldMeasure {
  const { withheld, says, label, field_key } = recordOf(note)
  const { reason = null, needs = null, or = null } = recordOf(withheld)
  const present = Object.entries({ says, label, field_key }).filter(
    ([, value]) => value !== undefined && value !== null,
  )
  return { reason, needs, or, ...Object.fromEntries(present) }
}

/** Moves the notes on withheld measures out of the measures. The store may send one group's notes for all groups. */
export function spreadWithheldMeasures(rows: readonly StoredAggregateRow[]): AggregateRow[] {
  const forAll = rows.map((row) => recordOf(row.measures)._withheld).find(isRecord)
  return rows.map((row) => {
    const { _withheld, ...measures } = recordOf(row.measures)
    const notes = isRecord(_withheld) ? _withheld : forAll
    const counted = { ...row, row_count: row.row_count ?? 0 }
    if (!notes) return counted
    const withheld = Object.entries(notes).map(([name, note]) => [name, withheldMeasureOf(note)] as const)
    return { ...counted, measures, withheld: Object.fromEntries(withheld) }
  })
}
