/*
 * Reads the loosely typed receipt of the service and turns its rows into the shape that the page's
 * own rows have. Small readers check each field and fall back to null, a default or an empty list,
 * so that a malformed receipt gives less to show instead of an exception. On top of them, rows are
 * rebuilt with their sizes, blocks and rule layers, and are filtered down to what reached the
 * model.
 */
import { ownValue } from '@quendal/kit/own-value'
import { fieldOf, isFiniteNumber, isRecord, stringOrEmpty, textFieldOf } from '@quendal/kit/unknown-value'
import type { ServerRecord } from '../../turn/state'
import { ATTACHMENT_KEY_PREFIXES, CONTEXT_ROW_BLOCKS, DEFAULT_SURFACE_KEY } from './constants'
import { type Decider, isServerAuthoritativeKey, type ResolvedContextRow, type RowLayers } from './resolve'
import { readSavedRule } from './saved-rules'

/** The service's account of the context of a turn, as it came. */
export type ContextReceipt = ServerRecord
/** What it says of one value. */
export type ReceiptRow = ServerRecord
/** A part of the model's instructions that it lists. */
type ReceiptBlock = ServerRecord

/**
 * Anything but an array counts as empty, and entries that aren't records are dropped one by one.
 */
const recordsOf = (value: unknown): readonly ServerRecord[] => (Array.isArray(value) ? value.filter(isRecord) : [])

/**
 * Rows without a text as key are dropped here, since everything later finds a row by its key.
 */
export const rowsOf = (receipt: ContextReceipt): readonly ReceiptRow[] =>
  recordsOf(receipt.rows).filter((row) => typeof row.key === 'string')

export const blocksOf = (receipt: ContextReceipt): readonly ReceiptBlock[] => recordsOf(receipt.blocks)

export const keyOf = (row: ReceiptRow): string => stringOrEmpty(row.key)
export const surfaceOf = (row: ReceiptRow): string => textFieldOf(row, 'surface_key') || DEFAULT_SURFACE_KEY

/**
 * Null means that the size isn't known, which differs from a size of 0: callers go on to another
 * source with `??` only on null.
 */
export function charsIn(value: unknown): number | null {
  const chars = fieldOf(value, 'chars')
  return isFiniteNumber(chars) ? chars : null
}

/**
 * Typed as unknown so that `includes` takes any value, while `satisfies` still checks the names
 * against `Decider`.
 */
const DECIDERS: readonly unknown[] = ['default', 'agent', 'page', 'you'] satisfies Decider[]

/**
 * A missing or unfamiliar name counts as the default, so the result can be relied on to be a
 * `Decider`.
 */
export function deciderOf(row: ReceiptRow, what: keyof ResolvedContextRow['decided_by']): Decider {
  const decider = fieldOf(row.decided_by, what)
  return DECIDERS.includes(decider) ? (decider as Decider) : 'default'
}

const ownedBlocks = (key: string) => ownValue(CONTEXT_ROW_BLOCKS, key) ?? []

export const blocksForRow = (key: string, blocks: readonly ReceiptBlock[]): ReceiptBlock[] =>
  blocks.filter(({ id }) => ownedBlocks(key).includes(stringOrEmpty(id)))

/** The blocks that belong to none of these rows. */
export function unclaimedBlocks(blocks: readonly ReceiptBlock[], keys: readonly string[]): ReceiptBlock[] {
  const claimed = new Set(keys.flatMap(ownedBlocks))
  return blocks.filter(({ id }) => !claimed.has(stringOrEmpty(id)))
}

/** What the model got of the value, and what it may ask for. */
export function deliveredFields(row: ReceiptRow): Pick<ResolvedContextRow, 'delivered' | 'onRequest'> {
  const { delivered, on_request: onRequest } = row
  // A field that isn't a record is left out altogether, not set to undefined. Spread over an
  // existing row, the result therefore doesn't wipe what the row already had.
  return { ...(isRecord(delivered) && { delivered }), ...(isRecord(onRequest) && { onRequest }) }
}

/** The size of a value that the service knows best, with its blocks. Null for any other. */
export function authoritativeChars(row: ReceiptRow, blocks: readonly ReceiptBlock[]): number | null {
  if (!isServerAuthoritativeKey(keyOf(row)) || !isRecord(row.delivered)) return null
  // The row's own delivered size is added to that of its blocks: 10 for the row and 30 for its
  // catalog give 40. An unknown size adds 0.
  return [row, ...blocks].reduce((sum, { delivered }) => sum + (charsIn(delivered) ?? 0), 0)
}

