/** What the service sent, as it came. Whoever reads it checks its fields. */
export type ServerRecord = Readonly<Record<string, unknown>>

export interface ToolEventWire {
  readonly event: string
  readonly call_id: string
  readonly tool_name: string
  readonly message: string | null
  readonly timestamp: number | null
  readonly data: unknown
}

export interface ToolCall {
  readonly callId: string
  readonly name: string
  readonly status: 'running' | 'done' | 'failed' | 'delegated'
  readonly message: string | null
  readonly steps: readonly string[]
  /** The length of the text that the call appeared after. */
  readonly textOffset: number
  /** By the service's clock. */
  readonly startedAt: number | null
  readonly endedAt: number | null
  /** Merged from all its events. */
  readonly data: ServerRecord | null
  readonly events: readonly unknown[]
  /** Set while the call waits for a person. */
  readonly parkedOn?: { readonly actionRequestId: string; readonly holdUntil: string } | null
}

/** A run of another agent that a tool call has started. */
export interface ChildRun {
  readonly operationId: string
  /** The tool call that started it. */
  readonly ownerCallId: string | null
  readonly status: 'running' | 'done' | 'failed'
  readonly label: string | null
  readonly childConversationId: string | null
  readonly text: string
  readonly tools: readonly ToolCall[]
  readonly reasoning: string
}

export interface Reasoning {
  readonly active: boolean
  /** The last 4000 characters of `text`. */
  readonly tail: string
  readonly text: string
  readonly startedAt: number | null
  readonly endedAt: number | null
  readonly spentMs: number
  /** When the current stretch of reasoning began. */
  readonly openSince: number | null
}

export interface RowBlock {
  readonly index: number
  readonly type: string
  readonly start: number
  /** Null while the block is open. */
  readonly end: number | null
  readonly block: ServerRecord | null
  /** What an open block holds so far. */
  readonly value?: unknown
  /** Only set when the block was closed before it was whole. */
  readonly complete?: false
}

export interface RowRegion {
  readonly index: number
  readonly region: number
  readonly kind: string
  readonly display: string
  readonly language: string | null
  readonly start: number
  /** Null while the region is open, like `complete`. */
  readonly end: number | null
  readonly complete: boolean | null
  readonly rows: number | null
  readonly container: readonly string[]
}

export interface RowPart {
  readonly part: number
  readonly textStart: number
  /** In the order of their `index`. */
  readonly blocks: readonly RowBlock[]
  readonly grown: string
  /** The length of `grown` before it last grew; gone at the next event that changes the structure. */
  readonly lastGrowFrom?: number
  readonly regions: readonly RowRegion[]
}

export interface RowReasoning {
  readonly reasoning: number
  readonly position: number
  readonly tag: string
  readonly label: string | null
  readonly text: string
  /** Null while it is open. */
  readonly complete: boolean | null
}

export interface ContentBlock {
  readonly blockId: string
  readonly kind: string
  readonly value: ServerRecord
}

/** The structure of one of the messages that the answer's text is made of. */
export interface MessageRow {
  readonly messageId: string
  /** Where in the turn's text the row begins. */
  readonly textStart: number
  readonly parts: readonly RowPart[]
  /** The parts as they were saved. */
  readonly saved: readonly SavedPart[] | null
  readonly content?: ContentBlock
  readonly reasoning?: readonly RowReasoning[]
  /** Why the service sends no blocks for this row. */
  readonly degraded?: string
  /** The service sends blocks for this row. */
  readonly v2?: true
}

export type SavedPart = ServerRecord & { readonly text: string }

/** A finished piece of the answer, or a message that the person sent in while it ran. */
export type Segment =
  | { readonly kind: 'answer'; readonly text: string; readonly rowId: string | null }
  | { readonly kind: 'delivered'; readonly text: string; readonly messageId: string | null }

export interface Citation {
  readonly citation: ServerRecord
  readonly blockIndex: number | null
  /** The length of the text when the citation came. */
  readonly at: number
}

/** One streamed answer, as far as it has come. Nothing in it is ever changed in place. */
export interface TurnState {
  readonly segments: readonly Segment[]
  /** The text since the last delivered message, with its thinking tags. */
  readonly text: string
  readonly status: 'streaming' | 'complete' | 'failed'
  /** The saved message that the text belongs to. */
  readonly rowId: string | null
  /** The message that is kept free for the text until it is saved. */
  readonly reservedId: string | null
  readonly error: string | null
  readonly tools: readonly ToolCall[]
  readonly reasoning: Reasoning
  readonly phase: string | null
  readonly warnings: readonly ServerRecord[]
  readonly modelSwap: string | null
  readonly contextReceipt: ServerRecord | null
  readonly pageChanges: ServerRecord | null
  readonly contextState: ServerRecord | null
  readonly contextTrims: readonly ServerRecord[]
  readonly directives: readonly ServerRecord[]
  readonly citations: readonly Citation[]
  readonly rows: readonly MessageRow[]
  readonly childRuns: readonly ChildRun[]
}

const NONE: readonly never[] = Object.freeze([])

export const INITIAL_TURN_STATE: TurnState = Object.freeze({
  segments: NONE,
  text: '',
  status: 'streaming',
  rowId: null,
  reservedId: null,
  error: null,
  tools: NONE,
  reasoning: Object.freeze({
    active: false,
    tail: '',
    text: '',
    startedAt: null,
    endedAt: null,
    spentMs: 0,
    openSince: null,
  }),
  phase: null,
  warnings: NONE,
  modelSwap: null,
  contextReceipt: null,
  pageChanges: null,
  contextState: null,
  contextTrims: NONE,
  directives: NONE,
  citations: NONE,
  rows: NONE,
  childRuns: NONE,
})
