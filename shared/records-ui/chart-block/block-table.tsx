/*
 * Chooses between two tables for a drawn block. With a status and a second group it goes back to
 * the rows and pivots them, one column for each stage. Otherwise it hands the ready points to a
 * table with a column for each measure.
 */
import { recordsOf, textOr } from '@quendal/data/stored-values'
import { formatChartNumber } from '@quendal/diagrams/charts/numbers'
import { metricNameOf } from '@quendal/records'
import { specialFormatOf } from '@quendal/records/field-kinds'
import { rowsOf } from './block'
import type { DrawnBlock } from './drawn-block'
import { stagePivot, valueWords } from './groups'
import { PRIOR_SERIES } from './points'
import { PointTable, StageTable } from './tables'

/** Groups of a status and of something else become a table of stages; all others a row for each group. */
export function BlockTable({ drawn }: { drawn: DrawnBlock }) {
  const { block, fields = [], groupKeys, main, full, wordsOf } = drawn
  // The status may stand first or second in `groupKeys`: for customer and status, as for status
  // and customer, the lines are customers. A status alone leaves `lineKey` undefined and gets the
  // plain table.
  const stage = fields.find((field) => groupKeys.includes(field.key) && specialFormatOf(field) === 'status')
  const lineKey = groupKeys.find((key) => key !== stage?.key)
  if (stage && lineKey) {
    // The order of the choices in the field sets the order of the stages, not the order in which
    // the rows arrive.
    const order = recordsOf(stage.public_choices).map(({ key }) => textOr(key, ''))
    const words = (key: string, value: unknown) => valueWords(key, value, wordsOf)
    const pivot = stagePivot(rowsOf(block), [stage.key, lineKey], main.key, order, words)
    return <StageTable name={drawn.title} pivot={pivot} lineLabel={drawn.fieldLabel(lineKey)} format={full} />
  }
  const prior = { key: PRIOR_SERIES, label: drawn.windowLabel('prior_window') ?? 'Before', format: full }
  const further = drawn.drawsFurther ? drawn.further : []
  return (
    <PointTable
      name={drawn.title}
      points={drawn.points}
      series={[
        { key: main.key, label: drawn.windowLabel('window') ?? main.label, format: full },
        ...(block.compare ? [prior] : []),
        ...further.map((measure) => ({
          key: metricNameOf(measure),
          label: drawn.labelOf(measure),
          format: drawn.formatOf(measure).full ?? formatChartNumber,
        })),
      ]}
      withCounts={main.measure.op !== 'count'}
      onDrill={drawn.onDrill}
    />
  )
}
