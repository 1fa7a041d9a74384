/*
 * Reads scope types, scopes, fields and values through the one `call` it is given, and turns
 * stored rows into typed records. Most list reads go through `rows`, which checks that the
 * response is a list, while reads over several organizations go through `inOrganizations`, which
 * skips the call when there are none. Long id lists are cut into slices, one call for each. The
 * inner `fields` is shared: `field` uses it to load a definition, and the write side receives it
 * to read back what it saved.
 */
import { slices } from '@quendal/data/doors/reads/long-lists'
import { failure, joinedInTurn, mapData, success } from '@quendal/data/results'
import { unreadableResponse } from '@quendal/data/results/refusals'
import { distinctIds, numberOr, recordOf, recordsOf, type Stored, textOr } from '@quendal/data/stored-values'
import { KERNEL_TABLE_IDS, type RecordsResult } from '@quendal/data/types'
import { fieldOf } from '@quendal/kit/unknown-value'
import type { DoorCall } from '../../doors'
import { type ScopeField, scopeFieldOf, systemFieldOf } from '../field'
import { type Scope, type ScopeType, scopeOf, scopeTypeOf } from '../scope'
import { scopeValueOf } from '../value'
import { completeWholeTexts, type FileTextReader } from '../whole-texts'

/**
 * Serves both as the limit of a request and as the test for the last page: a page with fewer rows
 * ends the search.
 */
const ARCHIVED_PAGE_SIZE = 200

type Ids = readonly string[]
type Result<Data> = Promise<RecordsResult<Data>>

interface ArchivedScope {
  readonly id: string
  readonly name: string | null
  readonly slug: string | null
  readonly archived_at: string | null
}

const scopesIn = (result: unknown) => recordsOf(fieldOf(result, 'scopes')).map(scopeOf)
const typeRowsIn = (result: unknown) => recordsOf(fieldOf(result, 'types'))
const countedScopesOf = (result: unknown) => ({
  scopes: scopesIn(result),
  total: numberOr(fieldOf(result, 'total'), 0),
})

/**
 * The id and the time of archiving lie on the row itself, the name and slug in its document. A
 * missing name or slug stays null instead of becoming an empty text.
 */
function archivedScopeOf({ id, document, archived_at }: Stored): ArchivedScope {
  const { name, slug } = recordOf(document)
  return {
    id: textOr(id, ''),
    name: textOr(name, null),
    slug: textOr(slug, null),
    archived_at: textOr(archived_at, null),
  }
}

