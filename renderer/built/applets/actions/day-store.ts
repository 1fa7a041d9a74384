import { recordOf } from '@quendal/data/stored-values'
import { pageStorage, storedJson } from '@quendal/kit/page-storage'
import { fieldOf, isFiniteNumber } from '@quendal/kit/unknown-value'

/** On the next day the same press is meant anew. */
const STORED_FOR_MS = 12 * 60 * 60 * 1000

/** What the page's storage keeps of presses, by what they do: a page may end before anybody knows what has come of one. */
export function dayStore<Entry extends { readonly at: number }>(name: string, most: number) {
  return {
    read(): Map<string, Entry> {
      const isOfToday = (at: unknown) => isFiniteNumber(at) && Math.abs(Date.now() - at) < STORED_FOR_MS
      const known = Object.entries(recordOf(storedJson(pageStorage('localStorage'), name)))
      return new Map(known.filter((entry): entry is [string, Entry] => isOfToday(fieldOf(entry[1], 'at'))))
    },
    /** Answers whether there was room. The latest stay longest. */
    write(entries: ReadonlyMap<string, Entry>): boolean {
      const storage = pageStorage('localStorage')
      try {
        storage?.setItem(name, JSON.stringify(Object.fromEntries([...entries].slice(-most))))
        return storage !== undefined
      } catch {
        return false
      }
    },
  }
}
