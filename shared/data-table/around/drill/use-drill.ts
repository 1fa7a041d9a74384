import { tableZone } from '@quendal/data-table/rules/columns/moments'
import { answerDrill } from '@quendal/data-table/rules/drill/answer-drill'
import { emptyQuestion } from '@quendal/data-table/rules/drill/change-question'
import { coverageNote } from '@quendal/data-table/rules/drill/coverage-note'
import type { DrillConfig } from '@quendal/data-table/rules/drill/drill-config'
import type { DrillAnswers, DrillState } from '@quendal/data-table/rules/drill/drill-state'
import { drillState } from '@quendal/data-table/rules/drill/make-drill-state'
import { readColumns } from '@quendal/data-table/rules/drill/read-columns'
import { type DrillModel, readRows } from '@quendal/data-table/rules/drill/row-values'
import { MOST_DRILLED_ROWS, vocabularyOf } from '@quendal/data-table/rules/drill/vocabulary'
import { useToday } from '@quendal/design-system/relative-time'
import { warnOnce } from '@quendal/kit/warn-once'
import { useCallback, useMemo, useState } from 'react'
import { useDrillAddress } from './use-drill-address'
import { useSameValue } from './use-same-value'

const NO_ROWS: readonly never[] = []
/** No address has a key that begins so. */
const OUTSIDE_THE_ADDRESS = '\u0000'

export interface Drill<Row> {
  readonly drill: DrillState<Row>
  /** Those in the window that pass the filters. */
  readonly rows: readonly Row[]
  /** The same of all rows, where these are only some. */
  narrow(all: readonly Row[]): readonly Row[]
  readonly config: DrillModel<Row>
  readonly answers: DrillAnswers
  /** Why there are none. */
  readonly refusal: string | undefined
  /** Ids of the columns that would say the same of each row. */
  readonly hiddenColumns: readonly string[]
}

function rowsAt<Row>(rows: readonly Row[], places: readonly number[]): readonly Row[] {
  if (places.length === rows.length) return rows
  const kept = new Set(places)
  return rows.filter((_, place) => kept.has(place))
}

/** The columns as dimensions and measures. Reading them takes long; naming them anew doesn't. */
function useDrillModel<Row>(config: DrillConfig<Row>, rows: readonly Row[], ceiling: number) {
  const { columns } = config
  const read = useMemo(() => readColumns(columns, rows, ceiling), [columns, rows, ceiling])
  const zone = config.timeZone ?? tableZone()
  const model = useMemo((): DrillModel<Row> => {
    const vocabulary = vocabularyOf(read, config, rows.length > 0 ? warnOnce : undefined)
    const { windowDimension = vocabulary.windowDimension, limit } = config
    return { ...vocabulary, windowDimension: windowDimension ?? undefined, timeZone: zone, limit }
  }, [read, config, rows, zone])
  return { model, columnIds: useSameValue(read.columns.map(({ key }) => key)) }
}

function useQuestion<Row>({ url = 'drill', question }: DrillConfig<Row>, { dimensions }: DrillModel<Row>) {
  const fallback = useSameValue(question ?? emptyQuestion())
  const own = useState(fallback)
  const address = useDrillAddress({ fallback, prefix: url === false ? OUTSIDE_THE_ADDRESS : url, dimensions })
  return url === false ? own : ([address.question, address.setQuestion] as const)
}

/** Answers a table's question from the rows at hand, where these are all there are, and not too many. */
export function useDrill<Row>(config: DrillConfig<Row>): Drill<Row> {
  const { enabled = true, ceiling = MOST_DRILLED_ROWS, source, headline } = config
  const rows = enabled ? config.rows : NO_ROWS
  const { model, columnIds } = useDrillModel(config, rows, ceiling)
  const [question, setQuestion] = useQuestion(config, model)
  const refusal = enabled ? coverageNote(rows.length, ceiling, source) : undefined
  const isRefused = refusal !== undefined
  const hasHeadline = headline !== undefined

  const { read, ...named } = model
  // A new label is no reason to count again.
  const counting = useSameValue(named)
  const { timeZone } = counting
  const values = useMemo(() => readRows(rows, { read, timeZone }), [rows, read, timeZone])
  const today = useToday(values.zone)
  // biome-ignore lint/correctness/useExhaustiveDependencies: another day makes the answers of "Today" stale.
  const answered = useMemo(
    () => answerDrill(values, question, { ...counting, read }, { columnIds, isRefused, hasHeadline }),
    [values, question, counting, read, columnIds, isRefused, hasHeadline, today],
  )
  const { answers, places, hiddenColumns } = answered
  const narrowed = useMemo(() => rowsAt(rows, places), [rows, places])
  const narrow = useCallback(
    (all: readonly Row[]) => {
      const options = { columnIds: [], isRefused: true, hasHeadline: false }
      const found = answerDrill(readRows(all, { read, timeZone }), question, { ...counting, read }, options)
      return rowsAt(all, found.places)
    },
    [question, counting, read, timeZone],
  )
  const drill = useMemo(
    () => drillState({ config, model, question, answered, refusal, onQuestionChange: (next) => setQuestion(next) }),
    [config, model, question, answered, refusal, setQuestion],
  )
  return { drill, rows: enabled ? narrowed : config.rows, narrow, config: model, answers, refusal, hiddenColumns }
}
