// A record without a kind is of its table's own, "table:<id>", whose fields are the table's columns.
import type { KindSchema } from '@quendal/content-ir/schema'
import { call, dbOverHost } from '@quendal/data'
import { filledOr, recordOf, recordsOf } from '@quendal/data/stored-values'
import { table_kind_facts } from '@quendal/data/tables/custom.generated'
import { jsonOf } from '@quendal/kit/unknown-value'
import { backendDataSource } from '@quendal/records/doors/data-source'
import { checkTableOpens } from '@quendal/records/places'
import type { HostCapabilities } from '@quendal/rich-content/host'
import type { ContentPage } from './page'

/**
 * Follows the host's own contract: whatever loadTableKindSource resolves to is what
 * tableKindSource must return, so a change there shows up here as a type error.
 */
type TableKindSource = Awaited<ReturnType<HostCapabilities['loadTableKindSource']>>

/**
 * Shared by the entries of all columns, so the schema says which keys a record may have and
 * nothing about their values, which may also be null.
 */
const ANY_VALUE = { type: 'json', nullable: true } as const

/** An answer shows records as they were when it was written, so nobody follows their tables. */
const hearNothing = () => () => {}

export function tableKindSource({ client, home }: Pick<ContentPage, 'client' | 'home'>): TableKindSource {
  const db = dbOverHost(client)
  // Without a home, or while it names no place, there is nothing to compare with and the table
  // counts as shown. A check that fails throws, so readTableKind rejects instead of answering
  // not_found.
  async function isAtHome(tableId: string): Promise<boolean> {
    const place = await home?.()
    if (!place) return true
    const found = await checkTableOpens(
      { config: { dataSource: backendDataSource(client) } },
      tableId,
      place.organizationId,
    )
    if (!found.ok) throw new Error(found.why)
    return found.opens
  }
  return {
    async readTableKind(kind, tableId) {
      const isShown = await isAtHome(tableId)
      // For a table that isn't at home the query is not sent at all: recordOf gets false in place
      // of an answer.
      const facts = recordOf(isShown && (await call(db, table_kind_facts, { p_table_id: tableId })))
      const table = { organizationId: null, tableId, name: filledOr(facts.name, null) }
      if (!Array.isArray(facts.fields)) return { ok: false, facet: { ...table, refusal: 'not_found' } }
      // A field without a filled key becomes an empty list, which flatMap drops, so one bad column
      // doesn't cost the table its other ones.
      const keys = recordsOf(facts.fields).flatMap(({ key }) => filledOr(key, undefined) ?? [])
      const schema: KindSchema = { kind, fields: Object.fromEntries(keys.map((key) => [key, ANY_VALUE])) }
      // The stamp is made of the keys alone, in their order. Adding, renaming or moving a column
      // changes it; changing only the type of a column does not.
      return { ok: true, schema, facts, facet: { ...table, refusal: null, stamp: jsonOf(keys) ?? null } }
    },
    hearTableStructure: hearNothing,
    joinTableLive: hearNothing,
  }
}
