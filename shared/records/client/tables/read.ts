/*
 * Finds and lists tables, by id, by slug or name, by registry token or by likeness, and gives most
 * of them one common shape. Reads by id and the lists first ask for the id of the kernel table and
 * then read table definitions from it as ordinary rows. Some reads run across organizations, where
 * each callback must use the core it is handed, since that core supplies the organization written
 * on the table.
 */
import { failure, mapData, mapStoreError, success } from '@quendal/data/results'
import { distinctIds, recordOf, type Stored, textOr } from '@quendal/data/stored-values'
import type { RecordRow, RecordsError, RecordsResult, RecordTable } from '@quendal/data/types'
import { splitDocument } from '../../documents'
import type { ClientCore } from '../core'
import { findFirst, type InOrganization, mergeAll } from '../fan-out'
import type { OfTable } from '../inputs'
import { ARCHIVE_SEARCH, archivedKernelRows, KERNEL_PAGE_SIZE, kernelRows, sortedByName } from './kernel'

/**
 * The id and the organization come after the spread, so they replace members of the same name in
 * the document.
 */
const tableOf = ({ id, document }: Stored, organization_id: string): RecordTable => ({
  ...splitDocument(document).document,
  id: textOr(id, ''),
  organization_id,
})

/**
 * The home falls back to the parent when the document names no home, and to null when it names
 * neither.
 */
const listedTableOf = ({ id, document }: RecordRow, core: ClientCore): RecordTable => ({
  ...tableOf({ id, document }, core.organizationId),
  home_id: textOr(document.home_id, textOr(document.parent_id, null)),
})

export function tableRead(core: ClientCore, { table_id, organization_id }: OfTable & InOrganization) {
  async function readHere(here: ClientCore): Promise<RecordsResult<RecordTable | null>> {
    const kernel = await here.tableKernelId('tableRead.kernel')
    if (!kernel.ok) return kernel
    const args = { p_table_id: kernel.data, p_record_ids: [table_id] }
    return mapData(await here.askRows('read_records_by_ids', args, 'tableRead'), (rows) => {
      // The row is matched by its id and not taken by position. No match gives null as a success,
      // not an error.
      const row = rows.find(({ id }) => id === table_id)
      return row ? tableOf(row, here.organizationId) : null
    })
  }
  // The last argument marks null as not found, so that a core which merely lacks the table doesn't
  // count as the one that has it.
  return findFirst(core, { id: table_id, named: organization_id }, readHere, (table) => table !== null)
}

export async function tableList(core: ClientCore, { organization_id }: InOrganization = {}) {
  const tables = await mergeAll(core, organization_id, async (here) => {
    const kernel = await here.tableKernelId('tableList.kernel')
    if (!kernel.ok) return kernel
    return mapData(await kernelRows(here, kernel.data, 'tableList'), (rows) =>
      rows.map((row) => listedTableOf(row, here)),
    )
  })
  // Sorting waits until the organizations are merged, which gives one order by name across all of
  // them.
  return mapData(tables, sortedByName)
}

export async function tableListArchived(core: ClientCore, { organization_id }: InOrganization = {}) {
  const tables = await mergeAll<RecordTable>(core, organization_id, async (here) => {
    const kernel = await here.tableKernelId('tableListArchived.kernel')
    if (!kernel.ok) return kernel
    // No page limit is given, so reading goes on until a page is short: 1,200 archived tables take
    // three pages, of 500, 500 and 200.
    return mapData(await archivedKernelRows(here, kernel.data, { size: KERNEL_PAGE_SIZE }), (rows) =>
      rows.map((row) => ({ ...listedTableOf(row, here), archived_at: row.archivedAt })),
    )
  })
  return mapData(tables, sortedByName)
}

