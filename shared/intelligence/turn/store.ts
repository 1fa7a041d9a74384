/*
 * Folds a stream of events into one immutable snapshot and tells listeners when it has become
 * another object. Each event first picks the child run it may belong to, then goes through one
 * reducer, then past the clock that times reasoning. A step that changes nothing hands back the
 * object it was given, and this identity decides whether anything is published. The owed blank
 * line, the checkpoint, the answer tracker and the shelf of receipts live beside the snapshot, so
 * events must be applied in the order they came.
 */
import { createListeners } from '@quendal/kit/listeners'
import { AnswerTracker } from './answer-tracker'
import type { RowEvent, TurnEvent } from './events'
import { ReceiptShelf } from './receipts'
import { movedPast, newRow, reduceRows, withoutGrowMarks } from './rows'
import { type ChildRun, INITIAL_TURN_STATE, type Reasoning, type ToolCall, type TurnState } from './state'
import { childInFocus, newToolCall, ownerOfNextChild, withToolEvent } from './tools'
import { keepReader } from './visible-text'

/** One streamed answer as it builds up. Screens listen to it. */
export interface TurnStore {
  subscribe(listener: () => void): () => void
  /**
   * Gives the same object until an event changes something, so two snapshots can be compared by
   * identity.
   */
  getSnapshot(): TurnState
  apply(event: TurnEvent): void
}

const TAIL_LENGTH = 4000
const PARAGRAPH_BREAK = '\n\n'

/**
 * Before one of these is reduced, `lastGrowFrom` is taken off the rows, so a mark describes the
 * latest growth alone. Plain text is not listed and leaves the marks standing.
 */
const CLEARS_GROW_MARKS = new Set<TurnEvent['type']>([
  'block_grow',
  'block_open',
  'block_partial',
  'block_close',
  'block_retract',
  'region_open',
  'region_partial',
  'region_close',
  'part_open',
  'message_blocks',
  'blocks_degraded',
  'content_ir',
  'reserved',
  'delivered',
  'discard',
  'complete',
  'failed',
])

/** While another agent is running, these events belong to its run, and not to the answer itself. */
const GOES_TO_CHILD = new Set<TurnEvent['type']>(['text', 'reasoning', 'reasoning_text'])

/** How much there was of everything when the latest message was reserved. */
interface Checkpoint {
  /**
   * Lengths are enough to go back to, because text and lists grow at their end and can be sliced.
   */
  readonly text: number
  readonly tools: number
  readonly citations: number
  readonly childRuns: number
  readonly reasoning: number
  /**
   * Kept because the first text of an attempt uses up the debt. A retry after a discard has to
   * find it again.
   */
  readonly owesBreak: boolean
}

const lengthsOf = ({ text, tools, citations, childRuns, reasoning }: TurnState) => ({
  text: text.length,
  tools: tools.length,
  citations: citations.length,
  childRuns: childRuns.length,
  reasoning: reasoning.text.length,
})

/**
 * Finds the child by identity, so it must be taken from this very turn. An older copy would match
 * nothing.
 */
const changedChild = (turn: TurnState, child: ChildRun, change: Partial<ChildRun>): TurnState => ({
  ...turn,
  childRuns: turn.childRuns.map((one) => (one === child ? { ...one, ...change } : one)),
})

/** Ends the running child runs, or those of one tool call. */
function endedChildren(turn: TurnState, status: 'done' | 'failed', owner?: string): readonly ChildRun[] {
  // Runs with no known owner end here only when no owner is given, as on `complete` and `failed`.
  const ends = (run: ChildRun) => run.status === 'running' && (owner === undefined || run.ownerCallId === owner)
  return turn.childRuns.some(ends)
    ? turn.childRuns.map((run) => (ends(run) ? { ...run, status } : run))
    : turn.childRuns
}

/**
 * Text or blocks of reasoning start the clock only the first time. Once a stretch has ended, it
 * takes an explicit `started` to open another.
 */
const beginsReasoning = (event: TurnEvent, { startedAt }: Reasoning) =>
  (event.type === 'reasoning' && event.state === 'started') ||
  (startedAt === null && ['reasoning_text', 'reasoning_open', 'reasoning_grow'].includes(event.type))

