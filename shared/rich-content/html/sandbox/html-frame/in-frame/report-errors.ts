import type { TellParent } from './tell-parent'

/** Tells the page around of errors that the framed page leaves uncaught: each once, and not many. */
export function reportErrors(tell: TellParent): void {
  if (window === window.parent) return
  const mostReports = 5
  const sent = new Set<string>()

  function report(kind: 'error' | 'rejection', value: unknown, source = '', line = 0, column = 0): void {
    let message = 'Unknown error'
    try {
      message = String(value ?? '').slice(0, 300) || message
    } catch {
      // An object that refuses to become a text.
    }
    if (sent.size >= mostReports || sent.has(message)) return
    sent.add(message)
    tell({
      type: 'orvek-html-page:error',
      kind,
      message,
      source: String(source).slice(0, 200),
      line: Math.trunc(line),
      column: Math.trunc(column),
    })
  }

  addEventListener('error', ({ message, filename, lineno, colno }) => {
    if (message) report('error', message, filename ?? '', lineno || 0, colno || 0)
  })
  addEventListener('unhandledrejection', ({ reason }) => report('rejection', reason?.message ?? reason))
}