/** Rebuilds the layers of rules that would lead to the decision in the receipt. */
function rowLayers(row: ReceiptRow): RowLayers {
  // A decision of the person leads to no layer here, as it is carried by the row's `userRule`.
  const [includedBy, limitedBy] = [deciderOf(row, 'include'), deciderOf(row, 'max_inline_chars')]
  const include = row.include === true
  const limit = isFiniteNumber(row.max_inline_chars) ? row.max_inline_chars : null
  // An agent is named as the one who included a row only when it overrules a page that holds back.
  // So `isAgentOn` needs a surface with `auto_context` false beside the declared agent, or the
  // rules would answer 'default'.
  const isPageOff = includedBy === 'page' && !include
  const isAgentOn = includedBy === 'agent' && include
  // The limit of an agent counts only if the agent is declared, which is why that case comes
  // before the kill switch. For example, an agent's yes with its limit of 9 becomes a page that
  // holds back and a declared agent with 9.
  return {
    ...(limitedBy === 'default' && limit !== null && { default_max: limit }),
    ...((limitedBy === 'page' || isPageOff || isAgentOn) && {
      surface: {
        declared: true,
        auto_context: !(isPageOff || isAgentOn),
        max_inline_chars: limitedBy === 'page' ? limit : null,
        ...(isPageOff && row.page_own === true && { own: true }),
      },
    }),
    ...(limitedBy === 'agent'
      ? { agent: { declared: true, max_inline_chars: limit } }
      : includedBy === 'agent' && { agent: include ? { declared: true } : { declared: false, kill_switch: true } }),
  }
}

/** Shows a value that only the receipt knows. */
export function receiptRowToResolved(row: ReceiptRow, blocks: readonly ReceiptBlock[] = []): ResolvedContextRow {
  const [key, surfaceKey] = [keyOf(row), surfaceOf(row)]
  // This holds only for rows of the default surface. A row of any other surface is shown as the
  // page's, whoever sent it.
  const ownOrigin = row.origin === 'client' ? 'attached' : 'system'
  // Blocks count only for a row that was delivered. The size is the first one known of: the sum
  // with the blocks, the delivered part, the part on request, and the row's own `chars`.
  const owned = isRecord(row.delivered) ? blocksForRow(key, blocks) : []
  const blockedBy = textFieldOf(row, 'blocked_by')
  return {
    key,
    label: textFieldOf(row, 'label') || key,
    surfaceKey,
    origin: surfaceKey === DEFAULT_SURFACE_KEY ? ownOrigin : 'page',
    chars: authoritativeChars(row, owned) ?? charsIn(row.delivered) ?? charsIn(row.on_request) ?? charsIn(row),
    userRule: readSavedRule(row.user_rule),
    include: row.include === true,
    max_inline_chars: isFiniteNumber(row.max_inline_chars) ? row.max_inline_chars : 0,
    delivery: textFieldOf(row, 'delivery') || 'off',
    decided_by: { include: deciderOf(row, 'include'), max_inline_chars: deciderOf(row, 'max_inline_chars') },
    clamped: row.clamped === true,
    layers: rowLayers(row),
    ...deliveredFields(row),
    ...(owned.length > 0 && { deliveredBlocks: owned }),
    ...(blockedBy && { blockedBy }),
  }
}

/** Shows values that the page didn't send. */
export const systemRowsToResolved = (rows: readonly ReceiptRow[]): ResolvedContextRow[] =>
  rows.map((row) => ({
    ...receiptRowToResolved(row),
    origin: ATTACHMENT_KEY_PREFIXES.some((prefix) => keyOf(row).startsWith(prefix)) ? 'attached' : 'system',
    serverResolved: true,
    fromReceipt: true,
  }))

/** The values that reached the model or can be asked for. */
export function sentReceiptRows(rows: readonly ReceiptRow[]): ReceiptRow[] {
  const tells = (row: ReceiptRow) => isRecord(row.delivered) || isRecord(row.on_request)
  // A row that says nothing of its delivery counts as sent.
  const sent = rows.filter(({ delivery }) => delivery !== 'off')
  // If no row tells what was delivered, the `delivery` field alone decides. As soon as one row
  // does, even one that is off, the rows that tell nothing or have no size are dropped.
  if (!rows.some(tells)) return sent
  const hasSize = (row: ReceiptRow) => [row.delivered, row.on_request, row].some((value) => charsIn(value) !== null)
  return sent.filter((row) => tells(row) && hasSize(row))
}
