/*
 * Builds the settings that the table works with, in layers where the later one wins: the host's
 * copy placement, the defaults of the surroundings, then the table's own properties. The selection
 * is worked out from that result and laid over it, and a list is adapted last, so that
 * `listSettings` sees everything.
 */
import { withDefaultRowCards } from '@quendal/data-table/around/record-cards/row-card'
import type { RowDensity } from '@quendal/design-system/table'
import { useOrvekDataTableHost } from '@quendal/design-system/table-contexts'
import { useMemo } from 'react'
import { listSettings } from '../list-settings'
import type { OrvekDataTableProps } from '../settings/table-settings'
import type { TableSurroundings } from '../surroundings'
import { useOwnSelection } from './use-own-selection'

export interface PreparedSettings<Row> {
  readonly settings: OrvekDataTableProps<Row>
  readonly density: RowDensity
}

/** The host's properties, with all that the page around and the table itself fill in. */
export function usePreparedSettings<Row>(
  props: OrvekDataTableProps<Row>,
  { defaults }: TableSurroundings,
): PreparedSettings<Row> {
  const host = useOrvekDataTableHost()
  const { defaultCopyPlacement } = host
  const given = useMemo((): OrvekDataTableProps<Row> => {
    // A property passed as undefined would overwrite a default when spread, so it is dropped
    // first: `density: undefined` keeps the density of the surroundings.
    const own = Object.fromEntries(Object.entries(props).filter(([, value]) => value !== undefined))
    return withDefaultRowCards<Row, OrvekDataTableProps<Row>>({
      rowCopyPlacement: defaultCopyPlacement,
      ...(defaults as Partial<OrvekDataTableProps<Row>>),
      ...(own as unknown as OrvekDataTableProps<Row>),
    })
  }, [props, defaults, defaultCopyPlacement])
  const selection = useOwnSelection(given)
  const settings = useMemo(() => {
    const whole = { ...given, selection }
    return whole.presentation === 'list' ? listSettings(whole) : whole
  }, [given, selection])
  // `given.density` already includes the defaults around, so the host's density counts only after
  // those.
  return { settings, density: given.density ?? host.defaultDensity ?? 'normal' }
}
