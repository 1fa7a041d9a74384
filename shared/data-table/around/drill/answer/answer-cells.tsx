/*
 * Builds the cells that follow a group's name. `groupCells` chooses between two layouts: pivoted,
 * with a cell for each column and measure and then the totals, or flat, with attributes and then
 * measures. `valueCell` serves the totals and the flat measures, and the table's foot as well,
 * while `PivotCell` looks its number up in the answers. A click on a pivoted number sends a new
 * question to the host through `onQuestionChange`.
 */
import { type DrillNode, measureValue, type Remainder } from '@quendal/data-table/rules/drill/answer-tree'
import { questionAt } from '@quendal/data-table/rules/drill/answer-view'
import { fullMeasureText, measureText } from '@quendal/data-table/rules/drill/answer-words'
import { shareOf } from '@quendal/data-table/rules/drill/change-and-share'
import { seeRecords } from '@quendal/data-table/rules/drill/change-question'
import { findDimension } from '@quendal/data-table/rules/drill/dimensions'
import type { DrillAnswerRow, DrillAttribute } from '@quendal/data-table/rules/drill/drill-state'
import { groupValue, valueKey } from '@quendal/data-table/rules/drill/groups'
import { type PivotColumn, pivotCell } from '@quendal/data-table/rules/drill/pivot'
import type { DrillMeasure } from '@quendal/data-table/rules/drill/question'
import type { GroupCell } from '@quendal/data-table/table/groups/group-row'
import { Button } from '@quendal/design-system/control-button'
import { ErrorBox } from '@quendal/design-system/errors'
import { pluralNoun } from '@quendal/kit/format'
import { NO_VALUE } from '@quendal/kit/no-value'
import { ownValue } from '@quendal/kit/own-value'
import type { AnswerContext } from './answer-context'
import { DrillValueCell } from './drill-value-cell'
import { chartColor } from './share-bar'

/**
 * Both are optional: the table's foot passes neither, so its totals show no share.
 */
interface ValueOptions {
  /** Of which the row is a part. */
  readonly parent?: Pick<DrillAnswerRow, 'measures'>
  readonly color?: string
}

/** A measure of a row, with its share and its change where the question asks for them. */
export function valueCell(
  { props: { question } }: AnswerContext,
  row: DrillAnswerRow | Remainder,
  measure: DrillMeasure,
  { parent, color }: ValueOptions = {},
) {
  const { key, additive, moment } = measure
  const value = measureValue(row, key)
  // A share needs a measure whose parts add up to the parent's value. That rules out measures that
  // are not additive or belong to a moment, even if the question asks for shares.
  const hasShare = question.share && additive && !moment && parent !== undefined
  // A `Remainder` may come without earlier values, in which case `prior` is undefined and nothing
  // is compared. Where they exist but lack this measure, `prior` becomes null and the comparison
  // stays on.
  const prior = 'prior_measures' in row ? row.prior_measures : undefined
  return (
    <DrillValueCell
      measure={measure}
      value={value}
      share={hasShare ? shareOf(value, measureValue(parent, key)) : undefined}
      prior={prior && (ownValue(prior, key) ?? null)}
      comparing={Boolean(question.compare) && prior !== undefined}
      color={color}
      unknown={'unknown' in row ? ownValue(row.unknown ?? {}, key) : undefined}
    />
  )
}

function AttributeText({ attribute, node }: { attribute: DrillAttribute; node: DrillNode }) {
  const { label, error } = attribute
  if (error) {
    return (
      <ErrorBox
        as="span"
        data-orvek-drill-attribute=""
        data-orvek-drill-failed=""
        error={error}
        operation={`Read ${label}`}
        origin="design-system/OrvekDrillAnswerTable"
      >
        Not read
      </ErrorBox>
    )
  }
  // `undefined` shows as an ellipsis and `null` as the sign for no value. An empty string is kept
  // as it is.
  const text = attribute.read(node.groups)
  return (
    <span
      data-orvek-drill-attribute=""
      title={text ?? undefined}
      dir="auto"
      className="block max-w-64 truncate text-muted-foreground"
    >
      {text === undefined ? '…' : (text ?? NO_VALUE)}
    </span>
  )
}

