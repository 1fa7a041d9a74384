import type { RowSelection } from '@quendal/data-table/model/selection/use-row-selection'
import { useTable } from '@quendal/data-table/model/table-model'
import type { RowGroup } from '@quendal/data-table/rules/grouping/row-group'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { groupCountSentence } from './group-count-sentence'
import type { GroupSelection } from './group-parts'

/** The tick box of a group, which stands for all of its rows that can be ticked; nothing where none can. */
export function groupSelection<Row>(
  { label, rows }: Pick<RowGroup<Row>, 'label' | 'rows'>,
  selection: Pick<RowSelection<Row>, 'ids' | 'idOf' | 'isSelectable' | 'set'>,
): GroupSelection | undefined {
  const ids = rows.filter((row) => selection.isSelectable(row)).map(selection.idOf)
  if (ids.length === 0) return undefined
  const count = ids.filter((id) => selection.ids.has(id)).length
  const isAll = count === ids.length
  return {
    state: isAll || (count > 0 && 'indeterminate'),
    label: isAll ? `Clear selection in ${label}` : `Select all in ${label}`,
    onToggle() {
      const own = new Set(ids)
      const others = [...selection.ids].filter((id) => !own.has(id))
      selection.set(isAll ? others : [...others, ...ids])
    },
  }
}

/** What the head of a group says, whether it is drawn as a row or as a card. */
export function useGroupHead<Row>(group: RowGroup<Row>) {
  const { settings, selection, rows } = useTable<Row>()
  const { groupFacts, renderLabel, rowNoun, selectable } = settings.grouping ?? {}
  const facts = nullIfThrown(() => groupFacts?.(group)) ?? undefined
  const isKnown = typeof facts?.count === 'number'
  const summary = groupCountSentence({
    sourceCount: isKnown ? facts.count : undefined,
    rowsOnPage: group.rows.length,
    scope: rows.scope,
    hasOtherPages: rows.scope === 'page' && rows.pageCount > 1,
    rowNoun,
  })
  const canSelect = selection.settings !== undefined && selectable !== false
  return {
    facts,
    summary: summary && rows.isLoadingMore && !isKnown ? `${summary} so far` : summary,
    label: renderLabel?.(group),
    scope: isKnown ? 'source' : rows.scope,
    select: canSelect ? groupSelection(group, selection) : undefined,
  }
}
