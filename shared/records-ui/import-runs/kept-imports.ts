// What this browser keeps of an import until it is finished, so that it can go on where it stopped.
import { recordOf } from '@quendal/data/stored-values'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { pageStorage, storedJson } from '@quendal/kit/page-storage'
import { isFiniteNumber } from '@quendal/kit/unknown-value'
import type { ImportCounts } from '@quendal/records/client/writes/imports'

/** Which of the given rows an import writes. It stays as it is until the import is finished. */
export interface RowArrangement {
  /** The column whose repeats are combined into one row. */
  readonly combinedBy?: string
  /** The rows that are left out, by their place among all of them. */
  readonly leftOut: readonly number[]
}

export interface ImportFacts {
  readonly tableId: string
  /** Of the rows' text. */
  readonly digest: string
  /** Who imports. Nobody else may go on with it. */
  readonly person?: string
}

export interface KeptImport extends ImportFacts {
  /** Nothing when the person stopped the import. Then another one begins behind its rows. */
  readonly importId?: string
  /** What earlier imports of the same rows came to, which were stopped. */
  readonly before?: ImportCounts
  readonly total: number
  /** When it was last known to run. */
  readonly at: number
  /** It no longer runs in any page. */
  readonly left?: boolean
  readonly rowsPerCall?: number
  readonly arrangement: RowArrangement
}

const keyOf = ({ tableId, digest, person = '' }: ImportFacts) =>
  `quendal.records-ui.import:${person}:${tableId}:${digest}`

/** The newest state of each import of this page, also where the browser refuses to keep it. */
const known = new Map<string, KeptImport>()
const running = new Map<string, KeptImport>()
const notKept = new Set<string>()

export function keepImport(one: KeptImport): boolean {
  known.set(keyOf(one), one)
  const storage = pageStorage('localStorage')
  return nullIfThrown(() => storage?.setItem(keyOf(one), JSON.stringify(one)) ?? storage !== undefined) === true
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
  const stored = known.get(key) ?? storedJson(pageStorage('localStorage'), key)
  const replacedAt = Number(storedJson(pageStorage('localStorage'), replacedKey(facts.tableId)) ?? 0)
  return isKeptImport(stored) && stored.at > replacedAt ? stored : undefined
}

const writeAll = (left: boolean) => {
  for (const one of running.values()) keepImport({ ...one, at: Date.now(), ...(left && { left }) })
}
const onHide = () => writeAll(true)
const onShow = () => writeAll(false)

export interface ImportBeat {
  /** Says that the import still runs. Answers whether the browser kept it. */
  beat(): boolean
  end(): void
}

export function startImportBeat(started: Omit<KeptImport, 'at' | 'left'> & { readonly importId: string }): ImportBeat {
  const { importId } = started
  const write = (left: boolean) => keepImport({ ...started, at: Date.now(), ...(left && { left }) })
  if (running.size === 0) {
    globalThis.addEventListener?.('pagehide', onHide)
    globalThis.addEventListener?.('pageshow', onShow)
  }
  running.set(importId, { ...started, at: Date.now() })
  if (write(false)) notKept.delete(importId)
  else notKept.add(importId)
  return {
    beat: () => write(false),
    end() {
      running.delete(importId)
      write(true)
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
