import { globalSlot } from '@quendal/kit/global-slot'
import { fieldOf } from '@quendal/kit/unknown-value'
import type { ServerRecord } from '../turn/state'

/** Something about a chat that its makers should hear of, though nobody else can act on it. */
export interface ChatDiagnostic {
  readonly source: string
  readonly message: string
  readonly operation?: string
  readonly code?: string
  readonly status?: number
  readonly name?: string
  readonly level?: string
  readonly recoverable?: boolean
  readonly requestId?: string
  readonly conversationId?: string
  readonly callSite?: string
  readonly durable?: boolean
  readonly dedupeDiscriminator?: string
  readonly stack?: string
  readonly raw?: ServerRecord
}

interface DiagnosticsPort {
  record?(diagnostic: ChatDiagnostic): unknown
  capture?(error: Error, about: { readonly area: string; readonly code: string; readonly detail: ChatDiagnostic }): void
}

interface DiagnosticsSlot {
  binding?: { port(): DiagnosticsPort | null | undefined }
  /** A host that binds its port later calls this, and gets what was held for it. */
  deliverHeld?: () => void
}

interface Held {
  diagnostics: ChatDiagnostic[]
  hasWarned: boolean
}

const HELD_DIAGNOSTICS = 100

const slot = () => globalSlot<DiagnosticsSlot>('quendal.api.diagnostics.binding', () => ({}))
const held = () =>
  globalSlot<Held>('quendal.intelligence.held-diagnostics', () => ({ diagnostics: [], hasWarned: false }))

let ids = 0
const newId = () => `chat-diagnostic-${++ids}`

function readPort(): DiagnosticsPort | null {
  try {
    return slot().binding?.port() ?? null
  } catch {
    // A host whose port fails counts as one that takes no diagnostics yet.
    return null
  }
}

function deliver(port: DiagnosticsPort, diagnostic: ChatDiagnostic): unknown {
  if (port.record) return port.record(diagnostic)
  const { message, name, stack, source, code = source } = diagnostic
  const error = Object.assign(new Error(message), { ...(name && { name }), ...(stack && { stack }) })
  port.capture?.(error, { area: source, code, detail: diagnostic })
  return newId()
}

function deliverHeldDiagnostics(): void {
  const port = readPort()
  if (!port) return
  for (const diagnostic of held().diagnostics.splice(0)) {
    try {
      deliver(port, diagnostic)
    } catch {
      // A report that fails has nobody left to tell.
    }
  }
}

/** Names the host that takes them. It gets what was held until now. */
export function bindDiagnostics(port: DiagnosticsPort): void {
  slot().binding = { port: () => port }
  deliverHeldDiagnostics()
}

/** Hands the diagnostic to the host, or holds it until there is one. It answers the diagnostic's id, and never throws. */
export function recordChatDiagnostic(diagnostic: ChatDiagnostic): unknown {
  try {
    slot().deliverHeld ??= deliverHeldDiagnostics
    const port = readPort()
    if (port) {
      deliverHeldDiagnostics()
      return deliver(port, diagnostic)
    }
    const waiting = held()
    if (!waiting.hasWarned) {
      const what = `"${textOfField(diagnostic, 'source')}: ${textOfField(diagnostic, 'message')}"`
      const until = '(configureChat, or bindDiagnostics from @quendal/api/diagnostics/bind)'
      console.warn(
        `[quendal/api] A diagnostic was recorded before the host could take it (${what}). It is held and delivered once ` +
          `the host is configured ${until}.`,
      )
    }
    waiting.hasWarned = true
    waiting.diagnostics = [...waiting.diagnostics, diagnostic].slice(-HELD_DIAGNOSTICS)
  } catch {
    // Telling of a fault must never become one.
  }
  return newId()
}

const textOfField = (diagnostic: ChatDiagnostic, name: string) => String(fieldOf(diagnostic, name))
