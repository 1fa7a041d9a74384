import type { BackendApi } from '@quendal/backend'
import type { RunTierReader } from '../context/page-scope'
import type { ReadTurnDefaults } from '../context/turn-defaults'
import type { EngineContext } from '../engine/options'
import type { SendOutcome, SendRequest } from '../engine/send-request'
import type { QueueBackend } from '../queue/start-queued'
import type { RunRegistry } from '../registry'
import type { HandleHost } from '../run/handle'
import type { ServerRecord } from '../turn'
import type { WorkflowHost } from '../workflow/start'

export interface ResolvedShortcut {
  readonly refused?: string
  /** What the shortcut starts, as fields of a start. */
  readonly target?: ServerRecord
  readonly variables?: ServerRecord
  readonly context?: ServerRecord
  readonly modelOverrides?: ServerRecord
  readonly userInput?: string
  readonly surfaceName?: string | null
}

/** Knows the saved shortcuts. */
export interface ShortcutSource {
  resolve(shortcutId: string, scope: ServerRecord): ResolvedShortcut | Promise<ResolvedShortcut>
}

/** What starts need of the engine. */
export interface StartHost extends WorkflowHost, Omit<HandleHost, 'runs' | 'continueRun' | 'dryRunNext'> {
  readonly context: () => EngineContext | Promise<EngineContext>
  readonly runs: RunRegistry
  readonly shortcuts?: ShortcutSource
  readonly runTier?: RunTierReader
  readonly turnDefaults?: ReadTurnDefaults
  readonly api?: BackendApi
  readonly queueBackendOf?: (conversationId: string) => Promise<QueueBackend>
  readonly send: (request: SendRequest) => Promise<SendOutcome>
}
