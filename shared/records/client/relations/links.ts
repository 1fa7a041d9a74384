/*
 * Answers two questions about links: which records point at given ones, and which records a list
 * of typed names stands for. Long lists are cut into slices, the slices are asked for through
 * joinedInTurn, and the joined rows are then regrouped into one object for the caller. The
 * single-field and the several-field reads share the same row reader and differ in the door and
 * its arguments.
 */
import { slices } from '@quendal/data/doors/reads/long-lists'
import { joinedInTurn, mapData } from '@quendal/data/results'
import { distinctIds, listOf, numberOr, type Stored, textOr } from '@quendal/data/stored-values'
import type { RecordsResult } from '@quendal/data/types'
import type { DoorArguments } from '../../doors'
import type { ClientCore } from '../core'
import type { OfTable, Window } from '../inputs'

/**
 * These are upper limits for one call. With 30 fields and 450 records, the several-field read
 * makes 2 slices of fields times 3 slices of records, so 6 calls.
 */
const RECORDS_PER_CALL = 200
const FIELDS_PER_CALL = 20
const NAMES_PER_CALL = 5000

/** `limit` and `offset` apply to the links of each record by itself. */
interface ReverseLinksInput extends OfTable, Window {
  readonly record_ids: readonly string[]
}

/**
 * Keyed by record id. A record for which no row came back has no member here, so a reader must
 * allow for a missing key.
 */
type ReverseLinksByRecord = Record<string, { readonly total: number; readonly links: readonly unknown[] }>

function reverseLinkRows(
  core: ClientCore,
  { table_id, record_ids, limit = 10, offset = 0 }: ReverseLinksInput,
  { door, where, args }: { readonly door: string; readonly where: string; readonly args: DoorArguments },
): Promise<RecordsResult<Stored[]>> {
  // The record ids are made distinct before slicing, so one record can't be asked for in two
  // slices. The same limit and offset go with each slice, which is right because they count within
  // a record and not across the list.
  return joinedInTurn(slices(distinctIds(record_ids), RECORDS_PER_CALL), async (p_record_ids) => {
    const all = { p_table_id: table_id, ...args, p_record_ids, p_limit: limit, p_offset: offset }
    return core.rowsOf(await core.askLoose(door, all, where), where)
  })
}

/**
 * Rows without a record id are dropped, and a total that can't be read as a number becomes 0. If
 * two rows name the same record, the later one replaces the earlier.
 */
const byRecord = (rows: readonly Stored[]): ReverseLinksByRecord =>
  Object.fromEntries(
    rows
      .filter(({ record_id }) => record_id)
      .map(({ record_id, total, links }) => [record_id, { total: numberOr(total, 0), links: listOf(links) }]),
  )

/** The records that point at these through one field. */
export async function reverseLinksMany(
  core: ClientCore,
  input: ReverseLinksInput & { readonly source_field_id: string },
) {
  const call = { door: 'reverse_links_many', where: 'reverseLinksMany', args: { p_field_id: input.source_field_id } }
  return mapData(await reverseLinkRows(core, input, call), byRecord)
}

/** The same for several fields. The result has a member for every field that was asked for. */
export async function reverseLinksFields(
  core: ClientCore,
  input: ReverseLinksInput & { readonly source_field_ids: readonly string[] },
): Promise<RecordsResult<Record<string, ReverseLinksByRecord>>> {
  const asked = distinctIds(input.source_field_ids)
  // With no fields asked for, one call still goes out with an empty list of fields, and the rows
  // that come back decide which fields the result has.
  const rows = await joinedInTurn(asked.length > 0 ? slices(asked, FIELDS_PER_CALL) : [[]], (p_field_ids) =>
    reverseLinkRows(core, input, {
      door: 'reverse_links_many_fields',
      where: 'reverseLinksFields',
      args: { p_field_ids },
    }),
  )
  return mapData(rows, (all) => {
    // The asked fields come first, so a field without any rows still gets an empty object. Fields
    // known only from the rows are added after them, provided that the row names a record.
    const fieldIds = distinctIds([...asked, ...all.map(({ record_id, field_id }) => record_id && field_id)])
    return Object.fromEntries(fieldIds.map((id) => [id, byRecord(all.filter(({ field_id }) => field_id === id))]))
  })
}

interface NameMatches extends OfTable {
  readonly table_name: string | null
  readonly title_field: string | null
  readonly names: readonly { readonly name: string; readonly matches: readonly { id: string; words: string }[] }[]
}

/** Each name once, as it was first spelled. */
function distinctNames(names: readonly string[]): string[] {
  const byKey = new Map<string, string>()
  for (const name of names.map((typed) => typed.trim())) {
    // The key ignores case and the width of inner spaces, while the kept value is only trimmed.
    // "North  Shed" followed by "north shed" gives one entry, "North  Shed" with both of its
    // spaces. Blank names have an empty key and are left out.
    const key = name.replace(/\s+/g, ' ').toLowerCase()
    if (key && !byKey.has(key)) byKey.set(key, name)
  }
  return [...byKey.values()]
}

/** The records of a table that typed names stand for. */
export async function relationNamesMatch(
  core: ClientCore,
  { table_id, names: typed }: OfTable & { readonly names: readonly string[] },
): Promise<RecordsResult<NameMatches>> {
  const where = 'relationNamesMatch'
  const names = distinctNames(typed)
  // An empty list of names still makes one call, so the table's name and title field can be
  // answered without any names.
  const results = await joinedInTurn(names.length > 0 ? slices(names, NAMES_PER_CALL) : [[]], async (p_names) => {
    const result = await core.askLoose('relation_names_match', { p_table_id: table_id, p_names }, where)
    return mapData(core.recordOf(result, where), (one) => [one])
  })
  return mapData(results, (all) => {
    // Every slice may repeat the table's name and title field. The last one that is filled wins,
    // and null is given when no slice has it.
    const lastGiven = (name: string) => textOr(all.findLast((result) => result[name])?.[name], null)
    const matched = all.flatMap((result) => listOf(result.names)) as NameMatches['names']
    return { table_id, table_name: lastGiven('table_name'), title_field: lastGiven('title_field'), names: matched }
  })
}