/** Reads nothing but the event's own new text, however long the answer is. */
export function createTurnStore(): TurnStore {
  const { subscribe, tell } = createListeners(
    'intelligence: a message store listener threw; the others were still told',
  )
  const tracker = new AnswerTracker()
  // The callback reads `store`, which is declared further down, so it may run only after that
  // declaration.
  const receipts = new ReceiptShelf(({ callId = null, receipt }) =>
    store.apply({ type: 'tool_receipt', callId, receipt }),
  )
  let state = INITIAL_TURN_STATE
  // Unset until a message is reserved, and again after a delivered message; a discard then does
  // nothing.
  let checkpoint: Checkpoint | undefined
  /** A blank line has to come before the next text, which belongs to another message. */
  let owesBreak = false

  function withText(turn: TurnState, delta: string): TurnState {
    // Whitespace on either side of the seam already parts the messages. 'Hello' and 'World' get
    // the blank line, 'Hello' and '\nWorld' do not.
    const needsBreak = owesBreak && turn.text !== '' && !/\s$/.test(turn.text.slice(-1)) && !/^\s/.test(delta)
    owesBreak = false
    if (!needsBreak) return { ...turn, text: turn.text + delta }
    // The waiting row began at the old end of the text. With 'Hello' it moves from 5 to 7, so that
    // it starts at its own first word and not at the break.
    const rows = movedPast(turn.rows, turn.text.length, PARAGRAPH_BREAK.length)
    return { ...turn, rows, text: turn.text + PARAGRAPH_BREAK + delta }
  }

  function reserve(turn: TurnState, rowId: string): TurnState {
    // A repeated reservation must not renew the checkpoint, or a later discard would keep text of
    // the failed attempt.
    if (turn.reservedId === rowId) return turn
    // Has to come before the checkpoint, which records the debt. Text that came before any
    // reservation owes nothing.
    if (turn.reservedId !== null && turn.text !== '') owesBreak = true
    checkpoint = { ...lengthsOf(turn), owesBreak }
    // Row events can create a row before its message is reserved. There must be one row for each
    // id.
    const isKnown = turn.rows.some(({ messageId }) => messageId === rowId)
    return { ...turn, reservedId: rowId, rows: isKnown ? turn.rows : [...turn.rows, newRow(rowId, turn.text.length)] }
  }

  function discard(turn: TurnState): TurnState {
    const { reservedId, rowId, reasoning } = turn
    // Once the reserved message is the saved one, its text is final and stays.
    if (!checkpoint || reservedId === null || rowId === reservedId) return turn
    const cut = checkpoint
    owesBreak = cut.owesBreak
    const reserved = turn.rows.find(({ messageId }) => messageId === reservedId)
    // Blocks and reasoning of the row add nothing to the lengths below, so they are checked
    // separately.
    const isEmpty = !reserved?.reasoning?.length && !reserved?.parts.length
    const now = lengthsOf(turn)
    if (isEmpty && Object.entries(now).every(([name, length]) => cut[name as keyof typeof now] === length)) return turn

    // The tail is cut anew from the whole text. If 5000 characters are cut to 4500, the old tail
    // starts at 1000, but the new one must start at 500.
    const text = reasoning.text.slice(0, cut.reasoning)
    // Lists are cut by count: calls and child runs from before the checkpoint stay, with whatever
    // has happened to them since.
    return {
      ...turn,
      text: turn.text.slice(0, cut.text),
      tools: turn.tools.slice(0, cut.tools),
      citations: turn.citations.slice(0, cut.citations),
      childRuns: turn.childRuns.slice(0, cut.childRuns),
      reasoning: { ...reasoning, active: false, text, tail: text.slice(-TAIL_LENGTH) },
      rows: turn.rows
        .filter((row) => row.textStart < cut.text || row.messageId === reservedId || row.content)
        .map((row) => {
          // A row moved past a blank line returns to the cut. In 'Hello\n\nWor' the second row
          // goes from 7 back to 5, and the next text moves it to 7 again.
          const textStart = Math.min(row.textStart, cut.text)
          if (row.messageId !== reservedId) return textStart === row.textStart ? row : { ...row, textStart }
          // Both are optional, so they are left out rather than set to null. Other fields, such as
          // `v2`, outlive the failed attempt.
          const { reasoning: _reasoning, degraded: _degraded, ...kept } = row
          return { ...kept, textStart, parts: [], saved: null }
        }),
    }
  }

  function hold(turn: TurnState, event: Extract<TurnEvent, { type: 'tool_held' }>): TurnState {
    const { callId, name, actionRequestId, holdUntil } = event
    const known = turn.tools.find((call) => call.callId === callId)
    // A hold that arrives late must not park a call that has ended. A delegated call can still be
    // held.
    if (known?.status === 'done' || known?.status === 'failed') return turn
    const parked: ToolCall = {
      ...(known ?? newToolCall(callId, name, turn.text.length)),
      parkedOn: { actionRequestId, holdUntil },
    }
    return {
      ...turn,
      tools: known ? turn.tools.map((call) => (call === known ? parked : call)) : [...turn.tools, parked],
    }
  }

  function withRowEvent(turn: TurnState, event: RowEvent): TurnState {
    const rows = reduceRows(turn.rows, event, turn.text.length)
    if (rows === turn.rows) return turn
    const { reasoning } = turn
    const isWithdrawn = event.type === 'reasoning_close' && event.withdrawn === true
    // When the withdrawn reasoning was all there was, its times go too. A null `startedAt` also
    // lets the next reasoning text start the clock afresh.
    if (!isWithdrawn || reasoning.text !== '' || rows.some((row) => row.reasoning?.length)) return { ...turn, rows }
    return { ...turn, rows, reasoning: { ...reasoning, startedAt: null, endedAt: null, openSince: null, spentMs: 0 } }
  }

  function reduce(turn: TurnState, event: TurnEvent, child: ChildRun | undefined): TurnState {
    switch (event.type) {
      case 'text':
        // An empty delta must not reach `withText`, where it would use up the owed break and add a
        // blank line with nothing after it.
        if (event.delta === '') return turn
        return child ? changedChild(turn, child, { text: child.text + event.delta }) : withText(turn, event.delta)
      case 'complete':
        return { ...turn, status: 'complete', childRuns: endedChildren(turn, 'done') }
      case 'failed': {
        // Parked calls are released but keep their status.
        const tools = turn.tools.map((call) => (call.parkedOn ? { ...call, parkedOn: null } : call))
        return { ...turn, status: 'failed', error: event.error, tools, childRuns: endedChildren(turn, 'failed') }
      }
      case 'saved':
        return turn.rowId === event.rowId ? turn : { ...turn, rowId: event.rowId }
      case 'reserved':
        return reserve(turn, event.rowId)
      case 'discard':
        return discard(turn)
      case 'tool': {
        // A call that the answer already has stays with the answer, so the owner of the child can
        // still end. New calls go to the child, placed by the length of its own text.
        if (child && !turn.tools.some(({ callId }) => callId === event.callId)) {
          return changedChild(turn, child, { tools: withToolEvent(child.tools, event, child.text.length) })
        }
        const tools = withToolEvent(turn.tools, event, turn.text.length)
        const status = tools.find(({ callId }) => callId === event.callId)?.status
        const hasEnded = status === 'done' || status === 'failed'
        return { ...turn, tools, childRuns: hasEnded ? endedChildren(turn, status, event.callId) : turn.childRuns }
      }
      case 'tool_held':
        return hold(turn, event)
      case 'tool_receipt':
        return receipts.place(turn, event)
      case 'reasoning': {
        const active = event.state === 'started'
        if (child || turn.reasoning.active === active) return turn
        return { ...turn, reasoning: { ...turn.reasoning, active } }
      }
      case 'reasoning_text': {
        if (event.delta === '') return turn
        if (child) return changedChild(turn, child, { reasoning: child.reasoning + event.delta })
        const { reasoning } = turn
        // The old tail and the delta hold all that is needed, so the cost does not grow with the
        // reasoning.
        const tail = (reasoning.tail + event.delta).slice(-TAIL_LENGTH)
        return { ...turn, reasoning: { ...reasoning, active: true, tail, text: reasoning.text + event.delta } }
      }
      case 'phase':
        return turn.phase === event.phase ? turn : { ...turn, phase: event.phase }
      case 'warning':
        return { ...turn, warnings: [...turn.warnings, event.warning] }
      case 'model_swap':
        return turn.modelSwap === event.text ? turn : { ...turn, modelSwap: event.text }
      case 'context_receipt':
        return { ...turn, contextReceipt: event.receipt }
      case 'page_changes':
        return { ...turn, pageChanges: event.record }
      case 'context_state':
        return { ...turn, contextState: event.state }
      case 'context_trimmed':
        return { ...turn, contextTrims: [...turn.contextTrims, event.trim] }
      case 'directive':
        return { ...turn, directives: [...turn.directives, event.receipt] }
      case 'citation': {
        const { citation, blockIndex } = event
        return { ...turn, citations: [...turn.citations, { citation, blockIndex, at: turn.text.length }] }
      }
      case 'child_run': {
        const { operationId } = event
        const known = turn.childRuns.find((run) => run.operationId === operationId)
        if (event.phase === 'close') {
          return known ? changedChild(turn, known, { status: event.status === 'success' ? 'done' : 'failed' }) : turn
        }
        // Opening a known run again must not wipe the text and tools it has gathered.
        if (known) return turn
        const { label, childConversationId } = event
        // Must look at the runs before this one is added, since it searches for a call that has
        // none.
        const ownerCallId = ownerOfNextChild(turn)
        const empty = { status: 'running', text: '', tools: [], reasoning: '' } as const
        const opened = { operationId, ownerCallId, label, childConversationId, ...empty }
        return { ...turn, childRuns: [...turn.childRuns, opened] }
      }
      case 'content_ir': {
        const { block } = event
        if (turn.rows.some(({ messageId }) => messageId === block.blockId)) return turn
        return { ...turn, rows: [...turn.rows, { ...newRow(block.blockId, turn.text.length), content: block }] }
      }
      case 'delivered': {
        // Both refer to text that is now put away. A discard measured by the old lengths would cut
        // the new text in the wrong place.
        owesBreak = false
        checkpoint = undefined
        const { text, rowId } = turn
        // With neither text nor a saved row there is no answer to keep, so two messages delivered
        // in a row leave no empty segment between them.
        const answer = text !== '' || rowId !== null ? [{ kind: 'answer', text, rowId } as const] : []
        const delivered = { kind: 'delivered', text: event.text, messageId: event.messageId } as const
        const segments = [...turn.segments, ...answer, delivered]
        return { ...turn, segments, text: '', rowId: null, reservedId: null, citations: [], rows: [] }
      }
      default:
        return withRowEvent(turn, event)
    }
  }

  /** Times the reasoning of the answer itself, which ends when words of the answer come. */
  function timed(turn: TurnState, event: TurnEvent, holdsAnswer: boolean): TurnState {
    const { reasoning } = turn
    const { openSince, startedAt, spentMs } = reasoning
    if (openSince === null) {
      if (!beginsReasoning(event, reasoning)) return turn
      const now = Date.now()
      return { ...turn, reasoning: { ...reasoning, startedAt: startedAt ?? now, openSince: now, endedAt: null } }
    }
    const isOver =
      holdsAnswer ||
      (event.type === 'reasoning' && event.state === 'stopped') ||
      (event.type === 'block_grow' && event.text !== '')
    if (!isOver) return turn
    const now = Date.now()
    // Only open stretches count: 1000 to 6000 and 8000 to 8500 give 5500, not 7500. A clock that
    // was set back adds zero.
    const spent = spentMs + Math.max(0, now - openSince)
    return { ...turn, reasoning: { ...reasoning, spentMs: spent, openSince: null, endedAt: now } }
  }

  const store: TurnStore = {
    subscribe,
    getSnapshot: () => state,
    apply(event) {
      const before = state
      const rows = CLEARS_GROW_MARKS.has(event.type) ? withoutGrowMarks(before.rows) : before.rows
      const turn = rows === before.rows ? before : { ...before, rows }
      // Chosen before the event is reduced, so that routing, tracking and timing all go by the
      // same child, even if the event ends it.
      const child = childInFocus(turn)
      let next = reduce(turn, event, child)
      // This event may have added the call that a receipt was waiting for.
      if (event.type === 'tool') next = receipts.placeHeld(next)
      const isText = event.type === 'text' && event.delta !== '' && !child
      // Compared with `turn` and not `before`, so that clearing grow marks alone does not count as
      // a restart.
      const isAnew = (event.type === 'discard' || event.type === 'delivered') && next !== turn
      if (isAnew) tracker.restart(next.text)
      const holdsAnswer = isText && tracker.holdsAnswer(event.delta)
      // A child's words and thoughts leave the answer's clock alone; block events still reach it.
      if (!child || !GOES_TO_CHILD.has(event.type)) next = timed(next, event, holdsAnswer)
      if (next === before) return
      // Set before listeners are told, so that one asking for the snapshot gets the new state.
      state = next
      keepReader(before, next, !isAnew)
      tell()
    },
  }
  return store
}
