import { humanizeLabel } from '@quendal/kit/format'
import { ownValue } from '@quendal/kit/own-value'
import { isPlainRecord, textOf } from '@quendal/kit/unknown-value'

export type ReferenceFields = Readonly<Record<string, unknown>>

const NAMES = ['label', 'column_display_name', 'table_name', 'list_name', 'description']

/** What a reference calls the thing that it names. */
export function referenceDisplayName(reference: ReferenceFields, type: string): string {
  for (const key of NAMES) {
    const name = ownValue(reference, key)
    if (typeof name === 'string' && name.trim()) return name.trim()
  }
  return humanizeLabel(type) || type
}

/** A reference with its values as texts; those that have none are left out. `place` names the caller in the console. */
export function referenceTextFields(reference: unknown, place: string): Readonly<Record<string, string>> {
  if (!isPlainRecord(reference)) return {}
  return Object.fromEntries(
    Object.entries(reference).flatMap(([key, value]) => {
      if (typeof value === 'string') return [[key, value]]
      if (typeof value !== 'number' && typeof value !== 'boolean') return []
      console.warn(`[orvek-reference] ${place}: ref.${key} was ${typeof value}, coerced to string`)
      return [[key, textOf(value)]]
    }),
  )
}
