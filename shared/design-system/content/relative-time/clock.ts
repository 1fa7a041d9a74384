import { globalSlot } from '@quendal/kit/global-slot'

const PERIOD_MS = 30_000

const clock = () =>
  globalSlot<{ listeners: Set<() => void>; timer?: ReturnType<typeof setTimeout> }>(
    'quendal.design-system.clock',
    () => ({ listeners: new Set() }),
  )

function waitForTick(): void {
  clock().timer = setTimeout(tick, PERIOD_MS - (Date.now() % PERIOD_MS))
}

function tick(): void {
  waitForTick()
  for (const listener of [...clock().listeners]) listener()
}

/** Calls the listener on every half minute. One timer serves the page, and runs only while somebody listens. */
export function listenToClock(listener: () => void): () => void {
  const { listeners } = clock()
  if (listeners.size === 0) waitForTick()
  listeners.add(listener)
  return () => {
    listeners.delete(listener)
    if (listeners.size === 0) clearTimeout(clock().timer)
  }
}

/** The whole periods since the epoch. */
export const clockValue = (): number => Math.floor(Date.now() / PERIOD_MS)
