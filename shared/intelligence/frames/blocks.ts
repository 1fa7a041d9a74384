/*
 * Checks a loosely typed payload and turns it into a typed event about the blocks of one message.
 * readBlockEvent picks a rule by the payload's type, makes sure that the message id and the
 * numbers named by the rule are there, and lets the rule add its remaining fields. A payload that
 * lacks something required gives undefined as a whole, while optional fields fall back to
 * defaults.
 */
import { ownValue } from '@quendal/kit/own-value'
import { isFiniteNumber, isPlainRecord, stringOrEmpty } from '@quendal/kit/unknown-value'
import type { RowEvent } from '../turn/events'
import type { SavedPart, ServerRecord } from '../turn/state'

const filled = (value: unknown) => (stringOrEmpty(value).trim() === '' ? undefined : stringOrEmpty(value))
/**
 * An empty text is enough; parts without a text string are filtered out of message_blocks.
 */
const isSavedPart = (part: unknown): part is SavedPart => isPlainRecord(part) && typeof part.text === 'string'

interface BlockRule {
  /** The fields that have to be numbers. */
  readonly numbers: readonly string[]
  /** Undefined when a further field is missing. */
  read(payload: ServerRecord, numbers: Readonly<Record<string, number>>): object | undefined
}

const IN_BLOCK = ['part', 'index']
const IN_REGION = [...IN_BLOCK, 'region']

/**
 * Builds the read function of a rule. Without a second argument nothing further is required, so
 * the event holds just the type and the checked numbers.
 */
const as =
  (type: RowEvent['type'], more: (payload: ServerRecord) => object | undefined = () => ({})): BlockRule['read'] =>
  (payload, numbers) => {
    const fields = more(payload)
    // Undefined from more() passes through and rejects the payload; an empty object is truthy and
    // doesn't.
    return fields && { type, ...numbers, ...fields }
  }

const withText = ({ text }: ServerRecord) => (typeof text === 'string' ? { text } : undefined)

/**
 * A missing "complete" counts as true in the close rules; only an explicit false marks something
 * as incomplete.
 */
const RULES: Readonly<Record<string, BlockRule>> = {
  'blocks.ack': { numbers: [], read: as('blocks_ack') },
  'blocks.degraded': {
    numbers: [],
    read: as('blocks_degraded', ({ reason }) => (typeof reason === 'string' ? { reason } : {})),
  },
  'reasoning.open': {
    numbers: ['reasoning'],
    read: as('reasoning_open', ({ position, tag, label }) => ({
      position: isFiniteNumber(position) ? position : 0,
      tag: filled(tag) ?? 'reasoning',
      label: filled(label) ?? null,
    })),
  },
  'reasoning.grow': { numbers: ['reasoning'], read: as('reasoning_grow', withText) },
  'reasoning.close': {
    numbers: ['reasoning'],
    read: as('reasoning_close', ({ complete, withdrawn }) => ({
      complete: complete !== false,
      ...(withdrawn === true && { withdrawn }),
    })),
  },
  message_blocks: {
    numbers: [],
    read: as('message_blocks', ({ parts }) =>
      Array.isArray(parts) ? { parts: parts.filter(isSavedPart) } : undefined,
    ),
  },
  'part.open': { numbers: ['part'], read: as('part_open') },
  'block.open': {
    numbers: [...IN_BLOCK, 'start'],
    read: as('block_open', ({ block_type: type }) => {
      const blockType = filled(type)
      return blockType ? { blockType } : undefined
    }),
  },
  'block.partial': { numbers: IN_BLOCK, read: as('block_partial', ({ value }) => ({ value })) },
  'block.close': {
    numbers: [...IN_BLOCK, 'end'],
    read: as('block_close', ({ complete, block }) => ({
      complete: complete !== false,
      block: isPlainRecord(block) ? block : {},
    })),
  },
  'block.retract': { numbers: IN_BLOCK, read: as('block_retract') },
  'block.grow': { numbers: [...IN_BLOCK, 'end'], read: as('block_grow', withText) },
  'region.open': {
    numbers: [...IN_REGION, 'start'],
    read: as('region_open', ({ region_kind: regionKind, display, language, container }) => {
      // The kind is required, and it also serves as the display when none is given.
      const kind = filled(regionKind)
      if (!kind) return undefined
      return {
        kind,
        display: filled(display) ?? kind,
        language: stringOrEmpty(language) || null,
        container: Array.isArray(container) ? container.filter((item) => typeof item === 'string') : [],
      }
    }),
  },
  'region.partial': { numbers: [...IN_REGION, 'rows'], read: as('region_partial') },
  'region.close': {
    numbers: [...IN_REGION, 'end'],
    read: as('region_close', ({ complete, language }) => ({
      complete: complete !== false,
      language: stringOrEmpty(language) || null,
    })),
  },
}

/** What a payload says about the blocks of a message; undefined when it says nothing, or not all that it has to. */
export function readBlockEvent(payload: ServerRecord): RowEvent | undefined {
  const messageId = filled(payload.message_id)
  const rule = ownValue(RULES, stringOrEmpty(payload.type))
  if (!messageId || !rule) return undefined
  const numbers = rule.numbers.map((name) => [name, payload[name]] as const)
  // One missing or non-finite number rejects the payload: block.grow without "end" gives no event.
  if (!numbers.every((entry): entry is [string, number] => isFiniteNumber(entry[1]))) return undefined
  const event = rule.read(payload, Object.fromEntries(numbers))
  // A block.grow with part 0, index 1, end 12 and text "ab" becomes a block_grow with these same
  // fields and the messageId.
  return event && ({ ...event, messageId } as RowEvent)
}
