/*
 * Reads tables, access levels and fields through useRecordsRead, giving it a function that asks
 * the client and a key that spells out what is asked. Where a single id may be absent, the answer
 * is an immediate success without a call, under a key of its own. useTableFields goes further and
 * shapes the fields for display after they are read.
 */
import { useReReadOnChange } from '@quendal/data/changes/use-re-read-on-change'
import {
  type AccessLevel,
  fieldAppliesTo,
  fieldPresentationVersion,
  isTableWideField,
  presentFields,
  type RecordsResult,
  type RecordTable,
  readyFieldPresentations,
  success,
  type TableField,
} from '@quendal/records'
import { useEffect, useMemo, useSyncExternalStore } from 'react'
import { type RecordsRead, useRecordsRead } from './use-records-read'

const nothing = async (): Promise<RecordsResult<undefined>> => success(undefined)

/** The table's own record. */
export const useTable = (tableId?: string | null): RecordsRead<RecordTable | null | undefined> =>
  useRecordsRead(
    async (client): Promise<RecordsResult<RecordTable | null | undefined>> =>
      tableId ? client.tableRead({ table_id: tableId }) : nothing(),
    `table:${tableId || 'none'}`,
  )

/** Every table of the organization, also as others change them. */
export function useOrganizationTables() {
  const read = useRecordsRead((client) => client.tableList(), 'tables')
  useReReadOnChange({ recordType: 'table' }, read.reload)
  return read
}

/** The person's access level on each of these, by id. */
export function useMyLevels(ids: readonly string[]): RecordsRead<ReadonlyMap<string, AccessLevel | null>> {
  return useRecordsRead(
    async (client) => {
      const read = await client.myLevels({ ids })
      return read.ok ? success(new Map(read.data.map(({ id, level }) => [id, level]))) : read
    },
    `levels:${ids.join(',')}`,
  )
}

export function useMyLevel(id?: string | null): RecordsRead<AccessLevel | null | undefined> {
  return useRecordsRead(
    async (client) => {
      if (!id) return nothing()
      const read = await client.myLevels({ ids: [id] })
      // When no entry comes back for the id the level is undefined, which stays distinct from a
      // level of null.
      return read.ok ? success(read.data[0]?.level) : read
    },
    `level:${id || 'none'}`,
  )
}

const NO_FIELDS: readonly TableField[] = []

/** The table's fields as they are shown: those that every record has, or those of one record type ("*" for all). */
export function useTableFields(tableId?: string | null, recordType?: string): RecordsRead<readonly TableField[]> {
  const read = useRecordsRead(
    async (client): Promise<RecordsResult<readonly TableField[]>> =>
      tableId ? client.fields({ table_id: tableId, recordType: recordType ?? '*' }) : success(NO_FIELDS),
    tableId ? `fields:${tableId}:${recordType ?? '*'}` : 'fields:none',
  )
  const { data, isFormer } = read
  // Draws again when the version changes, so presentations that become ready after the fields
  // still show.
  const version = useSyncExternalStore(fieldPresentationVersion.subscribe, fieldPresentationVersion.snapshot)

  // A sorted string compares by value, so the effect doesn't run again for a new array with the
  // same organizations. Fields of b, a and b give "a,b".
  const organizations = [...new Set(data?.map(({ organization_id }) => organization_id ?? ''))]
    .filter(Boolean)
    .sort()
    .join()
  useEffect(() => {
    if (organizations) void readyFieldPresentations(organizations.split(','))
  }, [organizations])

  // biome-ignore lint/correctness/useExhaustiveDependencies: with a new version the same fields are shown otherwise.
  const fields = useMemo(() => {
    const shown = data && presentFields(tableId ?? '', data)
    // Without a record type the client was asked for "*", so the narrowing to table-wide fields
    // happens here. A caller that passes "*" itself gets them all.
    if (recordType === undefined) return shown?.filter(isTableWideField)
    // The client has already been asked for this record type, so only data marked isFormer is
    // narrowed here.
    return isFormer && recordType !== '*' ? shown?.filter((field) => fieldAppliesTo(field, recordType)) : shown
  }, [data, isFormer, tableId, recordType, version])
  return { ...read, ...(fields && { data: fields }) }
}
