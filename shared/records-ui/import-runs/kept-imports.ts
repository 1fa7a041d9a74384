// What this browser keeps of an import until it is finished, so that it can go on where it stopped.
import { recordOf, type Stored } from '@quendal/data/stored-values'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { pageStorage, storedJson } from '@quendal/kit/page-storage'
import { isFiniteNumber } from '@quendal/kit/unknown-value'
import type { ImportCounts, ImportMapping } from '@quendal/records/client/writes/imports'
import type { RowArrangement } from './row-arrangement'

export interface ImportFacts {
  readonly tableId: string
  /** Of the rows' text. */
  readonly digest: string
  /** Who imports. Nobody else may go on with it. */
  readonly person?: string
}

export interface KeptImport extends ImportFacts {
  /** Nothing when the import has ended and other rows can follow. Then another one begins behind its rows. */
  readonly importId?: string
  /** It takes no more rows, since a batch that was given up may still arrive. The store has yet to be told. */
  readonly isClosing?: boolean
  /** What earlier imports of the same rows came to, which were stopped. */
  readonly before?: ImportCounts
  /** The rows that those refused, by their places among the rows that are written. */
  readonly refused?: readonly number[]
  readonly total: number
  /** When it was last known to run. */
  readonly at: number
  /** It no longer runs in any page. */
  readonly left?: boolean
  readonly rowsPerCall?: number
  readonly arrangement: RowArrangement
  /** Where the columns go. Those that are not in it go nowhere. */
  readonly mapping?: ImportMapping
  /** What the person chose for the values, as whoever asked them has written it down. */
  readonly choices?: Stored
}

/** It names columns, so it begins as all does that applets keep: that goes when somebody signs out. */
export const keyOf = ({ tableId, digest, person = '' }: ImportFacts): string =>
  `quendal.applets.table-import:${person}:${tableId}:${digest}`

/** The imports that this page has met. */
const known = new Map<string, KeptImport>()
/** Those that the browser refuses to keep. For all others the storage is right, since another window may go on. */
const onlyHere = new Set<string>()
const running = new Map<string, KeptImport>()
const notKept = new Set<string>()

export function keepImport(one: KeptImport): boolean {
  const key = keyOf(one)
  known.set(key, one)
  const storage = pageStorage('localStorage')
  const isKept = nullIfThrown(() => storage?.setItem(key, JSON.stringify(one)) ?? storage !== undefined) === true
  if (isKept) onlyHere.delete(key)
  else onlyHere.add(key)
  return isKept
}

function isKeptImport(value: unknown): value is KeptImport {
  const { importId, before, total, at, arrangement } = recordOf(value)
  const isWhole = isFiniteNumber(total) && isFiniteNumber(at) && Array.isArray(recordOf(arrangement).leftOut)
  return isWhole && Boolean(importId ?? before)
}

const replacedKey = (tableId: string) => `quendal.records-ui.replaced-rows:${tableId}`

/** The table's rows went to the archive, and with them those of all imports that could have gone on. */
export function noteReplacedRows(tableId: string): void {
  for (const [key, one] of known) if (one.tableId === tableId) known.delete(key)
  nullIfThrown(() => pageStorage('localStorage')?.setItem(replacedKey(tableId), String(Date.now())))
}

/** The import of these rows into this table that was begun and not finished. */
export function keptImport(facts: ImportFacts): KeptImport | undefined {
  const key = keyOf(facts)
  const stored = onlyHere.has(key) ? known.get(key) : storedJson(pageStorage('localStorage'), key)
  const replacedAt = Number(storedJson(pageStorage('localStorage'), replacedKey(facts.tableId)) ?? 0)
  if (!isKeptImport(stored) || stored.at <= replacedAt) return undefined
  known.set(key, stored)
  return stored
}

const writeAll = (left: boolean) => {
  for (const one of running.values()) keepImport({ ...one, at: Date.now(), ...(left && { left }) })
}
const onHide = () => writeAll(true)
const onShow = () => writeAll(false)

export interface ImportBeat {
  /** Says that the import still runs. Answers whether the browser kept it. */
  beat(): boolean
  end(how?: Pick<KeptImport, 'isClosing'>): void
}

export function startImportBeat(started: Omit<KeptImport, 'at' | 'left'> & { readonly importId: string }): ImportBeat {
  const { importId } = started
  const write = (more: Partial<KeptImport> = {}) => keepImport({ ...started, at: Date.now(), ...more })
  if (running.size === 0) {
    globalThis.addEventListener?.('pagehide', onHide)
    globalThis.addEventListener?.('pageshow', onShow)
  }
  running.set(importId, { ...started, at: Date.now() })
  if (write()) notKept.delete(importId)
  else notKept.add(importId)
  return {
    beat: () => write(),
    end(how) {
      running.delete(importId)
      write({ ...how, left: true })
      if (running.size > 0) return
      globalThis.removeEventListener?.('pagehide', onHide)
      globalThis.removeEventListener?.('pageshow', onShow)
    },
  }
}

/** Whether the browser refused to keep the import's first beat. */
export const beatNotKept = (importId: string): boolean => notKept.has(importId)

/** Once an import is finished, nothing is left to go on with. */
export function forgetStoppedImport(importId: string): void {
  notKept.delete(importId)
  for (const [key, one] of known) {
    if (one.importId !== importId) continue
    known.delete(key)
    nullIfThrown(() => pageStorage('localStorage')?.removeItem(key))
  }
}
