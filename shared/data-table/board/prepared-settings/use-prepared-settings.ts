/*
 * Turns a host's properties into the settings that a table is drawn from. They pass in order
 * through stable toolbar elements, defaults and preset, default row cards, archived rows, the
 * drill step and the selection, and last the id column and the list form. Each step works on the
 * result of those before it, so the order counts.
 */
import { useArchivedRows } from '@quendal/data-table/around/archived/use-archived-rows'
import { applyTablePreset } from '@quendal/data-table/around/presets/table-presets'
import type { OrvekDataTableProps } from '@quendal/data-table/model/settings/table-settings'
import type { TableSurroundings } from '@quendal/data-table/model/surroundings'
import { withDefaultRowCards } from '@quendal/data-table/table/cards/row-card'
import type { RowDensity } from '@quendal/design-system/table'
import { useOrvekDataTableHost } from '@quendal/design-system/table-contexts'
import { useMemo } from 'react'
import { listSettings } from './list-settings'
import { withRowTokenColumn } from './row-token-column'
import { useOwnSelection } from './use-own-selection'
import { useStableElements } from './use-stable-elements'

interface PreparedSettings<Row> {
  readonly settings: OrvekDataTableProps<Row>
  readonly density: RowDensity
}

/** A hook that narrows the rows to what a drill asks. Only tables with a drill bring one. */
export type DrillStep = <Row>(settings: OrvekDataTableProps<Row>) => OrvekDataTableProps<Row>

const useNoDrill: DrillStep = (settings) => settings

/** The host's properties, with all that the page around and the table itself fill in. */
export function usePreparedSettings<Row>(
  props: OrvekDataTableProps<Row>,
  { defaults }: TableSurroundings,
  useDrillStep: DrillStep = useNoDrill,
): PreparedSettings<Row> {
  const host = useOrvekDataTableHost()
  const { defaultCopyPlacement } = host
  const toolbar = useStableElements(props.toolbar)
  const whole = useMemo((): OrvekDataTableProps<Row> => {
    // A property given as undefined would overwrite its default in the spread below, so it is
    // dropped first. With `density: undefined` the density in `defaults` stays.
    const own = Object.fromEntries(Object.entries({ ...props, toolbar }).filter(([, value]) => value !== undefined))
    const filledIn = applyTablePreset({
      rowCopyPlacement: defaultCopyPlacement,
      ...(defaults as Partial<OrvekDataTableProps<Row>>),
      ...(own as unknown as OrvekDataTableProps<Row>),
    })
    return withDefaultRowCards<Row, OrvekDataTableProps<Row>>(filledIn)
  }, [props, toolbar, defaults, defaultCopyPlacement])
  // The drill step is called as a hook, so a table must pass the same one at every draw.
  const given = useDrillStep(useArchivedRows(whole))
  const selection = useOwnSelection(given)
  const settings = useMemo(() => {
    // The id column is added first, so that `listSettings` gets it among its columns.
    const ready = { ...given, selection, columns: withRowTokenColumn(given) }
    return ready.presentation === 'list' ? listSettings(ready) : ready
  }, [given, selection])
  return { settings, density: given.density ?? host.defaultDensity ?? 'normal' }
}
