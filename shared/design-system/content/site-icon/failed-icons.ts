import { type PageStorage, pageStorage, storedJson } from '@quendal/kit/page-storage'
import { isFiniteNumber, isPlainRecord } from '@quendal/kit/unknown-value'

const KEY = 'orvek:site-icon:failed:v1'
const FAILED_FOR_MS = 86_400_000
const REMEMBERED = 500
/** Icons fail in crowds, and each write takes the whole list. */
const WRITE_AFTER_MS = 200

/** The addresses that have lately given no icon, also on earlier pages. */
class FailedIcons {
  readonly #storage: PageStorage | undefined
  #until: Map<string, number> | undefined
  #isWriteDue = false

  constructor(storage: PageStorage | undefined) {
    this.#storage = storage
  }

  has(address: string): boolean {
    return (this.#list().get(address) ?? 0) > Date.now()
  }

  add(address: string): void {
    const list = this.#list()
    // Added anew, it is the newest.
    list.delete(address)
    list.set(address, Date.now() + FAILED_FOR_MS)
    for (const oldest of list.keys()) {
      if (list.size <= REMEMBERED) break
      list.delete(oldest)
    }
    if (!this.#isWriteDue) setTimeout(() => this.#write(), WRITE_AFTER_MS)
    this.#isWriteDue = true
  }

  #list(): Map<string, number> {
    if (!this.#until) {
      const stored = storedJson(this.#storage, KEY)
      const entries = Object.entries(isPlainRecord(stored) ? stored : {})
      this.#until = new Map(
        entries.filter((entry): entry is [string, number] => isFiniteNumber(entry[1]) && entry[1] > Date.now()),
      )
    }
    return this.#until
  }

  #write(): void {
    this.#isWriteDue = false
    try {
      this.#storage?.setItem(KEY, JSON.stringify(Object.fromEntries(this.#list())))
    } catch {
      // This page still knows them; the next one asks again.
    }
  }
}

export const failedIcons = /* @__PURE__ */ new FailedIcons(/* @__PURE__ */ pageStorage('localStorage'))
