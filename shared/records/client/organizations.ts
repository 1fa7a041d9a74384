/*
 * Answers questions that span a person's organizations: where the store opens, which organization
 * owns a table or record, and which tables and fields match a text. The first and the last go
 * through `askAll`, which asks the organizations side by side and lists those that refused instead
 * of failing as a whole. Ownership is found by reading the thing itself and then looking at where
 * the read succeeded.
 */
import { mapData, success } from '@quendal/data/results'
import { filledOr, textOr } from '@quendal/data/stored-values'
import type { RecordRow, RecordsResult } from '@quendal/data/types'
import type { ClientCore } from './core'
import { askAll, type InOrganization, organizationsOf, type Unavailable } from './fan-out'
import { recordRead } from './reads/record'
import { fieldKernelId, kernelRows, sortedByName } from './tables/kernel'
import { tableRead } from './tables/read'

export const storeIsOpen = (core: ClientCore) => core.ask('store_is_open', {}, 'storeIsOpen')

export async function organizationsOpen(
  core: ClientCore,
  { organization_id }: InOrganization = {},
): Promise<RecordsResult<{ open: string[]; unavailable: Unavailable[] }>> {
  // The list has a first member even when the core has no organization id, and that member is then
  // empty. Returning here keeps `askAll` from asking on its behalf.
  if (!organizationsOf(core, organization_id)[0]) return success({ open: [], unavailable: [] })
  // `refusal` is left aside on purpose of the result's shape: when every organization refuses, the
  // answer is still a success, with `open` empty and all of them in `unavailable`.
  const { available, unavailable } = await askAll(core, organization_id, storeIsOpen)
  return success({ open: available.map((one) => one.organization_id), unavailable })
}

/** The organization that has this table or record; null when none of those that were asked has it. */
export async function ownerOrganization(
  core: ClientCore,
  {
    table_id,
    record_id,
    organization_id,
  }: { readonly table_id?: string; readonly record_id?: string } & InOrganization,
): Promise<RecordsResult<string | null>> {
  // A table id wins when both ids are given; the record id is then not looked at.
  if (table_id) {
    return mapData(await tableRead(core, { table_id, organization_id }), (table) => table?.organization_id ?? null)
  }
  // Any refusal of the read counts as not having the record, so it gives null and not an error.
  // The read must finish before the next step, because `foundIn` is filled by a successful search
  // such as `findFirst`.
  if (!record_id || !(await recordRead(core, { record_id, organization_id })).ok) return success(null)
  // A client of a single organization does not note where it has found a record.
  return success(core.foundIn.get(record_id) ?? core.organizationId)
}

interface MetadataMatch {
  readonly id: string
  readonly kind: 'table' | 'field'
  readonly name: string
  readonly description: string | null
  readonly organization_id: string
  /** Only a match of a field has this member and the next two. */
  readonly key?: string | null
  readonly table_id?: string | null
  readonly field_type?: string | null
}

/**
 * The name falls back from `name` to `label` to `key`: a row with no name, the label `City` and
 * the key `city` is called `City`. For a table the spread of `false` adds nothing, so the field
 * members are absent and not null.
 */
function matchOf({ id, document }: RecordRow, kind: MetadataMatch['kind'], organization_id: string): MetadataMatch {
  const { name, label, key, description, entity_definition_id, type } = document
  return {
    id,
    kind,
    name: filledOr(name, filledOr(label, textOr(key, ''))),
    description: filledOr(description, null),
    organization_id,
    ...(kind === 'field' && {
      key: textOr(key, null),
      table_id: textOr(entity_definition_id, null),
      field_type: textOr(type, null),
    }),
  }
}

/**
 * The line break keeps a text from matching across two members: the label `work` followed by the
 * key `shop` does not match `workshop`.
 */
const searchedWordsOf = ({ document: { name, label, key, description } }: RecordRow) =>
  [name, label, key, description]
    .map((words) => textOr(words, ''))
    .join('\n')
    .toLowerCase()

/**
 * Searches the one organization of this core and expects the text in lower case. A refusal at any
 * step refuses the whole search, so an organization never counts as covered when only its tables
 * were read.
 */
async function searchHere(core: ClientCore, text: string): Promise<RecordsResult<MetadataMatch[]>> {
  const tableKernel = await core.tableKernelId('metadataSearch.kernel')
  if (!tableKernel.ok) return tableKernel
  const fieldKernel = await fieldKernelId(core, 'metadataSearch.fieldKernel')
  if (!fieldKernel.ok) return fieldKernel
  const matches: MetadataMatch[][] = []
  for (const kind of ['table', 'field'] as const) {
    const rows = await kernelRows(core, kind === 'table' ? tableKernel.data : fieldKernel.data, 'metadataSearch')
    if (!rows.ok) return rows
    // An empty text is part of every string, so it matches all rows.
    const matching = rows.data.filter((row) => searchedWordsOf(row).includes(text))
    matches.push(matching.map((row) => matchOf(row, kind, core.organizationId)))
  }
  // Tables and fields are sorted together, but only within this organization; `metadataSearch`
  // then joins the lists one organization after another.
  return success(sortedByName(matches.flat()))
}

/** The tables and fields whose names or descriptions hold the text, and which organizations could not be searched. */
export async function metadataSearch(
  core: ClientCore,
  { text = '', organization_id }: { readonly text?: string } & InOrganization = {},
): Promise<RecordsResult<{ matches: MetadataMatch[]; organizations_covered: string[]; unavailable: Unavailable[] }>> {
  const search = (here: ClientCore) => searchHere(here, text.trim().toLowerCase())
  const { available, unavailable, refusal } = await askAll(core, organization_id, search)
  // Set only when no organization answered. If one of three answers, the result is a success with
  // the other two in `unavailable`.
  if (refusal) return refusal
  return success({
    matches: available.flatMap(({ data }) => data),
    organizations_covered: available.map((one) => one.organization_id),
    unavailable,
  })
}