/**
 * `other` is tested first, so the value of such a column plays no part in its key.
 */
const columnKey = ({ value, other }: PivotColumn) => (other ? 'other' : value === null ? valueKey(null) : value)

interface PivotCellProps {
  context: AnswerContext
  node: DrillNode
  column: PivotColumn
  measure: DrillMeasure
}

function PivotCell({ context, node, column, measure }: PivotCellProps) {
  const { props, view, rowNoun } = context
  const { question, answers, onQuestionChange } = props
  // Only `null` leaves the cell empty. An `undefined` value goes on to `measureText`.
  const value = pivotCell(question, answers, node, column, view.columns, measure)
  // The group and the column have no rows in common. That is no failed measure, so nothing is shown.
  if (value === null) return null
  const text = <span className="tabular-nums">{measureText(measure, value)}</span>
  const { across } = question
  // The Other column has no single value to filter by, so its number can't be opened.
  if (column.other || !across) return text
  // Starts from the question at this group, asks for its records and then adds the column as one
  // more condition. Conditions already in `where` are kept: with `across` as `month` and the
  // column `May`, the last one becomes `month` = `May`.
  const openRecords = () => {
    const records = seeRecords(questionAt(question, node), node.groups)
    onQuestionChange({ ...records, where: [...records.where, { dim: across, value: column.value }] })
  }
  return (
    <Button
      variant="link"
      placement="inline"
      data-orvek-drill-cell=""
      className="font-normal [--button-ink:hsl(var(--foreground))]"
      title={`See the ${pluralNoun(rowNoun)} behind ${fullMeasureText(measure, value)}`}
      onClick={openRecords}
    >
      {text}
    </Button>
  )
}

/**
 * The node's level picks the dimension it is grouped by. If that dimension is not found or has no
 * `colorFor`, `chartColor` is given `undefined`.
 */
const valueColor = ({ props: { dimensions }, view }: AnswerContext, { level, groups }: DrillNode) => {
  const ref = view.refs[level] ?? ''
  return chartColor(findDimension(dimensions, ref)?.colorFor?.(groupValue(groups, ref)))
}

/** The cells of a group behind its name. */
export function groupCells(
  context: AnswerContext,
  node: DrillNode,
  parent: DrillAnswerRow | undefined,
): readonly GroupCell[] {
  const { isPivoting, view } = context
  const { measures, columns, attributes } = view
  // `as const` keeps `right` a literal type, which `GroupCell` could not accept as a plain string.
  const shared = { align: 'right', aggregate: true } as const
  // 2 columns and 2 measures give 4 cells and then 2 totals. The ids join column and measure,
  // since a measure's key alone would repeat in every column.
  if (isPivoting) {
    return [
      ...columns.flatMap((column) =>
        measures.map((measure) => ({
          ...shared,
          id: `${columnKey(column)}::${measure.key}`,
          content: <PivotCell context={context} node={node} column={column} measure={measure} />,
        })),
      ),
      ...measures.map((measure) => ({
        ...shared,
        id: `total::${measure.key}`,
        content: valueCell(context, node.row, measure, { parent }),
      })),
    ]
  }
  // Only the flat layout passes a color on. Pivoted totals get just the parent.
  const color = valueColor(context, node)
  // Attributes are read at level 0 only. Deeper groups still get a cell, without content, so that
  // their measures stay under the right heads. The `attr::` prefix keeps an attribute apart from a
  // measure with the same key.
  return [
    ...attributes.map((attribute) => ({
      id: `attr::${attribute.key}`,
      content: node.level === 0 ? <AttributeText attribute={attribute} node={node} /> : undefined,
    })),
    ...measures.map((measure) => ({
      ...shared,
      id: measure.key,
      content: valueCell(context, node.row, measure, { parent, color }),
    })),
  ]
}
