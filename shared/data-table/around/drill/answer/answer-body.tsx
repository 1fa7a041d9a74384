/*
 * Draws the body and the total row of a table of groups. `AnswerBody` picks one state in a fixed
 * order: error, loading, no groups, no match for the search, and at last the groups themselves,
 * which `AnswerLevel` draws from level 0. `AnswerFoot` appears only when there are groups and no
 * error. Both take all they show from one `AnswerContext`, and their cells must agree with the
 * column count worked out here.
 */
import { measureValue } from '@quendal/data-table/rules/drill/answer-tree'
import { measureText } from '@quendal/data-table/rules/drill/answer-words'
import { PHONE_HIDDEN_CLASS } from '@quendal/data-table/table/look/phone'
import { cn } from '@quendal/design-system/cn'
import { ErrorBox } from '@quendal/design-system/errors'
import { Skeleton } from '@quendal/design-system/loaders'
import { countedNoun, pluralNoun } from '@quendal/kit/format'
import type { ReactNode } from 'react'
import { valueCell } from './answer-cells'
import type { AnswerContext } from './answer-context'
import { AnswerLevel } from './answer-rows'

const LOADING_ROWS = ['a', 'b', 'c', 'd']

/**
 * The 2 stands for the name cell and the empty cell at the end, as in the foot. When pivoting,
 * each measure has one cell per column and one for the total: 3 columns and 2 measures give 2 + 4
 * × 2 = 10. Otherwise 1 attribute and 2 measures give 5.
 */
const columnCountOf = ({ view, isPivoting }: AnswerContext): number => {
  const { measures, columns, attributes } = view
  return 2 + (isPivoting ? (columns.length + 1) * measures.length : attributes.length + measures.length)
}

/** A row of one cell. */
function WholeRow({ context, children, ...props }: { context: AnswerContext; children: ReactNode }) {
  return (
    <tr {...props}>
      <td colSpan={columnCountOf(context)} className="py-4 text-center text-muted-foreground">
        {children}
      </td>
    </tr>
  )
}

export function AnswerBody({ context }: { context: AnswerContext }) {
  const { view, props, rowNoun } = context
  const { tree, isSearching, nodes } = view
  // Checked first, so an error hides groups that are already there.
  if (props.error) {
    return (
      <WholeRow context={context}>
        <ErrorBox operation="Work out the groups" origin="design-system/DrillAnswerTable">
          {props.error}
        </ErrorBox>
      </WholeRow>
    )
  }
  if (!tree) {
    return LOADING_ROWS.map((key) => (
      <tr key={key} data-orvek-drill-loading="">
        <td colSpan={columnCountOf(context)}>
          <Skeleton height="chip" width="full" />
        </td>
      </tr>
    ))
  }
  // `tree.nodes` holds the groups before the search and `nodes` those left after it. Asking the
  // tree first tells an empty answer from a search without a match.
  if (tree.nodes.length === 0) return <WholeRow context={context}>No {pluralNoun(rowNoun)} to group here.</WholeRow>
  if (isSearching && nodes.length === 0) {
    return (
      <WholeRow context={context} data-orvek-drill-search-empty="">
        {tree.other ? 'No group shown matches. The rest are in Other.' : 'No group matches.'}
      </WholeRow>
    )
  }
  // While a search is on, the Other row is left out. The total stays the parent either way, so
  // shares don't change with the search.
  return (
    <AnswerLevel
      context={context}
      level={0}
      nodes={nodes}
      other={isSearching ? null : tree.other}
      parent={tree.total}
      parentKey=""
    />
  )
}

export function AnswerFoot({ context }: { context: AnswerContext }) {
  const { view, rowNoun, isPivoting, props } = context
  const { tree, measures, columns, attributes } = view
  if (!tree || tree.nodes.length === 0 || props.error) return null
  // The cells follow the order of the body: name, pivot columns or attributes, measures, end.
  // Attributes have no total, but need their empty cells to keep the measures in place.
  return (
    <tfoot>
      <tr data-orvek-drill-total="" className="font-semibold">
        <td>
          Total{' '}
          <span className={cn('font-normal text-footnote text-muted-foreground', PHONE_HIDDEN_CLASS)}>
            {countedNoun(tree.total.row_count, rowNoun)}
          </span>
        </td>
        {isPivoting
          ? columns.flatMap((column) =>
              measures.map((measure) => (
                <td
                  key={`${column.other ? 'other' : ''}/${column.value}/${measure.key}`}
                  className="text-end tabular-nums"
                >
                  {measureText(measure, measureValue(column.total, measure.key))}
                </td>
              )),
            )
          : attributes.map(({ key }) => <td key={key} />)}
        {measures.map((measure) => (
          <td key={measure.key} data-orvek-drill-total-measure={measure.key} className="text-end">
            {valueCell(context, tree.total, measure)}
          </td>
        ))}
        <td />
      </tr>
    </tfoot>
  )
}
