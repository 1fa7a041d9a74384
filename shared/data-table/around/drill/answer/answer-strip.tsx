/*
 * Draws the line above the answer, where the groups are searched, summed up in short sentences,
 * copied and exported. `hasStrip` tells the table whether to draw the line at all; the strip
 * doesn't ask again. Its parts read the shared context, and each is left out when it has nothing
 * to show. The search text and the selection belong to the table: they come in as props, and
 * changes go back through the functions that come with them.
 */
import { useTypedText } from '@quendal/data-table/around/search/use-typed-text'
import type { DrillNode } from '@quendal/data-table/rules/drill/answer-tree'
import { measureValue } from '@quendal/data-table/rules/drill/answer-tree'
import { shareOf } from '@quendal/data-table/rules/drill/change-and-share'
import { groupCopyPayload, groupCopyText, groupsData } from '@quendal/data-table/rules/drill/group-copies'
import { Button } from '@quendal/design-system/control-button'
import { DeferredCopyButtons } from '@quendal/design-system/copy-buttons'
import { SearchField } from '@quendal/design-system/fields/field'
import { formatCount, formatPercent } from '@quendal/kit/format'
import type { AnswerContext } from './answer-context'
import { ParetoDot } from './answer-rows'
import { DrillExportButtons } from './drill-export-buttons'
import { ShareBar } from './share-bar'

interface AnswerStripProps {
  context: AnswerContext
  search: readonly [text: string, change: (text: string) => void]
  /** Tells this selection from others, for the copies of it. */
  selectionKey: string
  /**
   * Outermost groups only, in the order of the tree and not in the order they were ticked.
   */
  selectedNodes: readonly DrillNode[]
  onClearSelection(): void
}

/**
 * Falls back to the key, so a sentence still names something when the measure isn't in the list.
 */
const measureLabel = ({ props }: AnswerContext, key: string) =>
  props.measures.find((measure) => measure.key === key)?.label ?? key

/** The sentence of a pivot that has too many columns. */
const foldingSentence = ({ view }: AnswerContext) => view.columns.find(({ says }) => says)?.says

/** Whether there is anything to say above the answer. */
export const hasStrip = (context: AnswerContext): boolean => {
  // Whatever gets a place in the strip must be tested here too, or it won't show when it stands
  // alone. Selected groups have no test of their own, because the tick boxes depend on
  // `selectable`, which is tested.
  const { coverage, exportTitle, note, rowActions, search } = context.props
  return Boolean(
    coverage ||
      exportTitle ||
      note ||
      context.view.pareto ||
      rowActions?.selectable ||
      foldingSentence(context) ||
      search,
  )
}

export function AnswerStrip(props: AnswerStripProps) {
  const { context, search, selectedNodes } = props
  const { view, copied } = context
  // The prop `search` says whether a search is offered, while the strip's own `search` is the text
  // with its setter; hence the other name.
  const { exportTitle, note, search: offersSearch, question, dimensions, emptyLabel } = context.props
  const says = foldingSentence(context)
  return (
    <div className="flex min-w-0 flex-wrap items-center gap-x-3 gap-y-1.5 pb-2 text-footnote text-muted-foreground">
      {offersSearch && <GroupSearch context={context} search={search} />}
      {note && <span data-orvek-drill-note="">{note}</span>}
      {says && <span data-orvek-drill-pivot-says="">{says}</span>}
      <Coverage context={context} />
      <ParetoSentence context={context} />
      {selectedNodes.length > 0 && <SelectedGroups {...props} />}
      {exportTitle && (
        <span className="ms-auto">
          <DrillExportButtons
            title={exportTitle}
            view={view}
            question={question}
            dimensions={dimensions}
            emptyLabel={emptyLabel ?? copied.emptyLabel}
          />
        </span>
      )}
    </div>
  )
}

function GroupSearch({ context, search: [given, change] }: Pick<AnswerStripProps, 'context' | 'search'>) {
  const { search } = context.props
  // The count sets the view's `nodes` against the outermost groups of the tree, so nested groups
  // don't add to the total. A tree that is absent counts as 0.
  const { isSearching, nodes, tree } = context.view
  // The field shows the hook's text and types into the hook, which is given the table's text and
  // setter; the field never calls `change` itself.
  const [text, type] = useTypedText(given, change)
  return (
    <>
      <SearchField
        className="w-48"
        data-orvek-drill-search=""
        aria-label="Search the groups"
        placeholder={(typeof search === 'object' && search.placeholder) || 'Search groups…'}
        value={text}
        onChange={({ currentTarget }) => type(currentTarget.value)}
      />
      {isSearching && (
        <output data-orvek-drill-search-count="">
          {formatCount(nodes.length)} of {formatCount(tree?.nodes.length ?? 0)} groups
        </output>
      )}
    </>
  )
}

function Coverage({ context }: { context: AnswerContext }) {
  const { coverage, question } = context.props
  const { tree } = context.view
  // Without a filter there is no slice to set against the whole window, and without a tree there
  // is no total to take the share of.
  if (!coverage || question.where.length === 0 || !tree) return null
  const share = shareOf(measureValue(tree.total, coverage.measure), coverage.whole)
  // A share that can't be told is left out altogether, not shown as zero.
  if (share === null) return null
  return (
    <span
      data-orvek-drill-coverage=""
      title="This slice's share of the whole window"
      className="inline-flex items-center gap-1.5"
    >
      <ShareBar share={share} />
      {formatPercent(share)} of all {measureLabel(context, coverage.measure)}
    </span>
  )
}

function ParetoSentence({ context }: { context: AnswerContext }) {
  const { pareto } = context.view
  if (!pareto) return null
  // The noun follows the number of all groups and the verb the number that count: "1 of 12 groups
  // makes", "3 of 12 groups make", "1 of 1 group makes".
  const { count, groups, share, measure } = pareto
  return (
    <span data-orvek-drill-pareto="" className="inline-flex items-center gap-1.5">
      <ParetoDot context={context} />
      {formatCount(count)} of {formatCount(groups)} {groups === 1 ? 'group' : 'groups'} {count === 1 ? 'makes' : 'make'}{' '}
      {formatPercent(share)} of {measureLabel(context, measure)}
    </span>
  )
}

/**
 * The three forms of the copy are made from the same nodes when they are asked for; the one for
 * people joins the groups with a blank line between them. The label takes a plain "s" unless
 * exactly one is selected, so 2 groups labelled "client" read "2 selected clients". `selectionKey`
 * stands for the question, so ticking another group leaves `sourceId` as it was.
 */
function SelectedGroups({ context, selectionKey, selectedNodes, onClearSelection }: AnswerStripProps) {
  const { copied } = context
  const count = selectedNodes.length
  return (
    <span className="inline-flex items-center gap-1.5">
      {formatCount(count)} selected
      <DeferredCopyButtons
        size="xs"
        sourceId={`drill-selection:${selectionKey}`}
        label={`${formatCount(count)} selected ${copied.label}${count === 1 ? '' : 's'}`}
        human={() => selectedNodes.map((node) => groupCopyText(node, copied)).join('\n\n')}
        agent={() => groupCopyPayload(selectedNodes, copied)}
        json={() => groupsData(selectedNodes)}
      />
      <Button variant="quiet" size="sm" data-orvek-drill-selection-clear="" onClick={() => onClearSelection()}>
        Clear
      </Button>
    </span>
  )
}
