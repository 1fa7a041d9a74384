import { forgetOnPersonChange } from '@quendal/auth/custody/person-change'
import { globalSlot } from '@quendal/kit/global-slot'
import { createListeners } from '@quendal/kit/listeners'

export interface RunEntry {
  readonly runId: string
  readonly conversationId: string | null
  readonly requestId: string | null
  /** The run that this one was started under. */
  readonly parentRunId: string | null
  readonly ended: boolean
  /** What the owner attached, such as the run's handle. */
  readonly value: unknown
  /** Who added it; null when that was on the registry itself. */
  readonly owner: string | null
}

export type RunPatch = Partial<Pick<RunEntry, 'conversationId' | 'requestId' | 'parentRunId' | 'value'>>

export interface RunCommit {
  readonly kind: 'add' | 'update' | 'end' | 'remove'
  readonly runId: string
  /** Null for a removal. */
  readonly entry: RunEntry | null
  readonly previous: RunEntry | null
}

/** The runs that a page knows. Screens find a conversation's run here, and learn when one ends. */
export interface RunRegistry {
  /** Rises with every change. */
  readonly version: number
  /** A run that is added again moves to the end. */
  add(runId: string, fields: RunPatch & { readonly owner?: string }): RunEntry
  update(runId: string, patch: RunPatch): RunEntry | null
  end(runId: string, patch?: RunPatch): void
  remove(runId: string): void
  /** Tells the listeners once, after the work. */
  batch<Result>(work: () => Result): Result
  getRun(runId: string): RunEntry | null
  /** The last one added. */
  byConversation(conversationId: string): RunEntry | null
  runsOf(conversationId: string): readonly RunEntry[]
  byRequest(requestId: string): RunEntry | null
  byParent(parentRunId: string): readonly RunEntry[]
  live(): readonly RunEntry[]
  all(): readonly RunEntry[]
  select<Result>(reader: (registry: RunRegistry) => Result): Result
  subscribe(listener: () => void): () => void
  onCommit(listener: (commit: RunCommit) => void): () => void
  onRunEnd(listener: (entry: RunEntry) => void): () => void
  /** Keeps which request has made a message. */
  rememberMessageRun(rowId: string, requestId: string): void
  runRequestOfMessage(rowId: string): string | undefined
  /** Forgets all runs and messages. */
  clear(): void
}

const MESSAGE_RUNS_KEPT = 500

/** The readers of a registry, over whatever entries it shows. */
function readersOver(all: () => readonly RunEntry[]) {
  return {
    byConversation: (id: string) => all().findLast(({ conversationId }) => conversationId === id) ?? null,
    runsOf: (id: string) => all().filter(({ conversationId }) => conversationId === id),
    byRequest: (id: string) => all().find(({ requestId }) => requestId === id) ?? null,
    byParent: (id: string) => all().filter(({ parentRunId }) => parentRunId === id),
    live: () => all().filter(({ ended }) => !ended),
    all,
  }
}

