import type { Db } from '@quendal/data'
import { type ChartAnswer, readPortalCharts } from '../items/portal-charts'
import { type KindRow, kindTables, rowsAsKinds } from '../items/rows-as-kinds'
import { type OwedRead, readOwed } from '../owed/read-owed'
import { type ClientDocument, tableFiles, yourRecordFiles } from '../reads/documents'
import { refusingCall } from '../reads/door-refusal'
import { type PortalMembership, pickPortals } from '../reads/membership'
import { readPortalMeOnce } from '../reads/portal-doors'
import { type PortalTableRead, portalTableReader, readPortalTable, type TableFormats } from '../reads/portal-table'
import { loadTableFormats } from '../reads/table-formats'
import { detailsReader, readYourDetails, type YourDetails } from '../reads/your-details'
import { appointmentTables } from '../record-words/appointment-tables'

/** A part of a portal. Its failure costs only itself. */
export type PortalPart<Read> = Read | null | 'failed'

/** A portal of the company in which the person is a client, with all that it shows them. */
export interface OwnPortalRead {
  readonly membership: PortalMembership
  /** In the portal's order; without data where the table could not be read. */
  readonly tables: readonly { readonly tableId: string; readonly data: PortalTableRead | null }[]
  /** The tables whose rows are shown as appointments, and so not in lists. */
  readonly listed: readonly string[]
  readonly details: PortalPart<YourDetails>
  readonly documents: PortalPart<readonly ClientDocument[]>
  readonly owed: PortalPart<OwedRead>
  /** By the item's place. */
  readonly charts: ReadonlyMap<number, ChartAnswer>
  /** By table id. */
  readonly kindRows: ReadonlyMap<string, readonly KindRow[]>
  /** The tables that could not be read, or not as their kind. */
  readonly failed: readonly string[]
}

async function orFailed<Read>(what: string, reading: Promise<Read>): Promise<Read | 'failed'> {
  try {
    return await reading
  } catch (failure) {
    console.error(`[company page] her ${what} could not be read:`, failure)
    return 'failed'
  }
}

interface OwnPortalsChoice {
  /** The portal that the page shows by itself. */
  readonly placedPortalId?: string | null
  /** Reads no more than what they owe needs. */
  readonly onlyBills?: boolean
}

/** Every portal of the company in which the person is a client, but for one that the page shows by itself. */
export async function readOwnPortals(
  asker: Db,
  organizationId: string,
  zone: string | null,
  { placedPortalId = null, onlyBills = false }: OwnPortalsChoice = {},
): Promise<OwnPortalRead[]> {
  const [{ portals }, formats] = await Promise.all([readPortalMeOnce(asker), loadTableFormats()])
  const memberships = pickPortals(portals, organizationId, placedPortalId)
  return Promise.all(memberships.map((membership) => readOwnPortal(asker, membership, zone, formats, onlyBills)))
}

async function readOwnPortal(
  asker: Db,
  membership: PortalMembership,
  zone: string | null,
  formats: TableFormats,
  onlyBills: boolean,
): Promise<OwnPortalRead> {
  const { organization_id, portal_id, items } = membership
  const reader = portalTableReader(asker, () => zone, refusingCall, formats)
  const tables = await Promise.all(
    membership.tables.map(async (table) => {
      const data = await orFailed(`table ${table.name}`, readPortalTable(reader, membership, table))
      return { tableId: table.table_id, data: data === 'failed' ? null : data }
    }),
  )
  const reads = tables.flatMap(({ data }) => data ?? [])

  const readDocuments = async () => [...(await yourRecordFiles(reader.files, membership)), ...tableFiles(reads)]
  const readDetails = () => readYourDetails(detailsReader(asker, reader.shown, refusingCall), membership)
  const shownItems = onlyBills ? [] : items
  const kindReads = reads.filter(({ table }) => kindTables(shownItems).includes(table.table_id))
  const [details, documents, owed, charts, kinds] = await Promise.all([
    onlyBills ? null : orFailed('details', readDetails()),
    membership.documents && !onlyBills ? orFailed('documents', readDocuments()) : null,
    membership.pay ? orFailed('bills', readOwed(asker, membership, reads)) : null,
    readPortalCharts(asker, portal_id, shownItems),
    Promise.all(
      kindReads.map(async ({ table, records }) => {
        const rows = rowsAsKinds(asker, organization_id, table, records)
        return [table.table_id, await orFailed(`rows of ${table.name} as their kind`, rows)] as const
      }),
    ),
  ])
  return {
    membership,
    tables,
    listed: appointmentTables(
      membership.appointments,
      reads.map(({ table, fields }) => ({ tableId: table.table_id, fields })),
    ),
    details,
    documents,
    owed,
    charts,
    kindRows: new Map(kinds.flatMap(([tableId, rows]) => (rows === 'failed' ? [] : [[tableId, rows]]))),
    failed: [
      ...tables.filter(({ data }) => data === null).map(({ tableId }) => tableId),
      ...kinds.filter(([, rows]) => rows === 'failed').map(([tableId]) => tableId),
    ],
  }
}
