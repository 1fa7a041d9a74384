import { globalSlot } from '@quendal/kit/global-slot'

/** Joins every press to the watch for presses without an effect. Whoever registers a reporter adds the functions. */
export interface DeadClickSlot {
  reporter: ((report: { label: string; path: string }) => void) | null
  readonly seen: Set<string>
  /** Runs a handler, and notes whether it handed the press off: to another element, a window, a picker. */
  runNotingHandOff?(target: Element, run: () => unknown): { returned: unknown; handedOff: boolean }
  watch?(target: Element): void
}

export const deadClickSlot = () =>
  globalSlot<DeadClickSlot>('quendal.design-system.dead-click', () => ({ reporter: null, seen: new Set() }))

/** Runs a press handler and answers what it returned. One that did nothing visible so far is watched. */
export function runWatchingDeadClick(target: Element, run: () => unknown): unknown {
  const slot = deadClickSlot()
  const { returned, handedOff } = slot.runNotingHandOff?.(target, run) ?? { returned: run(), handedOff: false }
  if (returned === undefined && !handedOff) slot.watch?.(target)
  return returned
}
