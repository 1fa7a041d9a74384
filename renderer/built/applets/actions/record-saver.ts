// Saves the results of actions as records.
import type { AppletRecord, TableSource } from '@quendal/applets/contract'
import { appletErrorOf } from '@quendal/applets/jobs/refusals'
import type { DataPort } from '@quendal/data/entity'
import type { RecordsError } from '@quendal/data/types'
import { MAY_BE_SAVED } from '@quendal/data/wire/lost-write'
import { updateWithRebase } from '@quendal/records-ui/versioned-writes'
import { targetOf } from '../host/data/own-writes'
import type { AppletHostRoot } from '../host/page-hosts'
import type { FoundRecord, RecordSaver } from '../host/ports'

interface SavingHost {
  readonly root: AppletHostRoot
  readonly host: { readonly data: Pick<DataPort, 'get'> }
  record(): Promise<AppletRecord>
}

const NOT_DECLARED = { message: "This Applet can save results only in its own sources' tables." }

/** Whoever names a table or record here may be a stranger's page, so only what the applet declares is written. */
export function recordSaverFor({ root, host, record }: SavingHost): RecordSaver {
  const declaredTables = async () =>
    (await record()).sources.filter((source): source is TableSource => 'table_id' in source)

  const recordsOf = async ({ organization_id }: TableSource) =>
    (await root.recordsClient.get()).inOrganization(organization_id)

  /** The lists that show the table read the records again. */
  function tell({ table_id, organization_id }: TableSource, ids: readonly string[] | null) {
    const table = { kind: 'table', tableId: table_id, organizationId: organization_id } as const
    const target = targetOf({ kind: 'table', table })
    if (target !== undefined) root.ownWrites.tell({ target, ids })
  }

  function refused(table: TableSource, error: RecordsError) {
    if (error.message === MAY_BE_SAVED) tell(table, null)
    return { message: appletErrorOf(error).message }
  }

  async function find(recordId: string): Promise<FoundRecord | undefined> {
    const found = (await declaredTables()).map(async (table) => {
      const read = await host.data.get(table.alias, recordId)
      return read.ok && read.data ? { table, row: read.data } : []
    })
    return (await Promise.all(found)).flat()[0]
  }

  return {
    async create(tableId, rows) {
      const table = (await declaredTables()).find(({ table_id }) => table_id === tableId)
      if (!table) return NOT_DECLARED
      const answer = await (await recordsOf(table)).recordWriteMany({ table_id: tableId, rows })
      if (!answer.ok) return refused(table, answer.error)
      tell(table, answer.data)
      return { ids: answer.data }
    },
    find,
    async update(recordId, patch, before) {
      const { table, row } = before ?? (await find(recordId)) ?? {}
      if (!table) return NOT_DECLARED
      const answer = await updateWithRebase(await recordsOf(table), recordId, patch, row?._version, row ?? {})
      if (!answer.ok) return refused(table, answer.error)
      tell(table, [recordId])
      return { ok: true }
    },
  }
}