export function createRunRegistry(): RunRegistry {
  const entries = new Map<string, RunEntry>()
  const messageRuns = new Map<string, string>()
  const changes = createListeners('intelligence: a run registry subscribe listener threw; the others were still told')
  const commits = createListeners<[RunCommit]>(
    'intelligence: a run registry onCommit threw; the others were still told',
  )
  const ends = createListeners<[RunEntry]>('intelligence: a run registry onRunEnd threw; the others were still told')
  const ended: RunEntry[] = []
  let version = 0
  let batches = 0
  let isChanged = false

  function flush() {
    if (batches > 0 || !isChanged) return
    isChanged = false
    changes.tell()
    for (let entry = ended.shift(); entry; entry = ended.shift()) ends.tell(entry)
  }

  function commit(kind: RunCommit['kind'], runId: string, entry: RunEntry | null, previous: RunEntry | null) {
    version += 1
    isChanged = true
    commits.tell({ kind, runId, entry, previous })
    flush()
  }

  function patched(entry: RunEntry, patch: RunPatch): RunEntry {
    const { conversationId, requestId, parentRunId, value } = patch
    return {
      ...entry,
      ...(conversationId !== undefined && { conversationId }),
      ...(requestId !== undefined && { requestId }),
      ...(parentRunId !== undefined && { parentRunId }),
      ...(value !== undefined && { value }),
    }
  }

  const registry: RunRegistry = {
    get version() {
      return version
    },
    add(runId, { conversationId = null, requestId = null, parentRunId = null, value, owner = null }) {
      const previous = entries.get(runId) ?? null
      entries.delete(runId)
      const entry = { runId, conversationId, requestId, parentRunId, ended: false, value, owner }
      entries.set(runId, entry)
      commit('add', runId, entry, previous)
      return entry
    },
    update(runId, patch) {
      const previous = entries.get(runId)
      if (!previous) return null
      const entry = patched(previous, patch)
      entries.set(runId, entry)
      commit('update', runId, entry, previous)
      return entry
    },
    end(runId, patch = {}) {
      const previous = entries.get(runId)
      if (!previous || previous.ended) return
      const entry = { ...patched(previous, patch), ended: true }
      entries.set(runId, entry)
      ended.push(entry)
      commit('end', runId, entry, previous)
    },
    remove(runId) {
      const previous = entries.get(runId)
      if (!previous) return
      entries.delete(runId)
      commit('remove', runId, null, previous)
    },
    batch(work) {
      batches += 1
      try {
        return work()
      } finally {
        batches -= 1
        flush()
      }
    },
    getRun: (runId) => entries.get(runId) ?? null,
    ...readersOver(() => [...entries.values()]),
    select: (reader) => reader(registry),
    subscribe: changes.subscribe,
    onCommit: commits.subscribe,
    onRunEnd: ends.subscribe,
    rememberMessageRun(rowId, requestId) {
      messageRuns.delete(rowId)
      messageRuns.set(rowId, requestId)
      const [oldest] = messageRuns.keys()
      if (messageRuns.size > MESSAGE_RUNS_KEPT && oldest !== undefined) messageRuns.delete(oldest)
    },
    runRequestOfMessage: (rowId) => messageRuns.get(rowId),
    clear() {
      messageRuns.clear()
      removeAll(registry)
    },
  }
  // A page can live on with another person, who must not find these runs.
  forgetOnPersonChange(registry, (forgotten) => forgotten.clear())
  return registry
}

function removeAll(registry: RunRegistry): void {
  registry.batch(() => {
    for (const { runId } of registry.all()) registry.remove(runId)
  })
}

/** The registry of this page. Every copy and late part of the code shares it. */
export const pageRunRegistry = (): RunRegistry => globalSlot('quendal.intelligence.run-registry', createRunRegistry)

/** For each view, the registry that it looks at, so that a view of a view works on the same one. */
const rootOfView = new WeakMap<RunRegistry, RunRegistry>()

/** The registry as one owner sees it: only the own runs, and only these can be changed. */
export function runRegistryView(registry: RunRegistry, owner: string): RunRegistry {
  const root = rootOfView.get(registry) ?? registry
  const isOwn = (entry: RunEntry | null) => entry?.owner === owner
  const ownOf = (runId: string) => {
    const entry = root.getRun(runId)
    if (entry && !isOwn(entry)) {
      throw new Error(`run registry: run ${runId} belongs to ${entry.owner ?? 'the root'}, not ${owner}`)
    }
    return entry
  }

  const view: RunRegistry = {
    get version() {
      return root.version
    },
    add(runId, fields) {
      ownOf(runId)
      return root.add(runId, { ...fields, owner })
    },
    update: (runId, patch) => ownOf(runId) && root.update(runId, patch),
    end(runId, patch) {
      if (ownOf(runId)) root.end(runId, patch)
    },
    remove(runId) {
      if (ownOf(runId)) root.remove(runId)
    },
    batch: root.batch,
    getRun: (runId) => {
      const entry = root.getRun(runId)
      return isOwn(entry) ? entry : null
    },
    ...readersOver(() => root.all().filter(isOwn)),
    select: (reader) => reader(view),
    subscribe: root.subscribe,
    onCommit: (listener) => root.onCommit((commit) => isOwn(commit.entry ?? commit.previous) && listener(commit)),
    onRunEnd: (listener) => root.onRunEnd((entry) => isOwn(entry) && listener(entry)),
    rememberMessageRun: root.rememberMessageRun,
    runRequestOfMessage: root.runRequestOfMessage,
    clear: () => removeAll(view),
  }
  rootOfView.set(view, root)
  return view
}
