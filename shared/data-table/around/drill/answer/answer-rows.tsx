/*
 * Draws the groups as nested table rows and turns presses on them into new questions.
 * `AnswerLevel` draws the groups of one level and the row for what they leave, and an open
 * `AnswerGroup` calls it again one level down, so the two walk the tree by turns. A node's level
 * picks its dimension from `view.refs`, and its key ties the row to its label, tick, collapsed
 * state and Pareto mark. Drilling and seeing records both start from `questionAt` for that node
 * and leave through `onQuestionChange`; only a breakout into another source goes to `cross`
 * instead.
 */
import type { DrillNode, Remainder } from '@quendal/data-table/rules/drill/answer-tree'
import { questionAt } from '@quendal/data-table/rules/drill/answer-view'
import { drillInto, isCrossRef, offeredBreakouts, seeRecords } from '@quendal/data-table/rules/drill/change-question'
import {
  dimensionLabel,
  dimensionRefs,
  findDimension,
  isSameDimension,
  isTimeRef,
  splitSource,
} from '@quendal/data-table/rules/drill/dimensions'
import type { DrillAnswerRow } from '@quendal/data-table/rules/drill/drill-state'
import { groupCopyPayload, groupCopyText, groupData } from '@quendal/data-table/rules/drill/group-copies'
import { groupTitle } from '@quendal/data-table/rules/drill/group-labels'
import { groupValue } from '@quendal/data-table/rules/drill/groups'
import type { DimensionRef } from '@quendal/data-table/rules/drill/question'
import { GroupRow } from '@quendal/data-table/table/groups/group-row'
import { flag } from '@quendal/design-system/attributes'
import { Checkbox } from '@quendal/design-system/checkbox'
import { Button } from '@quendal/design-system/control-button'
import { DeferredCopyButtons } from '@quendal/design-system/copy-buttons'
import { countedNoun, formatCount, formatPercent, pluralNoun } from '@quendal/kit/format'
import { Fragment } from 'react'
import { DrillOptionsMenu } from '../menus/drill-options-menu'
import { groupCells, valueCell } from './answer-cells'
import type { AnswerContext } from './answer-context'

interface GroupProps {
  context: AnswerContext
  node: DrillNode
  /**
   * Handed on to the cells. For a nested group it is the row of the group around it; the outermost
   * level passes on what its own caller gave.
   */
  parent: DrillAnswerRow | undefined
}

const labelOf = ({ view }: AnswerContext, { key }: DrillNode) => view.labels.get(key) ?? ''

/** What a press on the group opens: the next level, else another dimension; null shows its records. */
const nextOf = ({ view }: AnswerContext, { level }: DrillNode): DimensionRef | null => view.refs[level + 1] ?? view.next

function openGroup(context: AnswerContext, node: DrillNode, next: DimensionRef | null): void {
  const { question, dimensions, onQuestionChange } = context.props
  // Both ways on start from the question as `questionAt` gives it for this node, not from the
  // question of the whole table. The name button, the menu's drill item and a breakout within the
  // same source all come through here.
  const own = questionAt(question, node)
  onQuestionChange(next === null ? seeRecords(own, node.groups) : drillInto(own, node.groups, dimensions, next))
}

/** By what else the group can be parted: first what tells most, then all else. */
function breakoutsOf({ props, view }: AnswerContext, ref: DimensionRef): readonly DimensionRef[] {
  const { dimensions, question, cross } = props
  const offered = offeredBreakouts(dimensions, question, ref, cross)
  // A dimension that declares its breakouts is held to the offered ones, even if the declared list
  // is empty. For others, all dimensions are added behind the offered ones, and the `Set` drops
  // repeats while keeping the first place of each.
  const declares = findDimension(dimensions, ref)?.level?.breakouts !== undefined
  const taken = [...question.by, ...question.where.map(({ dim }) => dim)]
  // A cross ref passes whatever is taken, since it leads into another source. Any other is dropped
  // if the question already groups or filters by it, or if it is a time while the view uses time.
  // With `a, b` offered, `b, c` as all dimensions and `c` already grouped by, the list goes from
  // `a, b, c` to `a, b`.
  const isLeft = (candidate: DimensionRef) =>
    isCrossRef(dimensions, candidate) ||
    (!taken.some((other) => isSameDimension(candidate, other)) && !(view.usesTime && isTimeRef(dimensions, candidate)))
  return [...new Set([...offered, ...(declares ? [] : dimensionRefs(dimensions))])].filter(isLeft)
}

