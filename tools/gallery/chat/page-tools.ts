import { listen } from '@quendal/data/listeners'
import type {
  ClaimedCall,
  ExecutorSlot,
  ToolExecutor,
  ToolOutcome,
} from '@quendal/intelligence/tool-calls/delegated-call'
import { nap } from '@quendal/kit/nap'
import { type PageStorage, storedJson } from '@quendal/kit/page-storage'
import { stringOrEmpty } from '@quendal/kit/unknown-value'

/** A list that agents write into. All windows of the page share it. */
export class SharedList {
  readonly #listeners = new Set<() => void>()
  #entries: readonly string[]

  constructor(
    private readonly storage: PageStorage | undefined,
    private readonly key = 'kit.chat.list',
  ) {
    this.#entries = this.#read()
    globalThis.addEventListener?.('storage', () => this.#show(this.#read()))
  }

  #read(): readonly string[] {
    const stored = storedJson(this.storage, this.key)
    return Array.isArray(stored) ? stored.filter((entry) => typeof entry === 'string') : []
  }

  #show(entries: readonly string[]) {
    this.#entries = entries
    for (const listener of [...this.#listeners]) listener()
  }

  getSnapshot = (): readonly string[] => this.#entries
  subscribe = (listener: () => void) => listen(this.#listeners, listener)

  add(entry: string): void {
    const entries = [...this.#read(), entry]
    this.storage?.setItem(this.key, JSON.stringify(entries))
    this.#show(entries)
  }

  clear(): void {
    this.storage?.removeItem(this.key)
    this.#show([])
  }
}

const NOT_OURS: ToolOutcome = {
  output: { ok: false, reason: 'not_ours' },
  error: { type: 'not_ours', message: 'Another window does this now.' },
}

/** What the kit page can do for an agent: it reads what is open, and writes into the list, slowly enough to be watched. */
export function pageTools(list: SharedList, readPage: () => string, writeMs = 10_000): ExecutorSlot {
  const read = { id: 'kit.read', load: async () => async () => ({ output: { text: readPage() } }) }

  async function write(call: ClaimedCall, { signal }: { readonly signal: AbortSignal }): Promise<ToolOutcome> {
    await nap(writeMs, signal)
    // Another window may have taken the job over meanwhile.
    if ((await call.confirmRun?.()) === false) return NOT_OURS
    list.add(stringOrEmpty(call.arguments.text))
    return { output: { ok: true, entries: list.getSnapshot().length } }
  }
  const executors = new Map<string, ToolExecutor>([
    ['read_page', read],
    ['add_to_list', { id: 'kit.list', load: async () => write }],
  ])
  return { ownerOf: ({ toolName }) => executors.get(toolName) }
}
