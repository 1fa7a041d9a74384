import type { HostConnection } from './connect-to-host'

/** Tells the host of the page's own errors. Those that repeat are told again with their number, and not each time. */
export function reportPageErrors({ tell, isKnown }: HostConnection): void {
  const tellEveryMs = 500
  const mostErrors = 20
  const errors = new Map<string, { kind: string; message: string; where: string; count: number }>()
  const untold = new Set<string>()

  function tellNow(): void {
    for (const key of untold) tell('error', { ...errors.get(key) })
    untold.clear()
  }
  function note(kind: string, value: unknown, where = ''): void {
    let message = 'Unknown error'
    try {
      const text = value instanceof Error ? value.message : String(value ?? '')
      message = text.slice(0, 400) || message
    } catch {
      // An object that refuses to become a text.
    }
    const key = `${kind} ${message}`
    const error = errors.get(key) ?? { kind, message, where, count: 0 }
    if (!errors.has(key) && errors.size >= mostErrors) return
    error.count += 1
    errors.set(key, error)
    if (untold.size === 0) setTimeout(tellNow, tellEveryMs)
    untold.add(key)
  }

  addEventListener('error', ({ error, message, lineno, colno }) => {
    if (message && !isKnown(error)) note('error', error ?? message, lineno ? `line ${lineno}:${colno}` : '')
  })
  addEventListener('unhandledrejection', ({ reason }) => {
    if (!isKnown(reason)) note('rejection', reason?.message ?? reason)
  })
  const write = console.error.bind(console)
  console.error = (...parts: unknown[]) => {
    write(...parts)
    if (!parts.some(isKnown))
      note('console', parts.map((part) => (part instanceof Error ? part.message : part)).join(' '))
  }
}
