/*
 * Offers agents two tools: one reads the page, the other adds an entry to a list in the page's
 * storage. `SharedList` keeps a snapshot in memory beside the stored list, and each later change
 * reaches its subscribers through `#show`. A write waits, asks whether the call is still its own,
 * and then adds the entry.
 */
import type {
  ClaimedCall,
  ExecutorSlot,
  ToolExecutor,
  ToolOutcome,
} from '@quendal/intelligence/tool-calls/delegated-call'
import { createListeners } from '@quendal/kit/listeners'
import { nap } from '@quendal/kit/nap'
import { type PageStorage, storedJson } from '@quendal/kit/page-storage'
import { stringOrEmpty } from '@quendal/kit/unknown-value'

const STORAGE_KEY = 'gallery.chat.list'
const WRITE_MS = 10_000

/** A list that agents write into. All windows of the page share it. */
export class SharedList {
  readonly #listeners = createListeners('The shared list threw')
  #entries: readonly string[]

  constructor(private readonly storage: PageStorage | undefined) {
    this.#entries = this.#read()
    // Browsers send this event to the other windows and not to the one that wrote, which is why
    // `add` and `clear` call `#show` themselves.
    globalThis.addEventListener?.('storage', () => this.#show(this.#read()))
  }

  #read(): readonly string[] {
    const stored = storedJson(this.storage, STORAGE_KEY)
    return Array.isArray(stored) ? stored.filter((entry) => typeof entry === 'string') : []
  }

  #show(entries: readonly string[]) {
    this.#entries = entries
    this.#listeners.tell()
  }

  /**
   * Hands out the same array until the next `#show`, so a subscriber can tell by identity whether
   * something changed.
   */
  getSnapshot = (): readonly string[] => this.#entries
  subscribe = this.#listeners.subscribe

  add(entry: string): void {
    // Starts from the storage instead of `#entries`: another window may have added an entry whose
    // event hasn't arrived here yet, and it would be overwritten.
    const entries = [...this.#read(), entry]
    this.storage?.setItem(STORAGE_KEY, JSON.stringify(entries))
    this.#show(entries)
  }

  clear(): void {
    this.storage?.removeItem(STORAGE_KEY)
    this.#show([])
  }
}

const NOT_OURS: ToolOutcome = {
  output: { ok: false, reason: 'not_ours' },
  error: { type: 'not_ours', message: 'Another window does this now.' },
}

/** What the gallery can do for an agent: it reads what is open, and writes into the list, slowly enough to be watched. */
export function pageTools(list: SharedList, readPage: () => string): ExecutorSlot {
  const read = { id: 'gallery.read', load: async () => async () => ({ output: { text: readPage() } }) }

  async function write(call: ClaimedCall, { signal }: { readonly signal: AbortSignal }): Promise<ToolOutcome> {
    await nap(WRITE_MS, signal)
    // Another window may have taken the job over meanwhile.
    if ((await call.confirmRun?.()) === false) return NOT_OURS
    // Comes after the wait and the confirmation. A call without `confirmRun` gets here too, since
    // nothing but a plain `false` turns it away.
    list.add(stringOrEmpty(call.arguments.text))
    return { output: { ok: true, entries: list.getSnapshot().length } }
  }
  const executors = new Map<string, ToolExecutor>([
    ['read_page', read],
    ['add_to_list', { id: 'gallery.list', load: async () => write }],
  ])
  return { ownerOf: ({ toolName }) => executors.get(toolName) }
}
