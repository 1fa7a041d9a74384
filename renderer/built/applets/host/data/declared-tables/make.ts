import type { AppletSource } from '@quendal/applets/contract'
import type { HostClient } from '@quendal/data/connection/host-clients'
import { actorStamp } from '@quendal/records/actor'
import { createRecordsClient, type RecordsClient } from '@quendal/records/client'
import { ensureTable, type FieldDeclaration, numberedTableSlug, tableSlug } from '@quendal/records-ui/table-declaration'
import { normaliseName } from '@quendal/records-ui/typed-values/typed-names'
import { NOT_REACHED } from '../refusals'
import {
  type DeclaredField,
  type DeclaredTable,
  isNewTable,
  makingOrder,
  type TableToMake,
  tablesToMake,
  titleFieldOf,
} from './declaration'
import { sampleRowsOf } from './sample-rows'
import { validateTableDeclarations } from './validate'

interface MadeTable {
  readonly alias: string
  readonly name: string
  readonly table_id: string
  /** False for a table that was there. */
  readonly created: boolean
  /** How many sample rows were written. */
  readonly rows_added: number
  readonly rows_error?: string
}

interface Refusal {
  readonly code: 'internal' | 'unreachable'
  readonly message: string
}

type MadeTables =
  | { readonly ok: true; readonly sources: readonly AppletSource[]; readonly made: readonly MadeTable[] }
  /** What was made before the refusal stays. */
  | (Refusal & { readonly ok: false; readonly made: readonly MadeTable[] })

/** The declaration of the field with which the store makes its table. */
export function fieldSpecFor(
  field: DeclaredField,
  sort: number,
  tableOfAlias: (alias: string) => string | null,
  required = false,
): FieldDeclaration {
  const { key, label, type, multi, unit, options, links } = field
  const spec = { key, label, sort, required: field.required ?? required, ...(multi && { multi }) }
  switch (type) {
    case 'date':
    case 'datetime':
      return { ...spec, type: 'datetime', kind: type }
    case 'currency':
      return { ...spec, type, unit: unit ?? 'USD' }
    case 'select':
    case 'multi_select':
      return { ...spec, type, options }
    case 'relation': {
      const relationTarget = (links.alias !== undefined && tableOfAlias(links.alias)) || links.tableId
      return { ...spec, type, ...(relationTarget && { relationTarget }) }
    }
    case 'entity_reference':
      return { ...spec, type, allowedTypes: links.entities }
    default:
      return { ...spec, type, ...(unit !== undefined && { unit }) }
  }
}

async function addSampleRows(
  records: RecordsClient,
  table_id: string,
  table: DeclaredTable,
): Promise<Pick<MadeTable, 'rows_added' | 'rows_error'>> {
  const rows = sampleRowsOf(table)
  if (rows.length === 0) return { rows_added: 0 }
  const written = await records.recordWriteMany({ table_id, rows })
  return written.ok ? { rows_added: written.data.length } : { rows_added: 0, rows_error: written.error.message }
}

interface Place {
  readonly slug: string
  /** The table that is there. */
  readonly tableId?: string
}

/**
 * The store knows tables by their slugs. A table keeps its slug when it gets another name, and names such as "Thuế" and "Thuê"
 * have the same one. So this is the place of the table with this very name, or else one where no table is.
 */
async function placeFor(records: RecordsClient, name: string): Promise<Place> {
  let slug = tableSlug(name)
  for (let number = 2; ; number++) {
    const there = await records.tableFind({ slug })
    // Where it can't be told, making the table says why.
    if (!there.ok || !there.data?.name) return { slug }
    if (normaliseName(there.data.name) === normaliseName(name)) return { slug, tableId: there.data.id }
    slug = numberedTableSlug(name, number)
  }
}

/** Makes the tables, or finds those that have their names: somebody else may have made them a moment ago. */
export async function makeDeclaredTables(
  client: HostClient,
  userId: string,
  organizationId: string,
  sources: readonly AppletSource[],
): Promise<MadeTables> {
  const declared = tablesToMake(sources)
  if (declared.length === 0) return { ok: true, sources, made: [] }
  const problems = validateTableDeclarations(sources, [], organizationId)
  if (problems.length > 0) {
    return { ok: false, code: 'internal', message: `Nothing was made: ${problems.join('; ')}.`, made: [] }
  }

  const records = createRecordsClient({ dataSource: client, organizationId, actor: actorStamp(userId) })
  const tableIds = new Map(sources.flatMap((source) => ('table_id' in source ? [[source.alias, source.table_id]] : [])))
  const made: MadeTable[] = []
  let homeId: string | null | undefined

  async function make({ alias, table }: TableToMake): Promise<Refusal | undefined> {
    const { name, labelSingular, fields } = table
    const titleField = titleFieldOf(table)
    const declaration = {
      name,
      slug: (await placeFor(records, name)).slug,
      labelPlural: name,
      ...(labelSingular !== undefined && { labelSingular }),
      ...(titleField !== undefined && { titleField }),
      ...(homeId && { homeId }),
      fields: fields.map((field, index) =>
        fieldSpecFor(field, 10 * (index + 1), (far) => tableIds.get(far) ?? null, field.key === titleField),
      ),
    }
    let ensured = await ensureTable(records, declaration)
    // Somebody else has made it between the store's look and its writing. Now it is found.
    if (!ensured.ok && ensured.error.code === 'already_exists') ensured = await ensureTable(records, declaration)
    if (!ensured.ok) {
      const { code, message, hint } = ensured.error
      if (code === 'unreachable') return { code, message: NOT_REACHED }
      return { code: 'internal', message: `${name} was not made: ${[message, hint].filter(Boolean).join(' ')}` }
    }
    const { data: table_id, created } = ensured
    homeId ??= ensured.homeId
    tableIds.set(alias, table_id)
    const rows = created ? await addSampleRows(records, table_id, table) : { rows_added: 0 }
    made.push({ alias, name, table_id, created, ...rows })
    return undefined
  }

  for (const table of makingOrder(declared) ?? declared) {
    const refusal = await make(table)
    if (refusal) return { ok: false, ...refusal, made }
  }
  return {
    ok: true,
    made,
    sources: sources.map((source) => {
      const table_id = isNewTable(source) && tableIds.get(source.alias)
      return table_id ? { alias: source.alias, table_id, organization_id: organizationId } : source
    }),
  }
}