function GroupName({ context, node }: GroupProps) {
  const { props, view, rowNoun, selected, select } = context
  const { pareto } = view
  const label = labelOf(context, node)
  const next = nextOf(context, node)
  // Ticks and Pareto dots are for the outermost groups only. This must agree with the table, which
  // looks for ticked keys among the tree's top nodes and nowhere deeper.
  const isOuter = node.level === 0
  return (
    <span className="inline-flex min-w-0 max-w-full items-center gap-1.5">
      {isOuter && props.rowActions?.selectable && (
        // biome-ignore lint/a11y/noStaticElementInteractions: it only keeps the tick box's presses from the row.
        // biome-ignore lint/a11y/useKeyWithClickEvents: keys don't press the row.
        <span className="inline-flex shrink-0" onClick={(event) => event.stopPropagation()}>
          <Checkbox
            size="sm"
            data-orvek-drill-tick={node.key}
            aria-label={`Select ${label}`}
            checked={selected.has(node.key)}
            onCheckedChange={(checked) => select(node, checked === true)}
          />
        </span>
      )}
      {isOuter && pareto?.keys.has(node.key) && <ParetoDot context={context} />}
      <Button
        variant="link"
        placement="inline"
        data-orvek-drill-into={node.key}
        className="min-w-0"
        title={
          next === null
            ? `See the ${pluralNoun(rowNoun)} in ${label}`
            : `Drill into ${label}, by ${dimensionLabel(props.dimensions, next)}`
        }
        onClick={() => openGroup(context, node, next)}
      >
        <span className="min-w-0 truncate">{label}</span>
      </Button>
    </span>
  )
}

/**
 * Used both beside a group's name and in the sentence of the strip. The title gives the share the
 * groups actually reach, while the spoken label gives the target they were measured against. A
 * measure that isn't in the list is shown by its key.
 */
export function ParetoDot({ context: { props, view } }: { context: AnswerContext }) {
  const { pareto } = view
  if (!pareto) return null
  const measure = props.measures.find(({ key }) => key === pareto.measure)?.label ?? pareto.measure
  const groups = pareto.count === 1 ? 'group' : 'groups'
  return (
    <span
      role="img"
      data-orvek-drill-pareto-member=""
      title={`One of the ${formatCount(pareto.count)} ${groups} that make ${formatPercent(pareto.share)} of ${measure}`}
      aria-label={`In the ${formatPercent(pareto.target)}`}
      className="size-1.5 shrink-0 rounded-full bg-tint"
    />
  )
}

function GroupActions({ context, node }: GroupProps) {
  const { props, view, rowNoun, doors, copied } = context
  const { dimensions, question, rowActions, cross, emptyLabel, onQuestionChange } = props
  const ref = view.refs[node.level] ?? ''
  const value = groupValue(node.groups, ref)
  const dimension = findDimension(dimensions, ref)
  const next = nextOf(context, node)
  // A ref within this source drills as a press on the name would, only with the chosen dimension.
  // A cross ref is split into its source and the ref inside it, and `cross` gets them along with
  // the question for this group's records; `onQuestionChange` isn't called, so this table keeps
  // its question.
  const breakOut = (chosen: DimensionRef) => {
    if (!isCrossRef(dimensions, chosen)) {
      openGroup(context, node, chosen)
      return
    }
    const { source = '', ref: inSource } = splitSource(chosen)
    cross?.open(source, inSource, seeRecords(questionAt(question, node), node.groups))
  }
  // Copies, doors and actions are passed as functions, so nothing is built for them while the row
  // is drawn, only when the buttons or the menu call for it.
  return (
    <span data-orvek-table-row-actions="" className="inline-flex items-center justify-end gap-0.5 pe-1">
      {rowActions && (
        <span data-orvek-drill-row-copy={node.key} className="contents">
          <DeferredCopyButtons
            size="icon"
            sourceId={`drill-row:${node.key}`}
            label={copied.label}
            human={() => groupCopyText(node, copied)}
            agent={() => groupCopyPayload([node], copied)}
            json={() => groupData(node)}
          />
        </span>
      )}
      <DrillOptionsMenu
        label={groupTitle(dimensions, { dim: ref, value }, emptyLabel)}
        intoLabel={next === null ? undefined : dimensionLabel(dimensions, next)}
        breakOut={breakoutsOf(context, ref)}
        dimensions={dimensions}
        onDrill={() => openGroup(context, node, next)}
        onBreakOut={breakOut}
        onRecords={() => onQuestionChange(seeRecords(questionAt(question, node), node.groups))}
        rowNoun={rowNoun}
        doors={() => doors.valueDoors(dimension, value)}
        actions={() => dimension?.groupActions?.(node.groups) ?? []}
        cross={cross}
      />
    </span>
  )
}

/** The room of a toggle, in levels: names stand below one another, also of groups that hold no others. */
const TOGGLE_DEPTH = 2

