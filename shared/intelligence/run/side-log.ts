export interface LoggedSideEvent {
  readonly kind: string
  readonly data: unknown
}

export type SideWatcher = (event: LoggedSideEvent) => void

/** What a run brings beside its answer, such as media. Whoever comes late hears everything. */
export interface SideLog {
  readonly events: readonly LoggedSideEvent[]
  push(event: LoggedSideEvent): void
  /** Returns the function that ends the watching. */
  watch(watcher: SideWatcher): () => void
}

function tell(watcher: SideWatcher, event: LoggedSideEvent): void {
  try {
    watcher(event)
  } catch (failure) {
    console.error('intelligence: a side-event watcher threw', failure)
  }
}

export function createSideLog(): SideLog {
  const events: LoggedSideEvent[] = []
  const watchers = new Set<SideWatcher>()
  return {
    events,
    push(event) {
      events.push(event)
      for (const watcher of [...watchers]) tell(watcher, event)
    },
    watch(watcher) {
      const before = [...events]
      watchers.add(watcher)
      for (const event of before) {
        // It may have left meanwhile.
        if (!watchers.has(watcher)) break
        tell(watcher, event)
      }
      return () => void watchers.delete(watcher)
    },
  }
}
