/*
 * Describes what starting a run needs from its surroundings: the context, the registry of runs, a
 * way to send, and optional sources for shortcuts, tiers, defaults and queues.
 */
import type { BackendApi } from '@quendal/backend'
import type { RunTierReader } from '../context/page-scope'
import type { ReadTurnDefaults } from '../context/turn-defaults'
import type { EngineContext } from '../engine/options'
import type { SendOutcome, SendRequest } from '../engine/send-request'
import type { QueueBackend } from '../queue/start-queued'
import type { RunRegistry } from '../registry'
import type { HandleHost } from '../run/handle'
import type { WorkflowHost } from '../workflow/start'
import type { ShortcutSource } from './shortcut'

export interface StartHost extends WorkflowHost, Omit<HandleHost, 'runs' | 'continueRun' | 'dryRunNext'> {
  readonly context: () => EngineContext | Promise<EngineContext>
  /**
   * Required here, while adopting copes with a host that has no registry. The router reads live
   * runs and the facts of a conversation's last run from it.
   */
  readonly runs: RunRegistry
  readonly shortcuts?: ShortcutSource
  readonly runTier?: RunTierReader
  readonly turnDefaults?: ReadTurnDefaults
  readonly api?: BackendApi
  readonly queueBackendOf?: (conversationId: string) => Promise<QueueBackend>
  readonly send: (request: SendRequest) => Promise<SendOutcome>
}
