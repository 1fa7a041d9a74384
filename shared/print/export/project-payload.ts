/*
 * Turns a payload into checked JSON and removes the places that the rules name, noting them in the
 * caller's omissions list. Texts and single values go through one step: copied first, then
 * stripped. Tables take a longer way: columns that may not leave are dropped, the rest are checked
 * and frozen, and then one set of pointers, made from rules, dropped columns and their typed
 * cells, is applied to each row.
 */
import { isRecord } from '@quendal/kit/unknown-value'
import { checkPointer, isWithin, pointerStep } from './json-pointer'
import {
  isTransferable,
  SHEET_CELL_SUFFIX,
  type TransferColumn,
  type TransferPayload,
  type TransferRule,
} from './payload'
import { checkRegistrations } from './registrations'
import { TransferError } from './transfer-error'
import { type TransferRow, toTransferJson } from './transfer-json'
import { type Omissions, withheldPaths, withhold } from './withhold'

type Rows = Extract<TransferPayload, { kind: 'rows' }>

/** A copy of the payload as plain JSON, without what must not leave the view. */
export function projectPayload(
  payload: TransferPayload,
  rules: readonly TransferRule[],
  omissions: Omissions,
): TransferPayload {
  // A rule with the path "" takes the whole value away. A text then becomes an empty string and a
  // JSON value becomes null, so the payload keeps its kind.
  const ofPayload = new Set(withheldPaths(rules, 'payload'))
  const projected = (value: unknown) => withhold(toTransferJson(value), ofPayload, omissions)
  switch (payload.kind) {
    case 'text':
    case 'markdown': {
      if (typeof payload.text !== 'string') {
        throw new TransferError('unsupported-value', 'Text payload must contain a string', '/text')
      }
      const text = String(projected(payload.text) ?? '')
      if (payload.kind === 'markdown') return { kind: 'markdown', text }
      const language = payload.language?.trim()
      return { kind: 'text', text, ...(language && { language }) }
    }
    case 'json':
      return { kind: 'json', value: projected(payload.value) ?? null }
    case 'registered':
      return { kind: 'registered', format: payload.format, value: projected(payload.value) ?? null }
    case 'rows':
      return projectRows(payload, rules, omissions)
    default:
      throw new TransferError('invalid-payload', 'Unsupported payload kind')
  }
}

function projectRows({ columns, rows }: Rows, rules: readonly TransferRule[], omissions: Omissions): Rows {
  const ofRow = withheldPaths(rules, 'row')
  const withheld = columns.filter((column) => !isTransferable(column))
  // A withheld column "salary" also drops the column "salary:sheet-cell", even if that one is
  // marked as transferable itself.
  const companions = new Set(withheld.map(({ id }) => id + SHEET_CELL_SUFFIX))
  const kept = columns.filter((column) => isTransferable(column) && !companions.has(column.id))
  const projected = checkRegistrations(kept.map((column) => projectColumn(column, rules, ofRow, omissions)))

  // Dropping a column doesn't touch the rows, so its path has to be withheld from them as well.
  const paths = new Set([...ofRow, ...withheld.map(({ path }) => path)])
  for (const path of companionPaths(columns, paths)) paths.add(path)
  return {
    kind: 'rows',
    columns: projected,
    rows: rows.map((row, index) => {
      if (!isRecord(row)) throw new TransferError('invalid-row', 'A table row must be a JSON object', `/rows/${index}`)
      return (withhold(toTransferJson(row, {}, `/rows/${index}`), paths, omissions) ?? {}) as TransferRow
    }),
  }
}

/** A typed cell repeats the value of its column, so that it goes along with it, whether or not it has a column too. */
function companionPaths(columns: readonly TransferColumn[], withheld: ReadonlySet<string>): string[] {
  // Typed cells are sought in three places. For a column "pay" at /a/pay these are
  // /pay:sheet-cell, the path of a column with the id "pay:sheet-cell", and /a/pay:sheet-cell.
  const ids = new Set(columns.filter(({ path }) => withheld.has(path)).map(({ id }) => id + SHEET_CELL_SUFFIX))
  return [
    ...[...ids].map((id) => pointerStep(id)),
    ...columns.filter(({ id }) => ids.has(id)).map(({ path }) => path),
    ...[...withheld].filter((path) => path !== '').map((path) => path + SHEET_CELL_SUFFIX),
  ]
}

/** The schema of a withheld value would tell of it. */
function projectColumn(
  { schema, ...column }: TransferColumn,
  rules: readonly TransferRule[],
  ofRow: readonly string[],
  omissions: Omissions,
): TransferColumn {
  checkPointer(column.path)
  // The schema was split off in the parameters, so returning the column here leaves it out.
  if (schema === undefined || ofRow.some((path) => isWithin(column.path, path))) return column
  const place = `/columns${pointerStep(column.id)}/schema`
  // Rules address a schema from the top of the payload, while withhold starts at the schema
  // itself: /columns/pay/schema/max becomes /max.
  const ofSchema = withheldPaths(rules, 'payload')
    .filter((path) => isWithin(path, place))
    .map((path) => path.slice(place.length))
  const projected = withhold(toTransferJson(schema, {}, place), new Set(ofSchema), omissions)
  return projected === undefined ? column : { ...column, schema: projected }
}
