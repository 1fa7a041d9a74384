// What a person changes of an arrangement. Each change is made to what this window shows, and to what is kept by then,
// since another window may have kept something else meanwhile.
import type { Point } from '@quendal/diagrams/layouts/graph'
import { withoutKeys } from '@quendal/diagrams/layouts/node-facts'
import { isPlainRecord } from '@quendal/kit/unknown-value'
import type { NodeDensity } from '../names/density'
import { readArrangementRecord } from './read-record'
import type { ArrangementRecord, ArrangementStore, KeptViewport } from './record'

export type RecordChange = (record: ArrangementRecord) => ArrangementRecord

export const choosing =
  (arrangement: string): RecordChange =>
  (record) => ({ ...record, arrangement })

export const choosingDensity =
  (density: NodeDensity): RecordChange =>
  (record) => ({ ...record, density })

export const placing =
  (key: string, places: ReadonlyMap<string, Point>): RecordChange =>
  (record) => ({
    ...record,
    places: { ...record.places, [key]: { ...record.places[key], ...Object.fromEntries(places) } },
  })

/** All places, or those under that key. */
export const forgettingPlaces =
  (key?: string): RecordChange =>
  ({ places, ...record }) => ({
    ...record,
    places: key === undefined ? {} : Object.fromEntries(Object.entries(places).filter(([one]) => one !== key)),
  })

export const looking =
  (viewport: KeptViewport | undefined): RecordChange =>
  ({ viewport: _former, ...record }) => ({ ...record, ...(viewport && { viewport }) })

/** Folds what is folded now and wasn't before, and unfolds the other way round. */
export function folding(before: readonly string[], now: readonly string[]): RecordChange {
  const [former, next] = [new Set(before), new Set(now)]
  return ({ collapsed = before, ...record }) => {
    const folded = new Set(collapsed.filter((id) => next.has(id) || !former.has(id)))
    for (const id of now) if (!former.has(id)) folded.add(id)
    return { ...record, collapsed: [...folded].toSorted() }
  }
}

/** Keeps the change, with all else that is kept by now, also what this page doesn't offer. */
export function keepChange(store: ArrangementStore, change: RecordChange, defaultArrangement: string): void {
  const make = (raw: unknown): ArrangementRecord => {
    const kept = readArrangementRecord(raw, () => true, defaultArrangement)
    const others = isPlainRecord(raw)
      ? withoutKeys(raw, 'arrangement', 'places', 'density', 'viewport', 'collapsed')
      : undefined
    return { ...others, ...change(kept) }
  }
  if (store.change) store.change(make)
  else store.write(make(store.read()))
}