export function scopeReads(call: DoorCall) {
  async function rows<Row>(door: string, args: Stored, where: string, rowOf: (row: Stored, at: number) => Row) {
    const result = await call(door, args, where)
    // Null or undefined data counts as an empty list. Data of another shape is a failure, so that
    // an unreadable response is not taken for an empty store.
    if (result.ok && !Array.isArray(result.data ?? [])) return failure(unreadableResponse(where))
    return mapData(result, (data) => recordsOf(data).map(rowOf))
  }

  /** Without an organization no call is made, and the result is that of an empty store. */
  async function inOrganizations(door: string, organizationIds: Ids, args: Stored, where: string): Result<unknown> {
    // Repeated ids are dropped first. The empty object returned for no ids passes through the same
    // mapping as a real response, which yields empty lists and zero totals.
    const ids = distinctIds(organizationIds)
    return ids.length === 0 ? success({}) : call(door, { p_organization_ids: ids, ...args }, where)
  }

  // Defined outside the returned object because `field` below calls it too. Each call carries at
  // most 100 type ids, so 250 types take three calls.
  const fields = (scopeTypeIds: Ids): Result<ScopeField[]> =>
    joinedInTurn(slices(scopeTypeIds, 100), (p_scope_type_ids) =>
      rows('context_items', { p_scope_type_ids }, 'scopes.fields', scopeFieldOf),
    )

  return {
    async tree(organizationIds: Ids): Result<(ScopeType & { readonly scopes: readonly Scope[] })[]> {
      return mapData(await inOrganizations('context_tree', organizationIds, {}, 'scopes.tree'), (tree) => {
        // Scopes come as one flat list beside the types and are grouped once by type id. A type
        // without scopes gets an empty list, and a scope whose type is not in the response does
        // not appear.
        const byType = Map.groupBy(scopesIn(tree), ({ scope_type_id }) => scope_type_id)
        const types = typeRowsIn(tree).map(scopeTypeOf)
        return types.map((type) => ({ ...type, scopes: byType.get(type.id) ?? [] }))
      })
    },

    async types(organizationIds: Ids, { withCounts = false } = {}) {
      const args = { p_with_counts: withCounts }
      return mapData(await inOrganizations('context_tree_types', organizationIds, args, 'scopes.types'), (result) => {
        const counts = typeRowsIn(result).map(
          ({ id, scope_count }) => [textOr(id, ''), numberOr(scope_count, 0)] as const,
        )
        // `counts` is null when counts were not asked for, so a caller can tell that from a type
        // with zero scopes.
        return { types: typeRowsIn(result).map(scopeTypeOf), counts: withCounts ? Object.fromEntries(counts) : null }
      })
    },

    async typeScopesPage(scopeTypeId: string, offset = 0, limit = 200) {
      const args = { p_scope_type_id: scopeTypeId, p_offset: offset, p_limit: limit }
      // `next_offset` becomes null when the response has no number there, which leaves the caller
      // no further offset to ask for.
      return mapData(await call('context_tree_type_scopes', args, 'scopes.typeScopesPage'), (page) => ({
        ...countedScopesOf(page),
        next_offset: numberOr(fieldOf(page, 'next_offset'), null),
      }))
    },

    async search(organizationIds: Ids, query: string, limit = 100) {
      const args = { p_query: query.trim(), p_limit: limit }
      // A blank query is treated like a search in no organization: no call is made and the result
      // is empty with a total of 0.
      const searched = args.p_query ? organizationIds : []
      return mapData(await inOrganizations('context_tree_search', searched, args, 'scopes.search'), countedScopesOf)
    },

    /** Each with its type. */
    scopes: (scopeIds: Ids) =>
      joinedInTurn(slices(scopeIds, 500), (p_scope_ids) =>
        rows('context_scopes', { p_scope_ids }, 'scopes.scopes', (row) => ({
          ...scopeOf(row),
          scope_type: scopeTypeOf(recordOf(row.scope_type)),
        })),
      ),

    fields,

    async field(fieldId: string, organizationIds: Ids): Result<ScopeField> {
      const args = { p_table_id: KERNEL_TABLE_IDS.Field, p_record_ids: [fieldId], p_by_id: false }
      // The caller need not know which organization holds the field, so all are asked at once. The
      // results keep the order of the ids, and the loop below takes the first that leads to a
      // field.
      const results = await Promise.all(
        distinctIds(organizationIds).map((id) =>
          rows('read_records_by_ids', { p_organization_id: id, ...args }, 'scopes.field', recordOf),
        ),
      )
      for (const result of results) {
        // A refused organization is passed over here, because another may still have the field.
        // The record only serves to learn the field's type; the definition itself comes from
        // `fields`.
        const record = result.ok ? result.data.find(({ id }) => id === fieldId) : undefined
        const typeId = fieldOf(record?.document, 'entity_definition_id')
        const read = typeof typeId === 'string' ? await fields([typeId]) : success([])
        // A failed read of the definitions ends the search, unlike a refusal by one organization,
        // since the record was already found.
        if (!read.ok) return read
        const field = read.data.find(({ id }) => id === fieldId)
        if (field) return success(field)
      }
      const diagnostic = `@quendal/records/scopes: field ${fieldId}`
      // A refusal outranks "not found": the field may lie in the organization that could not be
      // read.
      const refusal = results.find((result) => !result.ok)
      return refusal ?? failure({ code: 'not_found', message: 'This field could not be found.', diagnostic })
    },

    async values(scopeIds: Ids, { readFileText }: { readonly readFileText?: FileTextReader } = {}) {
      const values = await joinedInTurn(slices(scopeIds, 200), (p_scope_ids) =>
        rows('context_values', { p_scope_ids }, 'scopes.values', scopeValueOf),
      )
      // The result of this step is not used; the list handed to it is the same one that is
      // returned. It is awaited so that the step has ended before the caller gets the values.
      if (values.ok) await completeWholeTexts(values.data, readFileText)
      return values
    },

    archivedTypes: (organizationId: string) =>
      rows('context_archived_types', { p_organization_id: organizationId }, 'scopes.archivedTypes', (row) => ({
        ...scopeTypeOf(row),
        archived_at: textOr(row.archived_at, null),
      })),

    async archivedScopesOfType(
      organizationId: string,
      tableId: string,
      ids: ReadonlySet<string>,
    ): Result<ArchivedScope[]> {
      const args = { p_organization_id: organizationId, p_table_id: tableId, p_lane: 'org', p_by_id: false }
      const found: ArchivedScope[] = []
      // Reads page by page until every wanted id is found or the store runs out. With 450 archived
      // rows and one id that is not among them, the offsets are 0, 200 and 400, and the last page
      // of 50 ends the loop. An empty set makes no call.
      for (let offset = 0; found.length < ids.size; offset += ARCHIVED_PAGE_SIZE) {
        const window = { ...args, p_limit: ARCHIVED_PAGE_SIZE, p_offset: offset }
        const page = await rows('read_records_archived', window, 'scopes.archivedScopesOfType', archivedScopeOf)
        // Scopes found on earlier pages are given up, so a partial list is not mistaken for a full
        // one.
        if (!page.ok) return page
        found.push(...page.data.filter(({ id }) => ids.has(id)))
        if (page.data.length < ARCHIVED_PAGE_SIZE) break
      }
      return success(found)
    },

    // `rows` passes each row's index as second argument, which `systemFieldOf` takes as the
    // position to sort by when an item has no order.
    systemItems: () => rows('context_system_items', {}, 'scopes.systemItems', systemFieldOf),

    tableTemplates: (organizationId: string) =>
      call<Stored[]>('table_templates', { p_org_id: organizationId }, 'scopes.tableTemplates'),

    templates: () => call('context_templates', {}, 'scopes.templates'),
  }
}
