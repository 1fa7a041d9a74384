/*
 * Draws the table head, in one row or in two when the answer pivots, and turns a press on a column
 * name into a question with another sort. No sort state is kept here: the buttons and `aria-sort`
 * read the sort from the question, and a press hands a changed copy to `onQuestionChange`. Columns
 * are told apart by a sort key: `label` for the groups, the measure's key for its total, `delta:`
 * and that key for its change, and a key from `acrossSortKey` for a measure within one column
 * across.
 */
import { acrossSortKey } from '@quendal/data-table/rules/drill/answer-tree'
import { refsText } from '@quendal/data-table/rules/drill/answer-words'
import { findDimension } from '@quendal/data-table/rules/drill/dimensions'
import type { DrillMeasure } from '@quendal/data-table/rules/drill/question'
import { walkHeads } from '@quendal/data-table/table/rows/walk-heads'
import { Button } from '@quendal/design-system/control-button'
import { keepOneTabStop } from '@quendal/design-system/rows/row-stops'
import { ArrowDownGlyph, ArrowUpGlyph } from '@quendal/icons/glyphs'
import type { ReactNode } from 'react'
import type { AnswerContext } from './answer-context'

interface SortButtonProps {
  context: AnswerContext
  sortKey: string
  name: string
  title?: string
  children: ReactNode
}

/** Sorts from the greatest; pressed again, from the least. */
function SortButton({ context, sortKey, name, title, children }: SortButtonProps) {
  const { question, onQuestionChange } = context.props
  // Undefined unless this column holds the sort, which also leaves out the arrow. Presses on one
  // column thus go `desc`, `asc`, `desc`; none of them takes the sort away.
  const direction = question.sort?.key === sortKey ? question.sort.direction : undefined
  const Arrow = direction === 'asc' ? ArrowUpGlyph : ArrowDownGlyph
  return (
    <Button
      variant="quiet"
      placement="column-head"
      data-orvek-drill-sort={sortKey}
      aria-label={name}
      title={title}
      iconEnd={direction && <Arrow />}
      takesEveryPress
      onClick={() =>
        onQuestionChange({ ...question, sort: { key: sortKey, direction: direction === 'desc' ? 'asc' : 'desc' } })
      }
    >
      {children}
    </Button>
  )
}

/**
 * Undefined leaves the attribute off the cell, so a column that isn't sorted by makes no claim
 * about order.
 */
const ariaSort = ({ props: { question } }: AnswerContext, key: string) => {
  if (question.sort?.key !== key) return undefined
  return question.sort.direction === 'asc' ? 'ascending' : 'descending'
}

interface MeasureHeadProps {
  context: AnswerContext
  measure: DrillMeasure
  sortKey: string
  /** Of a column across. */
  column?: string
}

/**
 * `column` is passed only for the columns across of a pivot. It is added to the spoken name,
 * because the visible label repeats under each column, and it leaves out the Δ button. In a pivot,
 * only the measures under Total can therefore be sorted by their change.
 */
function MeasureHead({ context, measure, sortKey, column }: MeasureHeadProps) {
  const { label, description, key } = measure
  const { compare } = context.props.question
  const name = `Sort groups by ${label}${column === undefined ? '' : `, ${column}`}`
  return (
    <th scope="col" aria-sort={ariaSort(context, sortKey)} data-align="right">
      <span className="inline-flex items-center justify-end">
        <SortButton context={context} sortKey={sortKey} name={name} title={description}>
          {label}
        </SortButton>
        {compare && column === undefined && (
          <SortButton
            context={context}
            sortKey={`delta:${key}`}
            name={`Sort groups by the change in ${label}`}
            title="Sort by the change against the prior window"
          >
            Δ
          </SortButton>
        )}
      </span>
    </th>
  )
}

function GroupsHead({ context, rowSpan }: { context: AnswerContext; rowSpan?: number }) {
  const { view, props } = context
  const [first = '', ...others] = view.refs
  const label = refsText(props.dimensions, view.refs)
  // A description belongs to one dimension, so it is shown only when the label names just one.
  const title = others.length === 0 ? findDimension(props.dimensions, first)?.description : undefined
  return (
    <th scope="col" rowSpan={rowSpan} aria-sort={ariaSort(context, 'label')}>
      <SortButton context={context} sortKey="label" name={`Sort groups by ${label}`} title={title}>
        {label}
      </SortButton>
    </th>
  )
}

/**
 * The column looks empty, but its hidden text gives screen readers a name for it. In a pivot it
 * spans both head rows, as the groups' head does, since the second row holds measures only.
 */
const OptionsHead = ({ rowSpan }: { rowSpan?: number }) => (
  <th scope="col" rowSpan={rowSpan} className="w-px">
    <span className="sr-only">Drill options</span>
  </th>
)

export function AnswerHead({ context }: { context: AnswerContext }) {
  const { view, isPivoting } = context
  const { measures, columns, attributes } = view
  if (!isPivoting) {
    return (
      <thead className="text-footnote">
        <tr ref={keepOneTabStop} onKeyDown={walkHeads}>
          <GroupsHead context={context} />
          {attributes.map(({ key, label, description }) => (
            <th key={key} scope="col" data-orvek-drill-attribute-header="" title={description}>
              {label}
            </th>
          ))}
          {measures.map((measure) => (
            <MeasureHead key={measure.key} context={context} measure={measure} sortKey={measure.key} />
          ))}
          <OptionsHead />
        </tr>
      </thead>
    )
  }
  // Each column across, and Total, spans its measures in the second row: 3 columns and 2 measures
  // give 4 heads of span 2 above 8 measure heads. The lower bound of 1 keeps the span valid when
  // there are no measures. In the React keys, the `other` prefix keeps the column of the rest
  // apart from a column with the same value. Attributes have no columns in this form.
  const span = Math.max(1, measures.length)
  return (
    <thead className="text-footnote">
      <tr ref={keepOneTabStop} onKeyDown={walkHeads}>
        <GroupsHead context={context} rowSpan={2} />
        {columns.map(({ value, label, other }) => (
          <th
            key={`${other ? 'other' : ''}/${value}`}
            scope="colgroup"
            colSpan={span}
            data-orvek-drill-pivot-column={other ? 'other' : (value ?? '')}
          >
            {label}
          </th>
        ))}
        <th scope="colgroup" colSpan={span}>
          Total
        </th>
        <OptionsHead rowSpan={2} />
      </tr>
      <tr ref={keepOneTabStop} onKeyDown={walkHeads}>
        {columns.map(({ value, label, other }) =>
          measures.map((measure) => (
            <MeasureHead
              key={`${other ? 'other' : ''}/${value}/${measure.key}`}
              context={context}
              measure={measure}
              sortKey={other ? measure.key : acrossSortKey(measure.key, value)}
              column={label}
            />
          )),
        )}
        {measures.map((measure) => (
          <MeasureHead key={measure.key} context={context} measure={measure} sortKey={measure.key} />
        ))}
      </tr>
    </thead>
  )
}
