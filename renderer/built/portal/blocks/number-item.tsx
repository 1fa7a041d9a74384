/*
 * Shows one item of a portal as a tile with a single number. NumberItem asks problemOf first, then
 * takes the database's answer or, without one, works out a chart from the rows that were read.
 * From either, numberOf picks the number and numberText words it.
 */
import { recordOf, recordsOf } from '@quendal/data/stored-values'
import { KpiTile } from '@quendal/design-system/kpi'
import { formatCount } from '@quendal/kit/format'
import { isFiniteNumber } from '@quendal/kit/unknown-value'
import { chartFromRows, type PortalChart } from '../items/chart-from-rows'
import type { ChartAnswer } from '../items/portal-charts'
import type { PortalItem } from '../items/portal-item'
import type { ShownField } from '../record-words/shown-field'
import { valueText } from '../record-words/value-text'
import { contextOf, type PlacedItem, problemOf } from './placed-item'

/** The one number of an answer. Nothing to count is a count too. */
function numberOf({ measure_op }: PortalItem, chart: PortalChart | ChartAnswer): number | null {
  const [row] = recordsOf(recordOf(chart).rows)
  // Without a row a count is 0, but a sum or an average has no value, and the tile shows a dash.
  if (!row) return measure_op === 'count' ? 0 : null
  return Object.values(recordOf(row.measures)).find(isFiniteNumber) ?? null
}

/** Of amounts of money the total is money too, as in a chart of them. */
const OF_VALUES = ['sum', 'avg', 'min', 'max', 'median', 'range']

function numberText(
  { measure_op, measure_key }: PortalItem,
  value: number,
  fields: readonly ShownField[] = [],
): string {
  // A count stays a plain number even if it has a measured field. Where the field is not among
  // those shown, or gives no text, formatCount words the number.
  const measured = OF_VALUES.includes(measure_op) ? fields.find(({ key }) => key === measure_key) : undefined
  return (measured && valueText(value, measured)) || formatCount(value)
}

export function NumberItem(placed: PlacedItem) {
  const { item, read, answer, parts } = placed
  const problem = problemOf(placed)
  // A problem rules out any number, even if an answer is there. problemOf gives null only when
  // read is set, so one of the two sources is at hand.
  const chart = problem ? undefined : (answer ?? (read && chartFromRows(item, contextOf(read))))
  const value = chart ? numberOf(item, chart) : null
  const { errorMenu: ErrorMenu } = parts
  return (
    <div data-portal-block="kpi" className="contents">
      <KpiTile
        label={item.title || read?.table.name || 'Total'}
        value={value === null ? '–' : numberText(item, value, read?.fields)}
        // A reason that is cut off explains nothing.
        className="[--kpi-lines:6]"
        hint={
          problem && (
            <span role="alert">
              {problem}
              <ErrorMenu error={problem} operation="Render this portal summary block" />
            </span>
          )
        }
      />
    </div>
  )
}
