import { getOrMake, remember } from '@quendal/data/remember'
import { recordOf } from '@quendal/data/stored-values'
import { actionRunnerOf, newOpId, type TaskHost } from '@quendal/data/tasks'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { pageStorage, storedJson } from '@quendal/kit/page-storage'
import type { ImportTarget, ProjectPlace } from './project-place'
import type { ImportSource, TaskTreeItem } from './task-tree'

type Ids = readonly (readonly [record: string, id: string])[]

/** What the next page needs to go on with an import. */
interface KeptImport {
  readonly target: ImportTarget
  readonly place?: ProjectPlace | undefined
  readonly tasks: Ids
  readonly operationIds: Ids
}

/** An import that may have broken off. The next one goes on with it, so that nothing comes twice. */
export class BegunImport {
  readonly target: ImportTarget
  place: ProjectPlace | undefined
  /** The ids of the tasks that exist already, by the ids of the items they were made from. */
  readonly tasks: Map<string, string>
  /**
   * The ids of requests whose outcome nobody knows. The service runs a request once, however often it is sent under the
   * same id.
   */
  readonly #operationIds: Map<string, string>
  readonly #keep: (kept: KeptImport) => void

  constructor(
    { target, place, tasks = [], operationIds = [] }: Partial<KeptImport> & Pick<KeptImport, 'target'>,
    keep = (_: KeptImport) => {},
  ) {
    this.target = target
    this.place = place
    this.tasks = new Map(tasks)
    this.#operationIds = new Map(operationIds)
    this.#keep = keep
  }

  /** Before each request, since the page may end before its answer. */
  keep(): void {
    const { target, place, tasks } = this
    this.#keep({ target, place, tasks: [...tasks], operationIds: [...this.#operationIds] })
  }

  isFor(target: ImportTarget): boolean {
    if (target.kind === 'existing') return target.projectId === this.place?.projectId
    const name = target.kind === 'new' ? target.name : undefined
    return target.kind === this.target.kind && (this.target.kind !== 'new' || this.target.name === name)
  }

  /** The host for one of the records that the import makes. It writes nothing once the signal is aborted. */
  hostFor(record: string, host: TaskHost, signal: AbortSignal): TaskHost {
    const { organization } = host
    return {
      db: host.db,
      ...(organization && { organization: () => organization() }),
      person: () => host.person(),
      changes: async () => {
        const runner = await actionRunnerOf(host)
        return {
          run: async (action, organizationId, args) => {
            signal.throwIfAborted()
            const operationId = getOrMake(this.#operationIds, record, newOpId)
            this.keep()
            const outcome = await runner.run(action, organizationId, args, operationId)
            // After a refusal the next try is a new request, so it gets a new id.
            if (!outcome.row) this.#operationIds.delete(record)
            return outcome
          },
        }
      },
    }
  }
}

/** An import of which nothing is left to do. */
interface EndedImport {
  readonly id: string
  readonly taskCount: number
  /** The name of the project that has the tasks now. */
  readonly project: string
}

interface Entry {
  /** Of one writing: another window may have gone on since. */
  readonly stamp: string
  readonly begun?: KeptImport
  readonly ended?: EndedImport
}

/** It names tasks, so it begins as all does that applets keep: that goes when somebody signs out. */
const STORED = 'quendal.applets.task-imports'
const MOST_STORED = 50

/** Used in place of the page's storage where that is missing or full. */
const onlyHere = new Map<string, Entry>()
/** The imports of this page, with the writing that each has come to. */
const running = new Map<string, { readonly stamp: string; readonly import: BegunImport }>()

const storedEntries = () =>
  new Map(Object.entries(recordOf(storedJson(pageStorage('localStorage'), STORED)))) as Map<string, Entry>

const entryOf = (key: string): Entry | undefined => onlyHere.get(key) ?? storedEntries().get(key)

function write(key: string, entry: Omit<Entry, 'stamp'>): string {
  const stamp = crypto.randomUUID()
  const entries = storedEntries()
  remember(entries, key, { stamp, ...entry }, MOST_STORED)
  const storage = pageStorage('localStorage')
  const isStored = nullIfThrown(() => storage?.setItem(STORED, JSON.stringify(Object.fromEntries(entries))) ?? storage)
  if (isStored) onlyHere.delete(key)
  else remember(onlyHere, key, { stamp, ...entry })
  return stamp
}

function started(key: string, from: Partial<KeptImport> & Pick<KeptImport, 'target'>): BegunImport {
  const one: BegunImport = new BegunImport(from, (begun) => {
    remember(running, key, { stamp: write(key, { begun }), import: one })
  })
  return one
}

const outlineOf = (items: readonly TaskTreeItem[]): unknown[] =>
  items.map(({ id, title, children = [] }) => [id, title, outlineOf(children)])

/**
 * Names what is imported, by whom, and for which organization: two of them may have the same list. Ticks are no part of it,
 * since they may change between two tries.
 */
export const importKeyOf = (
  person: string,
  home: string | undefined,
  { kind, title }: ImportSource,
  items: readonly TaskTreeItem[],
): string => JSON.stringify([person, home, kind, title, outlineOf(items)])

/** Kept for the time after a reload, and for the other windows. */
export const begunImports = {
  get(key: string): BegunImport | undefined {
    const { stamp = '', begun } = entryOf(key) ?? {}
    if (!begun) return undefined
    const here = running.get(key)
    if (here?.stamp === stamp) return here.import
    const one = started(key, begun)
    remember(running, key, { stamp, import: one })
    return one
  },
  begin(key: string, target: ImportTarget): BegunImport {
    const known = begunImports.get(key)
    if (known?.isFor(target)) return known
    const fresh = started(key, { target })
    fresh.keep()
    return fresh
  },
  end(key: string, project: string): EndedImport {
    const ended = { id: crypto.randomUUID(), taskCount: begunImports.get(key)?.tasks.size ?? 0, project }
    write(key, { ended })
    return ended
  },
  /** The last one that ended, for whoever would import the same once more. */
  ended: (key: string): EndedImport | undefined => entryOf(key)?.ended,
}
