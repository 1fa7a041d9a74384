import { onPersonChange } from '@quendal/auth/custody'
import { globalSlot } from '@quendal/kit/global-slot'
import type { RecordsClient } from '@quendal/records'
import { dismissRereadNotice, type EntryKeeper, ReadEntry, type RunRead } from './read-entry'

const IDLE_ENTRIES_MAX = 24
const IDLE_RELEASE_MS = 300_000
/** Components hold their entries only once they are drawn: at once, a page of many reads would lose its first ones. */
const TRIM_AFTER_MS = 1000

const partsOf = (parts: readonly (string | null | undefined)[]) => parts.map((part) => part ?? '-').join('|')

const identityOf = ({ organizationId, actor, schema }: RecordsClient['config']) =>
  partsOf([organizationId, actor?.actor, actor?.user_id, actor?.on_behalf_of, schema])

/** The answers of a page's reads. Those that nobody shows stay for a while, so that coming back to a screen is instant. */
export class ReadCache implements EntryKeeper {
  readonly notRefreshed = new Set<ReadEntry>()
  /** Rises when another person takes over the page. */
  person = 0
  #sources = new WeakMap<object, Map<string, Map<string, ReadEntry>>>()
  readonly #held = new Set<ReadEntry>()
  /** The oldest first. */
  readonly #idle = new Set<ReadEntry>()
  #trimTimer: ReturnType<typeof setTimeout> | undefined

  entryFor<Data>(client: RecordsClient, key: string, run: RunRead<Data>): ReadEntry<Data> {
    const identities = this.#sources.get(client.config.dataSource) ?? new Map<string, Map<string, ReadEntry>>()
    this.#sources.set(client.config.dataSource, identities)
    const siblings = identities.get(identityOf(client.config)) ?? new Map<string, ReadEntry>()
    identities.set(identityOf(client.config), siblings)

    const known = siblings.get(key) as ReadEntry<Data> | undefined
    if (known && !known.isClosed) return known
    const entry = new ReadEntry<Data>(this, key, siblings, run, client)
    siblings.set(key, entry as ReadEntry)
    this.makeIdle(entry as ReadEntry)
    return entry
  }

  keep(entry: ReadEntry): void {
    clearTimeout(entry.releaseTimer)
    this.#idle.delete(entry)
    this.#held.add(entry)
  }

  makeIdle(entry: ReadEntry): void {
    clearTimeout(entry.releaseTimer)
    this.#held.delete(entry)
    this.#idle.delete(entry)
    this.#idle.add(entry)
    this.#trimTimer ??= setTimeout(() => this.#trim(), TRIM_AFTER_MS)
    entry.releaseTimer = setTimeout(() => this.#release(entry), IDLE_RELEASE_MS)
  }

  #trim(): void {
    this.#trimTimer = undefined
    for (const oldest of this.#idle) {
      if (this.#idle.size <= IDLE_ENTRIES_MAX) break
      this.#release(oldest)
    }
  }

  #release(entry: ReadEntry): void {
    clearTimeout(entry.releaseTimer)
    this.#idle.delete(entry)
    if (entry.holders > 0) return
    this.refreshed(entry)
    entry.close()
  }

  refreshed(entry: ReadEntry): void {
    if (this.notRefreshed.delete(entry) && this.notRefreshed.size === 0) dismissRereadNotice()
  }

  forgetPerson(): void {
    this.person++
    for (const entry of [...this.#held, ...this.#idle]) {
      this.refreshed(entry)
      entry.forget()
    }
    for (const entry of [...this.#idle]) this.#release(entry)
  }
}

/** One for the whole page, whichever copy of this module asks. */
export const readCache = (): ReadCache =>
  globalSlot('@quendal/records/data-cache', () => {
    const cache = new ReadCache()
    onPersonChange(() => cache.forgetPerson())
    return cache
  })
