/*
 * Shows a drill's answer as a table, with a chart above it where the drill asks for one. The
 * drill's state comes from useTableDrill, and the rows that both parts count come from
 * useMatchingRows. While rows are still being read, answers and errors are held back from both
 * parts, so nothing half counted is shown. The chart itself is a component supplied by the host;
 * without one, a line of text takes its place.
 */
import { useTable } from '@quendal/data-table/model/table-model'
import { defaultChartTime } from '@quendal/data-table/rules/drill/chart-plan'
import type { DrillAnswers, DrillState } from '@quendal/data-table/rules/drill/drill-state'
import { useOrvekDataTableHost } from '@quendal/design-system/table-contexts'
import { type ComponentType, useMemo } from 'react'
import { OrvekDrillAnswerTable } from './answer/drill-answer-table'
import { useMatchingRows } from './use-matching-rows'
import { useTableDrill } from './use-table-drill'

/**
 * Used where the drill's chart settings give no height.
 */
const CHART_HEIGHT = 200
/** The answer is still to come. */
const NO_ANSWERS: DrillAnswers = {}

interface DrillPanelProps<Row> {
  drill: DrillState<Row>
}

/** The answer in the place of a table's rows, with its chart above. */
export function DrillPanel() {
  // Without a drill nothing is drawn, and AnswerPanel with its hooks isn't mounted at all.
  const drill = useTableDrill<unknown>()
  return drill && <AnswerPanel drill={drill} />
}

function AnswerPanel<Row>({ drill }: DrillPanelProps<Row>) {
  const { settings, density, addressId, query, rows } = useTable<Row>()
  // Counted again through answerRows only if the query is filtered and the drill can do so.
  // Otherwise drill.answers is taken as it stands.
  const matching = useMatchingRows(drill)
  const { dimensions, measures, question, onQuestionChange, emptyLabel, answerRows } = drill
  // The drill's own noun wins over that of the table's grouping; "record" is the last resort.
  const rowNoun = drill.rowNoun ?? settings.grouping?.rowNoun ?? 'record'
  // What the table's own search and filters leave out isn't counted either.
  const found = useMemo(
    () => (query.isFiltered && answerRows ? answerRows(matching) : drill.answers),
    [query.isFiltered, answerRows, matching, drill.answers],
  )
  // A refusal counts for the rows at hand. While more are on their way, nobody can say whether it stands.
  const isComing = rows.isPending || rows.isLoadingMore
  // NO_ANSWERS is one shared object, so its identity stays the same across renders while rows
  // load.
  const answers = isComing ? NO_ANSWERS : found
  return (
    <div data-orvek-drill-panel="" className="flex min-h-0 min-w-0 flex-col gap-2">
      {drill.chart && <ChartSlot drill={drill} rows={matching} isComing={isComing} />}
      <OrvekDrillAnswerTable
        {...{ dimensions, measures, question, onQuestionChange, answers, emptyLabel, rowNoun, density }}
        urlStateId={addressId}
        paths={drill.paths}
        error={isComing ? undefined : drill.error}
        attributes={drill.attributes}
        cross={drill.cross}
        {...drill.answer}
      />
    </div>
  )
}

interface ChartSlotProps<Row> extends DrillPanelProps<Row> {
  rows: readonly Row[]
  isComing: boolean
}

function ChartSlot<Row>({ drill, rows, isComing }: ChartSlotProps<Row>) {
  const { DrillChart } = useOrvekDataTableHost()
  const { dimensions, measures, question, onQuestionChange, chart = {}, chartAnswerRows, paths, emptyLabel } = drill
  // The default time is worked out from the question and the drill, and applies only where the
  // chart settings leave time undefined.
  const { seriesLimit, measure, stack, time = defaultChartTime(question, drill), height = CHART_HEIGHT } = chart
  const isDrawn = DrillChart !== undefined && !isComing
  // Counting for the chart is skipped when there is no chart component or rows are still coming.
  // The chart then gets undefined answers.
  const answers = useMemo(() => (isDrawn ? chartAnswerRows?.(rows) : undefined), [isDrawn, chartAnswerRows, rows])
  // The host's own component says what it takes.
  const Chart = DrillChart as ComponentType<Readonly<Record<string, unknown>>> | undefined
  return (
    <div data-orvek-drill-chart-slot="" className="relative z-10">
      {Chart ? (
        <Chart
          {...{ dimensions, measures, question, onQuestionChange, answers, time, height, emptyLabel }}
          {...(seriesLimit !== undefined && { seriesLimit })}
          {...(measure !== undefined && { measure })}
          {...(stack && { stack })}
          {...(paths && { paths })}
          error={(isComing ? undefined : drill.chartError) ?? null}
        />
      ) : (
        <p data-orvek-drill-chart-missing="" className="text-footnote text-muted-foreground">
          Chart unavailable here
        </p>
      )}
    </div>
  )
}
