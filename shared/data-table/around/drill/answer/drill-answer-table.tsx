/*
 * Works out the view of an answer and lays the strip, head, body and foot around it. The view
 * comes from the caller's props and the search text, and goes with the collapsed and ticked keys
 * kept here into one context that the parts read. The question belongs to the caller: a sort or a
 * drill goes out through `onQuestionChange` and shows only once new props come back. The exported
 * component adds the density and the look of a table around all this.
 */
import type { DrillNode } from '@quendal/data-table/rules/drill/answer-tree'
import { type AnswerView, answerView } from '@quendal/data-table/rules/drill/answer-view'
import { refsText } from '@quendal/data-table/rules/drill/answer-words'
import { TableDensityContext, TableLookLayer, tableLookMarks } from '@quendal/data-table/table/look/table-look'
import { flag } from '@quendal/design-system/attributes'
import { keepOneTabStop } from '@quendal/design-system/rows/row-stops'
import type { RowDensity } from '@quendal/design-system/table'
import { ROW_HEIGHT_BY_DENSITY } from '@quendal/design-system/table/list-tokens'
import { useOrvekDataTableHost } from '@quendal/design-system/table-contexts'
import { stableJson } from '@quendal/kit/stable-json'
import { type CSSProperties, useId, useMemo, useState } from 'react'
import { useDrillDoors } from '../menus/use-drill-doors'
import { AnswerBody, AnswerFoot } from './answer-body'
import type { AnswerContext } from './answer-context'
import { AnswerContextMenu } from './answer-context-menu'
import { AnswerHead } from './answer-head'
import type { DrillAnswerTableProps } from './answer-props'
import { AnswerStrip, hasStrip } from './answer-strip'
import { useGroupSearch } from './use-group-search'
import { walkGroups } from './walk-groups'

/**
 * One shared empty set for both states. It stays empty because `withToggled` changes a copy.
 */
const NOTHING: ReadonlySet<string> = new Set()

/**
 * Without `isIn` the key is flipped; with it, the key is set to that state whatever it was. From
 * `{a}`, toggling `a` gives an empty set, while `a` with `isIn` true gives `{a}` again. The copy
 * is needed for React to see a new state.
 */
const withToggled = (keys: ReadonlySet<string>, key: string, isIn = !keys.has(key)): ReadonlySet<string> => {
  const changed = new Set(keys)
  if (isIn) changed.add(key)
  else changed.delete(key)
  return changed
}

function useAnswerView(props: DrillAnswerTableProps, search: string): AnswerView {
  // The inputs are listed one by one because the props object itself is new on a render by the
  // parent. A caller that passes a fresh array or object for one of them each time makes the view
  // be worked out each time.
  const { dimensions, measures, question, answers, emptyLabel, attributes, paths, pivotColumnCap, pareto } = props
  return useMemo(
    () =>
      answerView({
        dimensions,
        measures,
        question,
        answers,
        emptyLabel,
        attributes,
        paths,
        pivotColumnCap,
        pareto,
        search,
      }),
    [dimensions, measures, question, answers, emptyLabel, attributes, paths, pivotColumnCap, pareto, search],
  )
}

/** The groups of an answer, with their values, what is in them, and the ways into them. */
function DrillAnswerTable(props: DrillAnswerTableProps) {
  const { dimensions, question, rowNoun = 'record', rowActions, urlStateId } = props
  // Lets the context menu tell its own rows from those of another table, whose targets get no
  // sections.
  const tableId = `drill-answer-${useId()}`
  const search = useGroupSearch(urlStateId)
  // Without the `search` prop the text is ignored, so text the hook still holds can't narrow an
  // answer that shows no search field.
  const view = useAnswerView(props, props.search ? search[0] : '')
  const doors = useDrillDoors()
  const [collapsed, setCollapsed] = useState(NOTHING)

  // What was ticked belongs to the groups of one question.
  const { by, across, where, window } = question
  // The sort is left out on purpose of the key's parts: sorting keeps the ticks, while another
  // grouping, filter or window hides them. `stableJson` makes a string, so questions are compared
  // by content and not by identity.
  const questionKey = stableJson([by, across ?? null, where, window ?? null])
  const [selection, setSelection] = useState({ of: questionKey, keys: NOTHING })
  // Old ticks are passed over here, not erased, so no effect has to reset the state. They count
  // again if the same question returns before anything else is ticked or cleared.
  const selected = selection.of === questionKey ? selection.keys : NOTHING
  const selectedNodes = (view.tree?.nodes ?? []).filter(({ key }) => selected.has(key))

  const context: AnswerContext = {
    props,
    view,
    rowNoun,
    isPivoting: view.columns.length > 0,
    collapsed,
    toggle: (key) => setCollapsed((keys) => withToggled(keys, key)),
    selected,
    // Starts from `selected`, not from the stored keys, so the first tick under a new question
    // begins with an empty set and doesn't carry over keys from the old one.
    select: ({ key }: DrillNode, isSelected) =>
      setSelection({ of: questionKey, keys: withToggled(selected, key, isSelected) }),
    doors,
    copied: {
      ...rowActions,
      label: rowActions?.label ?? 'group',
      view,
      dimensions,
      question,
      emptyLabel: props.emptyLabel,
      rowNoun,
    },
  }
  // Kept in a constant because it is drawn in either case, inside the frame with the strip or by
  // itself.
  const table = (
    <AnswerContextMenu context={context} tableId={tableId}>
      <div data-orvek-drill-answer-scroll="" className="min-h-0 min-w-0 overflow-auto rounded-lg border border-border">
        <table
          data-orvek-drill-answer=""
          data-orvek-drill-table-id={tableId}
          aria-label={`Grouped by ${refsText(dimensions, view.refs)}`}
          data-orvek-drill-pivots={flag(context.isPivoting)}
        >
          <AnswerHead context={context} />
          <tbody ref={keepOneTabStop} onKeyDown={walkGroups}>
            <AnswerBody context={context} />
          </tbody>
          <AnswerFoot context={context} />
        </table>
      </div>
    </AnswerContextMenu>
  )
  return (
    <>
      {hasStrip(context) ? (
        <div data-orvek-drill-answer-frame="" className="flex min-h-0 min-w-0 flex-col">
          <AnswerStrip
            context={context}
            search={search}
            selectionKey={questionKey}
            selectedNodes={selectedNodes}
            onClearSelection={() => setSelection({ of: questionKey, keys: NOTHING })}
          />
          {table}
        </div>
      ) : (
        table
      )}
      {doors.peek}
    </>
  )
}

interface OrvekDrillAnswerTableProps extends DrillAnswerTableProps {
  density?: RowDensity
}

/** The answer by itself, in the look of a table. */
export function OrvekDrillAnswerTable({ density: given, ...props }: OrvekDrillAnswerTableProps) {
  // The table's own density wins, then the host's default, then `normal`.
  const { defaultDensity = 'normal' } = useOrvekDataTableHost()
  const density = given ?? defaultDensity
  // The list's heights are divided by 16 to give rem, so an entry of 40 would become 2.5rem and
  // grow with the root font size.
  const rowHeight = `${ROW_HEIGHT_BY_DENSITY[density] / 16}rem`
  return (
    <TableDensityContext value={density}>
      <TableLookLayer density={density}>
        <div
          data-orvek-table=""
          {...tableLookMarks(density)}
          className="flex min-h-0 w-full min-w-0 flex-col text-callout"
          style={{ '--orvek-row-height': rowHeight } as CSSProperties}
        >
          <DrillAnswerTable {...props} />
        </div>
      </TableLookLayer>
    </TableDensityContext>
  )
}
