import { actorStamp, type RecordsDataSource } from '@quendal/records'
import type { ReactNode } from 'react'
import { RecordsProvider, useOptionalRecordsClient } from '../reads'
import { type TableRead, useTableOrganization } from './home-tables'

export interface TableRecordsScopeProps {
  dataSource?: RecordsDataSource
  /** By default that of the records around; an empty one stands for nobody. */
  userId?: string | null
  tableId?: string | null
  children: ReactNode
  /** Stands here while there is no table, or its organization is looked for. */
  fallback?: ReactNode
  /** Stands here when its organization can't be found. */
  unavailable?: ReactNode
  /** Tells the organization without a further read. */
  tables?: TableRead
  organizationId?: string
}

/** Lets what is inside read a table in whichever organization it lives. */
export function TableRecordsScope(props: TableRecordsScopeProps) {
  const { dataSource, tableId, children, fallback = null, unavailable = fallback, tables } = props
  const client = useOptionalRecordsClient()
  const userId = props.userId === undefined ? client?.config.actor?.user_id : props.userId
  const isTold = Boolean(props.organizationId || tables)
  const found = useTableOrganization(isTold ? undefined : dataSource, tableId ?? '')
  const listed = tables?.rows.find(({ table_id }) => table_id === tableId)?.organization_id
  const organizationId = props.organizationId || (tables ? listed || (tables.loading ? undefined : null) : found)

  if (!tableId) return fallback
  if (!dataSource || organizationId === null) return unavailable
  if (organizationId === undefined) return fallback
  return (
    <RecordsProvider config={{ dataSource, actor: actorStamp(userId), organizationId }}>{children}</RecordsProvider>
  )
}
