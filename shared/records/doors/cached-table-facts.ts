// What reads have told of a table's shape. Many reads need it and it seldom changes, so the page caches it for each
// data source until anything is written, a table is announced as changed, or another person takes over the page.
import { onPersonChange } from '@quendal/auth/custody/person-change'
import { globalSlot } from '@quendal/kit/global-slot'
import { stableJson } from '@quendal/kit/stable-json'
import { onRecordsReset, onTableChanged } from '../signals'
import type { DoorArguments, RecordsDataSource } from './data-source'

/** By call key. */
export type TableFacts = Map<string, { readonly data: unknown }>

/** The same for the same door and arguments, in whatever order these were written down. */
export const callKeyOf = (door: string, args: DoorArguments) => `${door}|${stableJson(args)}`

const cache = () =>
  globalSlot('quendal.records.table-facts', () => {
    const made = { bySource: new WeakMap<RecordsDataSource, TableFacts>() }
    const clear = () => {
      made.bySource = new WeakMap()
    }
    onRecordsReset(clear)
    onTableChanged(clear)
    onPersonChange(clear)
    return made
  })

/**
 * Clearing the cache replaces the whole map. So take the map before you ask the store: a response from before the
 * clearing then goes into a map that nobody reads any more.
 */
export function cachedTableFacts(source: RecordsDataSource): TableFacts {
  const { bySource } = cache()
  const facts = bySource.get(source) ?? new Map()
  bySource.set(source, facts)
  return facts
}
