import type { Emptying } from './emptying'

/** What several services of a running copy share. All else belongs to one service alone. */
export interface RunState {
  /** Never reset. No new work begins once it is set. */
  quitting: boolean
  /** How many removals and account switches are closing windows. Meanwhile the last window closing is no quit. */
  removing: number
  readonly emptying: Emptying
  /** The listed apps whose launcher was asked for: each gets one try. */
  readonly dockAsked: Set<string>
}

export function newRunState(emptying: Emptying): RunState {
  return { quitting: false, removing: 0, emptying, dockAsked: new Set() }
}

export async function whileRemoving(state: Pick<RunState, 'removing'>, work: () => unknown): Promise<void> {
  state.removing++
  try {
    await work()
  } finally {
    state.removing--
  }
}
