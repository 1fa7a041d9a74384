/*
 * Declares the events that change a turn, as unions told apart by `type`; nothing here runs.
 * `TurnEvent` is all that the turn store takes, and it includes `RowEvent`, the part that
 * `reduceRows` turns into message rows. Row events carry an address instead of an object, and the
 * reducer looks up what they mean, so they have to come in order for each address.
 */
import type { ContentBlock, SavedPart, ServerRecord } from './state'

export type ToolEventName =
  | 'tool_started'
  | 'tool_progress'
  | 'tool_step'
  | 'tool_result_preview'
  | 'tool_completed'
  | 'tool_error'
  | 'tool_delegated'

/**
 * All tool events share the one `type`; which step it was stands in `event`. `callId` ties the
 * events of one call together.
 */
export interface ToolEvent {
  readonly type: 'tool'
  readonly event: ToolEventName
  readonly callId: string
  readonly name: string
  readonly message?: string
  readonly timestamp?: number
  readonly data?: ServerRecord
}

/**
 * `reduceRows` takes any row event with a `part` for one that changes a part. A new event with
 * this field therefore also needs a case in `reducePart`.
 */
interface InPart {
  readonly messageId: string
  readonly part: number
}

/**
 * `index` is the block's number within its part and decides the order of the blocks there,
 * whatever order they arrive in.
 */
interface InBlock extends InPart {
  readonly index: number
}

/**
 * Region numbers count within their block: a region is found by `index` and `region` together.
 */
interface InRegion extends InBlock {
  readonly region: number
}

/** What changes the structure of a message that is saved block by block. */
export type RowEvent =
  | ({ readonly type: 'part_open' } & InPart)
  | ({ readonly type: 'block_open'; readonly blockType: string; readonly start: number } & InBlock)
  | ({ readonly type: 'block_partial'; readonly value: unknown } & InBlock)
  | ({
      readonly type: 'block_close'
      readonly end: number
      /**
       * False is kept on the block; true leaves no mark there.
       */
      readonly complete: boolean
      /**
       * A `type` or `start` in here wins over what the opening event said.
       */
      readonly block: ServerRecord
    } & InBlock)
  | ({ readonly type: 'block_retract' } & InBlock)
  | ({ readonly type: 'block_grow'; readonly end: number; readonly text: string } & InBlock)
  | ({
      readonly type: 'region_open'
      readonly kind: string
      readonly display: string
      readonly language: string | null
      readonly start: number
      readonly container: readonly string[]
    } & InRegion)
  | ({ readonly type: 'region_partial'; readonly rows: number } & InRegion)
  | ({
      readonly type: 'region_close'
      readonly end: number
      readonly complete: boolean
      /**
       * Null keeps the language given when the region was opened.
       */
      readonly language: string | null
    } & InRegion)
  | {
      /**
       * Reasoning belongs to the message and not to one of its parts, so it is found by
       * `messageId` and its own number.
       */
      readonly type: 'reasoning_open'
      readonly messageId: string
      readonly reasoning: number
      readonly position: number
      readonly tag: string
      readonly label: string | null
    }
  | {
      readonly type: 'reasoning_grow'
      readonly messageId: string
      readonly reasoning: number
      /**
       * Only the new piece, which is added to the text so far.
       */
      readonly text: string
    }
  | {
      readonly type: 'reasoning_close'
      readonly messageId: string
      readonly reasoning: number
      readonly complete: boolean
      /**
       * Takes the reasoning out of the row altogether; `complete` then has no effect.
       */
      readonly withdrawn?: true
    }
  | { readonly type: 'message_blocks'; readonly messageId: string; readonly parts: readonly SavedPart[] }
  | { readonly type: 'blocks_ack'; readonly messageId: string }
  | { readonly type: 'blocks_degraded'; readonly messageId: string; readonly reason?: string }

/** What the turn store is fed with. */
export type TurnEvent =
  | { readonly type: 'text'; readonly delta: string }
  | { readonly type: 'complete' }
  | { readonly type: 'failed'; readonly error: string }
  | { readonly type: 'saved'; readonly rowId: string }
  | { readonly type: 'reserved'; readonly rowId: string }
  | { readonly type: 'discard' }
  | ToolEvent
  | {
      readonly type: 'tool_held'
      readonly callId: string
      readonly name: string
      readonly actionRequestId: string
      readonly holdUntil: string
    }
  | { readonly type: 'tool_receipt'; readonly callId: string | null; readonly receipt: object }
  | { readonly type: 'reasoning'; readonly state: 'started' | 'stopped' }
  | { readonly type: 'reasoning_text'; readonly delta: string }
  | { readonly type: 'phase'; readonly phase: string }
  | { readonly type: 'warning'; readonly warning: ServerRecord }
  | { readonly type: 'model_swap'; readonly text: string }
  | { readonly type: 'context_receipt'; readonly receipt: ServerRecord }
  | { readonly type: 'page_changes'; readonly record: ServerRecord }
  | { readonly type: 'context_state'; readonly state: ServerRecord }
  | { readonly type: 'context_trimmed'; readonly trim: ServerRecord }
  | { readonly type: 'directive'; readonly receipt: ServerRecord }
  | { readonly type: 'citation'; readonly citation: ServerRecord; readonly blockIndex: number | null }
  | RowEvent
  | {
      /**
       * Both `child_run` shapes have the same `type`, so a reader must also test `phase` before it
       * can use `label` or `status`. `operationId` is in both and pairs a close with its open.
       */
      readonly type: 'child_run'
      readonly phase: 'open'
      readonly operationId: string
      readonly label: string | null
      readonly childConversationId: string | null
    }
  | {
      readonly type: 'child_run'
      readonly phase: 'close'
      readonly operationId: string
      readonly status: 'success' | 'failed' | 'cancelled'
    }
  | { readonly type: 'content_ir'; readonly block: ContentBlock }
  | { readonly type: 'delivered'; readonly text: string; readonly messageId: string | null }
