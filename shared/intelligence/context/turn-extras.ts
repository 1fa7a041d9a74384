import type { ServerRecord } from '../turn/state'

/** What a turn takes along beside its message, in the form in which it travels. */
export interface TurnExtras {
  /** Files and other parts of the message. */
  readonly parts: readonly ServerRecord[]
  /** Context items by their key. */
  readonly context: ServerRecord
  /** Further fields of the turn request. */
  readonly fields: ServerRecord
  readonly mcp: readonly unknown[]
  /** What the page can do for the agent. */
  readonly capabilities: readonly string[]
  /** The state of these capabilities. */
  readonly state: ServerRecord
}
