/*
 * Puts a table together: the properties are completed with what the surroundings give, then it is
 * settled whether the table keeps its state in the address, and then the board is drawn. The steps
 * after `usePreparedSettings` read its settings, not the raw properties, so it has to come first.
 * Density and surroundings are handed down through the layers around the board.
 */
import { useAutomaticAddressId } from '@quendal/data-table/around/address/use-address-id'
import { TableDensityContext, TableLookLayer } from '@quendal/data-table/around/look/table-look'
import { addressChoiceOf } from './address-settings-of'
import { EmptyTable, isWhollyEmpty } from './empty-table'
import type { OrvekDataTableProps } from './settings/table-settings'
import { usePreparedSettings } from './state/use-prepared-settings'
import { useRecordIdPart } from './state/use-record-in-address'
import { InsideTable, useTableSurroundings } from './surroundings'
import { TableBoard } from './table-board'
import { TableInAddress } from './table-in-address'

/** A table of records: it finds, sorts, groups and edits them, and shows them as cards where there is little room. */
export function OrvekDataTable<Row>(props: OrvekDataTableProps<Row>) {
  const { surroundings, isNested } = useTableSurroundings()
  const { settings, density } = usePreparedSettings(props, surroundings)
  const address = addressChoiceOf(settings, props, isNested)
  // The hook runs on every render, with undefined where no automatic id is wanted, because hooks
  // can't be called conditionally.
  const automaticId = useAutomaticAddressId(address?.isAutomatic ? settings.tableId : undefined)
  const recordIdPart = useRecordIdPart(settings.recordIdParam, isNested)
  // This return has to stay behind the last hook: a table that goes from empty to filled would
  // otherwise change its number of hooks between renders.
  if (isWhollyEmpty(settings)) return <EmptyTable settings={settings} />

  const id = address?.isAutomatic ? automaticId : address?.settings.id
  const board = { settings, density, recordIdPart }
  return (
    <TableDensityContext value={density}>
      <TableLookLayer density={density}>
        <InsideTable surroundings={surroundings}>
          {address && id ? (
            <TableInAddress
              // Under another id, it is another table.
              key={id}
              address={{ ...address.settings, id }}
              isAutomatic={address.isAutomatic}
              {...board}
            />
          ) : (
            <TableBoard {...board} />
          )}
        </InsideTable>
      </TableLookLayer>
    </TableDensityContext>
  )
}
