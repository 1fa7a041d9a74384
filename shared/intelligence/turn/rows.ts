/*
 * Works out the message rows after each `RowEvent` without changing the old ones. `reduceRows`
 * finds the row, then the part, and leaves the change itself to `reducePart`; reasoning hangs on
 * the row and skips the part. The helpers give back the very object they got when a change had no
 * effect, and that sameness passes up to the list, so an ignored event yields the same `rows`. Any
 * new case should keep to this.
 */
import type { RowEvent } from './events'
import type { MessageRow, RowBlock, RowPart, RowReasoning, RowRegion } from './state'

/**
 * `textStart` is an offset in the turn's text. `saved` stays null until the service sends the
 * message's final parts.
 */
export const newRow = (messageId: string, textStart: number): MessageRow => ({
  messageId,
  textStart,
  parts: [],
  saved: null,
})

type Rows = readonly MessageRow[]

/** The rows with this one changed. It is added first when it is missing, unless only a known one can change. */
function changedRow(
  rows: Rows,
  messageId: string,
  addAt: number | null,
  change: (row: MessageRow) => MessageRow,
): Rows {
  const known = rows.find((row) => row.messageId === messageId)
  // `addAt` is both the permission to add and the place where the new row begins. It is compared
  // with null because 0 is a valid place.
  if (!known) return addAt === null ? rows : [...rows, change(newRow(messageId, addAt))]
  const changed = change(known)
  return changed === known ? rows : rows.map((row) => (row === known ? changed : row))
}

function changedPart(
  row: MessageRow,
  part: number,
  addAt: number | null,
  change: (part: RowPart) => RowPart,
): MessageRow {
  // Once the saved parts are there, late events for single parts no longer change the row.
  if (row.saved) return row
  const known = row.parts.find((one) => one.part === part)
  if (!known) {
    if (addAt === null) return row
    // The change runs on the empty part at once, so the event that brought the part into being
    // isn't lost.
    return { ...row, parts: [...row.parts, change({ part, textStart: addAt, blocks: [], grown: '', regions: [] })] }
  }
  const changed = change(known)
  return changed === known ? row : { ...row, parts: row.parts.map((one) => (one === known ? changed : one)) }
}

/**
 * Replaces a block of the same index or adds a new one, then sorts: blocks 0 and 2 with a new 1
 * become 0, 1, 2. The sort works on the fresh array, so the old part stays as it was.
 */
const withBlock = (part: RowPart, block: RowBlock): RowPart => ({
  ...part,
  blocks: [...part.blocks.filter(({ index }) => index !== block.index), block].sort(
    (one, other) => one.index - other.index,
  ),
})

function changedRegion(
  part: RowPart,
  { index, region }: Pick<RowRegion, 'index' | 'region'>,
  change: (region: RowRegion) => RowRegion | null,
): RowPart {
  const known = part.regions.find((one) => one.index === index && one.region === region)
  const changed = known && change(known)
  if (!known || changed === known) return part
  // When `change` returns null, the empty array makes `flatMap` drop the region.
  return { ...part, regions: part.regions.flatMap((one) => (one === known ? (changed ?? []) : one)) }
}

/** Events that are ignored when their part doesn't exist yet. */
const NEEDS_PART = new Set<RowEvent['type']>(['block_partial', 'block_retract', 'region_partial', 'region_close'])

type PartEvent = Extract<RowEvent, { part: number }>

function reducePart(part: RowPart, event: PartEvent): RowPart {
  switch (event.type) {
    case 'part_open':
      // Nothing is left to do: `changedPart` has already added the part if it was missing.
      return part
    case 'block_open': {
      const { index, blockType, start } = event
      // A repeated opening must not reset a block that has since got a value or been closed.
      if (part.blocks.some((block) => block.index === index)) return part
      return withBlock(part, { index, type: blockType, start, end: null, block: null })
    }
    case 'block_partial': {
      // Only a block without an end takes a value, so a partial that arrives after the close is
      // ignored.
      const open = part.blocks.find(({ index, end }) => index === event.index && end === null)
      return open ? withBlock(part, { ...open, value: event.value }) : part
    }
    case 'block_close': {
      const { index, end, complete, block } = event
      // The block may be unknown here; a close alone is enough to create it, with `markdown` and 0
      // as the last resort for type and start.
      const open = part.blocks.find((one) => one.index === index)
      const type = typeof block.type === 'string' ? block.type : (open?.type ?? 'markdown')
      const start = typeof block.start === 'number' ? block.start : (open?.start ?? 0)
      // Built anew rather than spread from `open`, so a partial `value` disappears once the final
      // block is there.
      return withBlock(part, { index, type, start, end, block, ...(!complete && { complete: false }) })
    }
    case 'block_retract': {
      const blocks = part.blocks.filter(({ index }) => index !== event.index)
      return blocks.length === part.blocks.length ? part : { ...part, blocks }
    }
    case 'block_grow':
      // Marks where the newest piece begins: `ab` grown by `cd` gives `abcd` with the mark at 2.
      // The piece goes to the part's text as a whole, whatever block the event names.
      return { ...part, lastGrowFrom: part.grown.length, grown: part.grown + event.text }
    case 'region_open': {
      const { index, region, kind, display, language, start, container } = event
      if (part.regions.some((one) => one.index === index && one.region === region)) return part
      const place = { index, region, kind, display, language, start, container }
      return { ...part, regions: [...part.regions, { ...place, end: null, complete: null, rows: null }] }
    }
    case 'region_partial':
      return changedRegion(part, event, (region) => (region.end === null ? { ...region, rows: event.rows } : region))
    case 'region_close': {
      const { end, complete, language } = event
      // A region opened at 40 and closed incomplete at 40 holds nothing and is removed. Closed
      // incomplete at 55, it stays with `complete` false.
      return changedRegion(part, event, (region) =>
        !complete && end <= region.start ? null : { ...region, end, complete, language: language ?? region.language },
      )
    }
  }
}

