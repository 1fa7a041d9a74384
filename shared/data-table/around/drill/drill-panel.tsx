import { useTable } from '@quendal/data-table/model/table-model'
import { defaultChartTime } from '@quendal/data-table/rules/drill/chart-plan'
import type { DrillAnswers, DrillState } from '@quendal/data-table/rules/drill/drill-state'
import { useOrvekDataTableHost } from '@quendal/design-system/table-contexts'
import { type ComponentType, useMemo } from 'react'
import { OrvekDrillAnswerTable } from './answer/drill-answer-table'
import { useMatchingRows } from './use-matching-rows'
import { useTableDrill } from './use-table-drill'

const CHART_HEIGHT = 200
/** The answer is still to come. */
const NO_ANSWERS: DrillAnswers = {}

interface DrillPanelProps<Row> {
  drill: DrillState<Row>
}

/** The answer in the place of a table's rows, with its chart above. */
export function DrillPanel() {
  const drill = useTableDrill<unknown>()
  return drill && <AnswerPanel drill={drill} />
}

function AnswerPanel<Row>({ drill }: DrillPanelProps<Row>) {
  const { settings, density, addressId, query, rows } = useTable<Row>()
  const matching = useMatchingRows(drill)
  const { dimensions, measures, question, onQuestionChange, emptyLabel, answerRows } = drill
  const rowNoun = drill.rowNoun ?? settings.grouping?.rowNoun ?? 'record'
  // What the table's own search and filters leave out isn't counted either.
  const found = useMemo(
    () => (query.isFiltered && answerRows ? answerRows(matching) : drill.answers),
    [query.isFiltered, answerRows, matching, drill.answers],
  )
  const answers = rows.isPending ? NO_ANSWERS : found
  return (
    <div data-orvek-drill-panel="" className="flex min-h-0 min-w-0 flex-col gap-2">
      {drill.chart && <ChartSlot drill={drill} rows={matching} />}
      <OrvekDrillAnswerTable
        {...{ dimensions, measures, question, onQuestionChange, answers, emptyLabel, rowNoun, density }}
        urlStateId={addressId}
        paths={drill.paths}
        error={drill.error}
        attributes={drill.attributes}
        cross={drill.cross}
        {...drill.answer}
      />
    </div>
  )
}

function ChartSlot<Row>({ drill, rows }: DrillPanelProps<Row> & { rows: readonly Row[] }) {
  const { DrillChart } = useOrvekDataTableHost()
  const { dimensions, measures, question, onQuestionChange, chart = {}, chartAnswerRows, paths, emptyLabel } = drill
  const { seriesLimit, measure, stack, time = defaultChartTime(question, drill), height = CHART_HEIGHT } = chart
  const answers = useMemo(() => (DrillChart ? chartAnswerRows?.(rows) : undefined), [DrillChart, chartAnswerRows, rows])
  // The host's own component says what it takes.
  const Chart = DrillChart as ComponentType<Readonly<Record<string, unknown>>> | undefined
  return (
    <div data-orvek-drill-chart-slot="">
      {Chart ? (
        <Chart
          {...{ dimensions, measures, question, onQuestionChange, answers, time, height, emptyLabel }}
          {...(seriesLimit !== undefined && { seriesLimit })}
          {...(measure !== undefined && { measure })}
          {...(stack && { stack })}
          {...(paths && { paths })}
          error={drill.chartError ?? null}
        />
      ) : (
        <p data-orvek-drill-chart-missing="" className="text-footnote text-muted-foreground">
          Chart unavailable here
        </p>
      )}
    </div>
  )
}
