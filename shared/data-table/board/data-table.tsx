import { loadDrill } from '@quendal/data-table/around/drill/lazy-parts'
import { useAutomaticAddressId } from '@quendal/data-table/model/address/use-address-id'
import type { OrvekDataTableProps } from '@quendal/data-table/model/settings/table-settings'
import { InsideTable, useTableSurroundings } from '@quendal/data-table/model/surroundings'
import { TableDensityContext, TableLookLayer } from '@quendal/data-table/table/look/table-look'
import { clientLazy } from '@quendal/kit/lazy'
import { addressChoiceOf } from './address-settings-of'
import { EmptyTable, isWhollyEmpty } from './empty-table'
import { type DrillStep, usePreparedSettings } from './prepared-settings/use-prepared-settings'
import { TableBoard } from './table-board'
import { TableInAddress } from './table-in-address'
import { useRecordIdPart } from './use-record-in-address'

interface WholeTableProps<Row> {
  given: OrvekDataTableProps<Row>
  /** The same hook as long as the table stands. */
  useDrillStep?: DrillStep
}

function WholeTable<Row>({ given: props, useDrillStep }: WholeTableProps<Row>) {
  const { surroundings, isNested } = useTableSurroundings()
  const { settings, density } = usePreparedSettings(props, surroundings, useDrillStep)
  const address = addressChoiceOf(settings, props, isNested)
  const automaticId = useAutomaticAddressId(address?.isAutomatic ? settings.tableId : undefined)
  const recordIdPart = useRecordIdPart(settings.recordIdParam, isNested)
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

/** Rows that a host hands over page by page lie in the query. */
const withoutRows = ({ query, ...props }: OrvekDataTableProps<never>): OrvekDataTableProps<never> => ({
  ...props,
  data: undefined,
  isLoading: true,
  query: query?.mode === 'controlled-append' ? { ...query, pagination: { rows: [], hasNextPage: false } } : query,
})

/** The drill loads with the first table that has one. Until then that table stands there without rows. */
const DrilledTable = clientLazy<OrvekDataTableProps<never>>(
  async () => {
    const useDrilledSettings = await loadDrill()
    return (props) => <WholeTable given={props} useDrillStep={useDrilledSettings} />
  },
  {
    placeholder: (props) => <WholeTable given={{ ...withoutRows(props), drill: undefined }} />,
    missing: (props) => <WholeTable given={{ ...props, drill: undefined }} />,
  },
)

/** A table of records: it finds, sorts, groups and edits them, and shows them as cards where there is little room. */
export function OrvekDataTable<Row>(props: OrvekDataTableProps<Row>) {
  // A lazy component can't know the rows' type.
  return props.drill ? (
    <DrilledTable {...(props as unknown as OrvekDataTableProps<never>)} />
  ) : (
    <WholeTable given={props} />
  )
}