function AnswerGroup({ context, node, parent }: GroupProps) {
  const { view, rowNoun, collapsed, toggle, selected } = context
  // Only closed keys are stored, so a group that has just arrived starts open.
  const isOpen = !collapsed.has(node.key)
  const label = labelOf(context, node)
  const ref = view.refs[node.level] ?? ''
  const cells = groupCells(context, node, parent)
  // A remainder counts too: a group without children may still have a row to fold away. The depth
  // below makes up for a missing toggle. At level 1, a group that holds others gets depth 1 and
  // one that doesn't gets 1 + 2 = 3. With a single level in the whole answer nothing is added.
  const holdsGroups = node.children.length > 0 || node.other !== null
  // The order matters: the nested level comes before the Pareto line, so the line lies under
  // everything in its group and not between the group and its children. The line spans the cells
  // plus two more columns, the name and the actions.
  return (
    <>
      <GroupRow
        groupKey={node.key}
        label={label}
        labelSlot={<GroupName context={context} node={node} parent={parent} />}
        summary={countedNoun(node.row.row_count, rowNoun)}
        summaryHiddenOnPhone
        collapsed={!isOpen}
        collapsible={holdsGroups}
        depth={node.level + (holdsGroups || view.refs.length === 1 ? 0 : TOGGLE_DEPTH)}
        onToggle={() => toggle(node.key)}
        cells={cells}
        showActionsCol
        actions={<GroupActions context={context} node={node} parent={parent} />}
        dataAttributes={{
          'data-orvek-drill-level': String(node.level),
          'data-orvek-drill-group': ref,
          'data-orvek-drill-value': groupValue(node.groups, ref) ?? '',
          'data-orvek-drill-node': node.key,
          'data-orvek-drill-leaf': flag(node.level === view.refs.length - 1),
          'data-orvek-row-checked': flag(selected.has(node.key)),
        }}
      />
      {isOpen && (
        <AnswerLevel
          context={context}
          level={node.level + 1}
          nodes={node.children}
          other={node.other}
          parent={node.row}
          parentKey={node.key}
        />
      )}
      {view.paretoLineBelow === node.key && view.pareto && (
        <tr data-orvek-drill-pareto-line="">
          <td
            colSpan={cells.length + 2}
            className="border-tint border-t px-3 py-0.5 text-caption text-muted-foreground"
          >
            Above: {formatPercent(view.pareto.share)} of{' '}
            {context.props.measures.find(({ key }) => key === view.pareto?.measure)?.label}
          </td>
        </tr>
      )}
    </>
  )
}

interface LevelProps {
  context: AnswerContext
  level: number
  nodes: readonly DrillNode[]
  other: Remainder | null
  parent: DrillAnswerRow
  /**
   * An empty key marks the outermost level, whose remainder row is then tagged `top`.
   */
  parentKey: string
}

/** The groups of one level, and what they leave. */
export function AnswerLevel(props: LevelProps) {
  const { context, nodes, other, parent } = props
  return (
    <>
      {nodes.map((node) => (
        <Fragment key={node.key}>
          <AnswerGroup context={context} node={node} parent={parent} />
        </Fragment>
      ))}
      {other && <OtherRow {...props} other={other} />}
    </>
  )
}

function OtherRow({ context, level, nodes, other, parent, parentKey }: LevelProps & { other: Remainder }) {
  const { view, rowNoun, isPivoting } = context
  // Takes the greatest `distinct_groups` among the rows shown, or 0 when there are none. With 10
  // groups shown and 42 counted, the text reads "Top 10 of 42 groups" and speaks of the other 32.
  // If the count doesn't exceed what is shown, the number left out can't be told, and the text
  // says only that records lie past the limit.
  const groups = nodes.reduce((most, { row }) => Math.max(most, row.distinct_groups), 0)
  const count = countedNoun(other.row_count, rowNoun)
  const text =
    groups > nodes.length
      ? `Top ${formatCount(nodes.length)} of ${formatCount(groups)} groups · ${count} in the other ${formatCount(groups - nodes.length)}`
      : `${count} in groups past the limit`
  // Fills the columns between the text and the options. In a pivot that is all of them, Total
  // included: 3 columns and 2 measures give (3 + 1) × 2 = 8, and no values are shown. Otherwise
  // only the attributes are blank and the measures get cells of their own. With 0 the cell is left
  // out, or it would add a column to the row.
  const blank = isPivoting ? (view.columns.length + 1) * view.measures.length : view.attributes.length
  // The indent grows with the level: 0.75rem at level 0, 1.5rem at level 1, 2.25rem at level 2.
  return (
    <tr data-orvek-drill-other={parentKey || 'top'} className="text-muted-foreground">
      <td style={{ paddingInlineStart: `${0.75 + 0.75 * level}rem` }} className="italic">
        {text}
      </td>
      {blank > 0 && <td colSpan={blank} />}
      {!isPivoting &&
        view.measures.map((measure) => (
          <td key={measure.key} className="text-end">
            {valueCell(context, other, measure, { parent })}
          </td>
        ))}
      <td />
    </tr>
  )
}
