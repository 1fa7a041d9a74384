// Visitors fill tables of their own in place of an applet's.
import { call } from '@quendal/data'
import { listOf, recordsOf, type Stored, textOr } from '@quendal/data/stored-values'
import { applet_visitor_tables } from '@quendal/data/tables/app.generated'
import { isRecord } from '@quendal/kit/unknown-value'
import type { PreparedReads } from '../options'
import type { AppletHostRoot } from '../page-hosts'

/** A visitor's table behind one source, or what it will be once it is made. */
export interface VisitorTable {
  readonly alias: string
  /** Set once it exists. */
  readonly own?: { readonly tableId: string; readonly organizationId: string }
  readonly name?: string
  readonly fields?: readonly unknown[]
  /** The columns that were left out, because they lead out of the applet. */
  readonly dropped: readonly unknown[]
}

const UNTOLD = 'This Applet could not tell whether you are using your own copy, so nothing was read.'

function visitorTableOf(stored: Stored): VisitorTable[] {
  const { alias, mode, table_id: tableId, organization_id: organizationId, name, fields, dropped } = stored
  if (typeof alias !== 'string') return []
  const isThere = mode === 'own' && typeof tableId === 'string' && typeof organizationId === 'string'
  return [
    {
      alias,
      ...(isThere && { own: { tableId, organizationId } }),
      ...(textOr(name, '').trim() && { name: String(name) }),
      ...(Array.isArray(fields) && { fields }),
      dropped: listOf(dropped),
    },
  ]
}

/** Null for somebody who uses the applet's own tables. */
function visitorTablesOf(answer: unknown): VisitorTable[] | null {
  if (!isRecord(answer) || typeof answer.visitor !== 'boolean') throw new Error(UNTOLD)
  return answer.visitor ? recordsOf(answer.sources).flatMap(visitorTableOf) : null
}

/** Asks without making any table. */
export async function readVisitorTables(
  { db }: Pick<AppletHostRoot, 'db'>,
  appletId: string,
  prepared?: PreparedReads['visitorTables'],
): Promise<VisitorTable[] | null> {
  const ready = await prepared?.then(
    ({ data, error }) => (!error && isRecord(data) && typeof data.visitor === 'boolean' ? data : undefined),
    () => undefined,
  )
  const answer = ready ?? (await call(db, applet_visitor_tables, { p_applet_id: appletId, p_organization_id: null }))
  return visitorTablesOf(answer)
}

/** Makes those that are missing, in that organization. */
export async function makeVisitorTables(
  { db }: Pick<AppletHostRoot, 'db'>,
  appletId: string,
  organizationId: string,
): Promise<VisitorTable[]> {
  const asked = { p_applet_id: appletId, p_organization_id: organizationId }
  return visitorTablesOf(await call(db, applet_visitor_tables, asked)) ?? []
}
