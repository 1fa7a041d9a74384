import type { OpenWindows } from '@quendal/agents-ui/kept-words/open-windows'
import type { OrvekTransport } from '@quendal/backend/transport'
import type { RunEngineOptions } from '@quendal/intelligence/engine'
import type { InboxLine } from '@quendal/intelligence/queue'
import type { RunStore } from '@quendal/intelligence/run'
import type { ServerRecord, TurnStore } from '@quendal/intelligence/turn'
import type { PageStorage } from '@quendal/kit/page-storage'
import type { Asked } from './question'
import type { BrokenOff, SavedMessage } from './saved-chat'

/** The answer that is being written. */
export interface Answer {
  /** The person's message, until the service has saved it. */
  readonly words: string | null
  readonly run: Pick<RunStore, 'getSnapshot' | 'subscribe'>
  readonly message: TurnStore
  stop(): Promise<void>
  /** Offered while the provider of the model has a problem. */
  retryNow(): Promise<boolean>
  cancelRetry(): Promise<boolean>
}

export interface ChatSnapshot {
  readonly draft: string
  readonly messages: readonly SavedMessage[]
  /** The turns that were not finished. */
  readonly brokenOff: ReadonlyMap<string, BrokenOff>
  readonly answer: Answer | null
  /** Messages that wait for the agent. */
  readonly waiting: readonly InboxLine[]
  /** Messages that were sent, and of which nobody knows yet whether the service has them. */
  readonly unconfirmed: readonly string[]
  readonly notice: string | null
  /** The message that failed is back in the field, and can be sent again. */
  readonly canRetry: boolean
  /** What the agent asks the person, and waits for. */
  readonly asked: Asked | null
  /** The chat was read since the window is open. */
  readonly isRead: boolean
}

export interface ChatOptions {
  readonly transport: OrvekTransport
  readonly person: string
  readonly organizationId: string
  readonly conversationId: string
  /** An agent's id, or `mandate:<key>`. */
  readonly agent: string
  /** The screen that the chat belongs to. */
  readonly surface: string
  /** What the service has saved; null when there is no such conversation yet. */
  readonly readMessages: () => Promise<readonly SavedMessage[] | null>
  readonly storage: PageStorage | undefined
  /** Without it, this window counts as the only one. */
  readonly windows?: OpenWindows
  readonly engine?: Partial<RunEngineOptions>
  /** What goes along with each message. */
  readonly turn?: () => ServerRecord
}

export const UNREAD_CHAT: ChatSnapshot = {
  draft: '',
  messages: [],
  brokenOff: new Map(),
  answer: null,
  waiting: [],
  unconfirmed: [],
  notice: null,
  canRetry: false,
  asked: null,
  isRead: false,
}