/** The table's archived row; null when it is not archived. */
export async function tableArchived(core: ClientCore, { table_id }: OfTable) {
  const kernel = await core.call<string>('table_kernel_id', {}, 'tableArchived.kernel')
  if (!kernel.ok) return kernel
  const isIt = ({ id }: RecordRow) => id === table_id
  // Reading stops at the page that holds the table. A table that is not archived costs the whole
  // search, up to 25 pages.
  const rows = await archivedKernelRows(core, kernel.data, { ...ARCHIVE_SEARCH, isEnough: (page) => page.some(isIt) })
  return mapData(rows, (archived) => archived.find(isIt) ?? null)
}

interface TableSought {
  /** With a slug, the name is ignored. */
  readonly slug?: string
  readonly name?: string
  readonly keptFor?: string
}

/** An archived table comes with only `id`, `organization_id` and `archived_at`. */
export async function tableFind(core: ClientCore, sought: TableSought): Promise<RecordsResult<RecordTable | null>> {
  // Blank texts become null, so a slug of spaces counts as no slug and the name is used.
  const [slug, name, keptFor] = [sought.slug, sought.name, sought.keptFor].map((text) => text?.trim() || null)
  const args = { p_slug: slug, p_name: slug ? null : name, ...(keptFor && { p_kept_for: keptFor }) }
  const result = await core.askLoose('table_find', args, 'tableFind')
  // An empty answer means that there is no such table. It has to be caught before the result is
  // read as a record.
  if (result.ok && (result.data ?? null) === null) return success(null)
  return mapData(core.recordOf(result, 'tableFind'), (found) =>
    found.archived === true
      ? { ...tableOf({ id: found.id }, core.organizationId), archived_at: textOr(found.archived_at, null) }
      : tableOf(found, core.organizationId),
  )
}

interface TablesFound {
  readonly tables: RecordTable[]
  readonly refused: { readonly organization_id: string; readonly error: RecordsError }[]
}

export async function tableFindMany(
  core: ClientCore,
  sought: { readonly organizationIds: readonly string[]; readonly slug: string; readonly keptFor?: string },
): Promise<RecordsResult<TablesFound>> {
  const where = 'tableFindMany'
  // The lists are filled in place below. A refusal by one organization lands in refused and
  // doesn't fail the others, while a table that is archived or has no id appears in neither list.
  const found: TablesFound = { tables: [], refused: [] }
  const ids = distinctIds(sought.organizationIds)
  // With no organizations there is nothing to ask, so the store is not called.
  if (ids.length === 0) return success(found)
  const args = { p_organization_ids: ids, p_slug: sought.slug.trim(), p_kept_for: sought.keptFor?.trim() || null }
  const items = core.rowsOf(await core.callLoose('table_find_many', args, where), where)
  if (!items.ok) return items
  for (const item of items.data) {
    const organization_id = textOr(item.organization_id, '')
    const table = recordOf(item.table)
    if (item.refused) {
      const error = mapStoreError({ code: textOr(item.code, ''), message: textOr(item.message, '') }, where)
      found.refused.push({ organization_id, error })
    } else if (table.id && table.archived !== true) found.tables.push(tableOf(table, organization_id))
  }
  return success(found)
}

/** A standard table of the platform, by its token in the registry. */
export async function entityTable(core: ClientCore, { token }: { readonly token: string }) {
  const result = await core.call('entity_table', { p_token: token }, 'entityTable')
  if (!result.ok) return result
  // The answer may be a row or a list of rows, of which the first is taken. An empty list gives
  // undefined and so ends as not_found.
  const table: unknown = Array.isArray(result.data) ? result.data[0] : result.data
  if (table) return core.recordOf(success(table), 'entityTable')
  return failure({
    code: 'not_found',
    message: `The registry answered nothing for the table "${token}".`,
    hint: 'REC-33: a standard table is named by its registry token. Nothing was read.',
  })
}

/** The built-in table that holds rows like these, or null. */
export const similarBuiltIn = (
  core: ClientCore,
  like: { readonly name: string; readonly columns: readonly string[] },
) =>
  core.call<{ builtin: string; label_plural: string } | null>(
    'similar_built_in',
    { p_name: like.name, p_columns: like.columns },
    'similarBuiltIn',
  )