/**
 * The counterpart of `changedRegion` for reasoning: null from `change` removes the entry, the same
 * object leaves the row as it is, and an unknown number is ignored.
 */
function changedReasoning(
  row: MessageRow,
  number: number,
  change: (region: RowReasoning) => RowReasoning | null,
): MessageRow {
  const known = row.reasoning?.find(({ reasoning }) => reasoning === number)
  const changed = known && change(known)
  if (!known || changed === known) return row
  return { ...row, reasoning: row.reasoning?.flatMap((one) => (one === known ? (changed ?? []) : one)) ?? [] }
}

/** The rows after an event that changes the structure of one. `textLength` is where a row begins that is added. */
export function reduceRows(rows: Rows, event: RowEvent, textLength: number): Rows {
  const { messageId } = event
  switch (event.type) {
    case 'message_blocks':
      return changedRow(rows, messageId, textLength, (row) => ({ ...row, saved: event.parts }))
    case 'blocks_ack':
      return changedRow(rows, messageId, textLength, (row) => (row.v2 ? row : { ...row, v2: true }))
    case 'blocks_degraded':
      return changedRow(rows, messageId, textLength, (row) => ({ ...row, degraded: event.reason ?? 'degraded' }))
    case 'reasoning_open': {
      const { reasoning, position, tag, label } = event
      return changedRow(rows, messageId, textLength, (row) =>
        row.reasoning?.some((one) => one.reasoning === reasoning)
          ? row
          : {
              ...row,
              reasoning: [...(row.reasoning ?? []), { reasoning, position, tag, label, text: '', complete: null }],
            },
      )
    }
    case 'reasoning_grow':
      // Without this, an empty piece would still produce a new row, since the text is joined into
      // a new object.
      if (event.text === '') return rows
      // Null: reasoning that was never opened has no position, so its text can't create a row.
      return changedRow(rows, messageId, null, (row) =>
        changedReasoning(row, event.reasoning, (region) =>
          region.complete === null ? { ...region, text: region.text + event.text } : region,
        ),
      )
    case 'reasoning_close':
      return changedRow(rows, messageId, null, (row) =>
        changedReasoning(row, event.reasoning, (region) =>
          event.withdrawn ? null : { ...region, complete: event.complete },
        ),
      )
    // Only events with a `part` are left here, which the compiler checks through `event.part`.
    default: {
      // An empty piece would otherwise add a missing row and part, or move the mark of what grew
      // last to the end.
      if (event.type === 'block_grow' && event.text === '') return rows
      // One value serves both levels. At a text length of 120, an opening for an unknown message
      // adds a row and a part that both start at 120, while a `block_partial` for it changes
      // nothing.
      const addAt = NEEDS_PART.has(event.type) ? null : textLength
      return changedRow(rows, messageId, addAt, (row) =>
        changedPart(row, event.part, addAt, (part) => reducePart(part, event)),
      )
    }
  }
}

/** The rows without the marks of what grew last. */
export function withoutGrowMarks(rows: Rows): Rows {
  const isMarked = ({ parts }: MessageRow) => parts.some(({ lastGrowFrom }) => lastGrowFrom !== undefined)
  // Keeps the list the same when there is nothing to clear.
  if (!rows.some(isMarked)) return rows
  return rows.map((row) =>
    isMarked(row) ? { ...row, parts: row.parts.map(({ lastGrowFrom: _, ...part }) => part) } : row,
  )
}

/** Moves what begins at the end of the text behind the blank line that is added there. */
export function movedPast(rows: Rows, textLength: number, by: number): Rows {
  // With a text length of 100 and two characters added, a start at 100 becomes 102, while one at
  // 40 stays. Rows and parts are both moved, as each has its own start.
  const moved = <Place extends { readonly textStart: number }>(place: Place): Place =>
    place.textStart === textLength ? { ...place, textStart: textLength + by } : place
  return rows.map((row) => ({ ...moved(row), parts: row.parts.map(moved) }))
}
