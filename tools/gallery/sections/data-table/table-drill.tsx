/*
 * Shows tables whose rows are grouped and opened step by step. The first lets the data table run
 * the drill from a question that starts without groups. The second calls the drill hook itself and
 * passes its result to a headline, a bar and an answer table, which so work on one question. The
 * last sets a row ceiling below the number of orders.
 */
import { OrvekDataTable } from '@quendal/data-table'
import { OrvekDrillAnswerTable } from '@quendal/data-table/around/drill/answer/drill-answer-table'
import { DrillBar } from '@quendal/data-table/around/drill/bar/drill-bar'
import { DrillHeadlineRow } from '@quendal/data-table/around/drill/bar/drill-headline'
import { useDrill } from '@quendal/data-table/around/drill/use-drill'
import { emptyQuestion } from '@quendal/data-table/rules/drill/change-question'
import type { GroupValue } from '@quendal/data-table/rules/drill/question'
import { useMemo } from 'react'
import { Example } from '../../example'
import { ORDER_COLUMNS, ORDERS, type Order } from './orders'

export const title = 'Tables: groups that open'

const orderId = ({ id }: Order) => id

const STATUS_COLORS: Readonly<Record<string, string>> = { Open: '1', Packed: '2', Shipped: '3', Delivered: '4' }
/**
 * Packed gives --orvek-chart-2. A status without an entry, such as Returned, gives
 * --orvek-chart-other, and so does null, which is looked up as an empty string.
 */
const colorFor = (value: GroupValue) => `--orvek-chart-${STATUS_COLORS[value ?? ''] ?? 'other'}`

const DRILL = {
  question: emptyQuestion(['count', 'sum_total']),
  rowNoun: 'order',
}

/**
 * The grouping follows the spread, so it replaces whatever the empty question holds there. With as
 * const, words such as 'choice' and 'low' keep their literal types.
 */
const BY_STATUS = {
  question: { ...emptyQuestion(['sum_total', 'count', 'avg_total']), by: ['status', 'client'], share: true },
  url: 'sales',
  rowNoun: 'order',
  extraDimensions: [{ key: 'status', label: 'Status', kind: 'choice', cardinality: 'low', colorFor }],
  headline: { title: 'Sales', also: ['count'] },
} as const

/**
 * Rows and columns join the settings here, as no data table is there to supply them.
 */
function AnswerAlone() {
  // The empty dependency list is enough because all parts are module constants. It hands the hook
  // the same object on each render.
  const config = useMemo(() => ({ ...BY_STATUS, rows: ORDERS, columns: ORDER_COLUMNS }), [])
  const { drill } = useDrill(config)
  const { headline, dimensions, measures, question, onQuestionChange, answers, attributes } = drill
  // Headline and answer table get the same measures, question and answers, so their figures can't
  // come from different questions.
  const shared = { measures, question, answers }
  return (
    <div className="flex w-full min-w-0 flex-col gap-3">
      {headline && <DrillHeadlineRow {...shared} headline={headline} />}
      <DrillBar drill={drill} />
      <OrvekDrillAnswerTable
        {...shared}
        {...{ dimensions, onQuestionChange, attributes }}
        rowNoun="order"
        exportTitle="Sales by status"
        pareto={{ measure: 'sum_total' }}
        rowActions={{ selectable: true, label: 'group' }}
        search
      />
    </div>
  )
}

/**
 * ORDERS holds 2,000 rows, twice this ceiling. Raising it to 2,000 or more would take away the
 * case that the example is there to show.
 */
const TOO_MANY = { question: { ...emptyQuestion(), by: ['status'] }, url: 'refused', ceiling: 1000, rowNoun: 'order' }

/**
 * The first table must start without groups: the page test presses a control named “Group rows: No
 * groups” in this section.
 */
export default function TableDrillSection() {
  return (
    <>
      <Example
        title="2,000 orders of two years"
        note="Group them, go into a group, and back along the trail. The question stands in the address."
        className="block"
      >
        <OrvekDataTable
          tableId="drilled-orders"
          data={ORDERS}
          columns={ORDER_COLUMNS}
          getRowId={orderId}
          drill={DRILL}
        />
      </Example>
      <Example title="An answer by itself" className="block">
        <AnswerAlone />
      </Example>
      <Example title="More rows than are grouped here" className="block">
        <OrvekDataTable urlState={false} data={ORDERS} columns={ORDER_COLUMNS} getRowId={orderId} drill={TOO_MANY} />
      </Example>
    </>
  )
}
