/*
 * Draws the table's entries as cards. TableCards cuts the entries into stretches and hands
 * CardStretch a draw function, which turns a group head into a GroupItem and a record into a
 * memoized CardItem. The card reads selection, expansion and edits from shared stores, lays the
 * edits over the row and calls the settings' mobileCards function with callbacks for cells,
 * selection, opening and actions. The looks of a card thus belong to that function, while its
 * behaviour is wired up here.
 */
import { withValues } from '@quendal/data-table/model/editing/edited-values'
import { useStored } from '@quendal/data-table/model/live/stores'
import type { RowCardRenderer } from '@quendal/data-table/model/settings/look-settings'
import { useTable } from '@quendal/data-table/model/table-model'
import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { columnId } from '@quendal/data-table/rules/columns/read-column'
import { rowTitle } from '@quendal/data-table/rules/columns/row-words'
import type { HeadEntry, RowEntry, SingleRowEntry } from '@quendal/data-table/rules/grouping/row-entries'
import { CellContent, useRowEdits } from '@quendal/data-table/table/cells/cell-content'
import { isForField } from '@quendal/data-table/table/grid/event-place'
import { pressUndoKey } from '@quendal/data-table/table/grid/grid-keys'
import { GroupCard } from '@quendal/data-table/table/groups/group-card'
import { useGroupHead } from '@quendal/data-table/table/groups/use-group-head'
import { RowActionStrip } from '@quendal/data-table/table/row-actions/row-action-cell'
import { useIsPrinting } from '@quendal/data-table/table/row-window/use-is-printing'
import { EmptyRows } from '@quendal/data-table/table/rows/empty-body'
import { opensRow } from '@quendal/data-table/table/rows/open-row'
import { useRowBasis } from '@quendal/data-table/table/rows/row-basis'
import { DescribedByContext } from '@quendal/design-system/described-by'
import { RegionSkeleton } from '@quendal/design-system/empty-state/region-skeleton'
import { HostBoundary } from '@quendal/design-system/host-boundary'
import { stopPropagation } from '@quendal/design-system/press/stop-propagation'
import type { RowDensity } from '@quendal/design-system/table/list-tokens'
import { type KeyboardEvent, memo, useId } from 'react'
import { CARDS_PER_STRETCH, CardStretch } from './card-stretch'

/**
 * CardItem is memoized on these props, so they should stay identical between draws. A new draw
 * function or columnsById map draws the cards anew.
 */
interface CardItemProps extends Pick<SingleRowEntry<unknown>, 'id' | 'row' | 'index'> {
  /** Tells rows apart that have the same id. */
  entryKey: string
  /** Also those that the table has hidden or folded. */
  columnsById: ReadonlyMap<string, TableColumn<unknown>>
  draw: RowCardRenderer<unknown>
  density: RowDensity
  opens: boolean
  isSelectable: boolean
}

/** What a card shows at its end when it is opened out. */
function CardDetail({ id, row, source }: { id: string } & Readonly<Record<'row' | 'source', unknown>>) {
  // The detail is drawn from row, which has the edits laid over it, while the controls are built
  // from source, the row without them.
  const { settings } = useTable<unknown>()
  const { handlers } = useRowBasis<unknown>()
  return (
    <div data-orvek-table-expanded-detail={id} className="contents">
      {settings.expandedRow?.render(row, handlers.current.buildRecordControls(source))}
    </div>
  )
}

function PlainCard(props: CardItemProps) {
  const { entryKey, id, row, index, columnsById, draw, density, opens, isSelectable } = props
  const { columns, selectedIds, openRows, handlers, selection, hasActions, canExpand } = useRowBasis<unknown>()
  // Selection goes by the id that idOf gives, expansion by the entry's id. Both selectors reduce a
  // shared store to one boolean for this row.
  const isSelected = useStored(selectedIds, (ids) => ids.has(selection.current.idOf(row)))
  const isExpanded = useStored(openRows, ({ expanded }) => expanded.has(id))
  const edits = useRowEdits(id)
  // The edited row serves the title, the card, its action strip and the detail. CellContent gets
  // the bare row instead, as it lays the same edits over it itself.
  const shown = withValues(row, edits.values)
  const controls = handlers.current.buildRecordControls(row)
  // An id that columnsById doesn't know yields undefined, so its place stays blank.
  const renderCell = (cellId: string) => {
    const column = columnsById.get(cellId)
    return column && <CellContent row={row} rowId={id} column={column} index={index} edits={edits} />
  }
  // cardColumns drops columns with customActions from the default card, so their buttons are drawn
  // among the actions here.
  const own = columns.filter((column) => column.customActions && !column.cardAction)
  // The hidden span gives the row's title an id that descriptions can point to, which works for
  // hidden elements too. useId keeps these ids apart even where two rows share a record id.
  const titleId = useId()
  return (
    <div data-row-id={id} data-orvek-row-key={entryKey} className="contents">
      <span hidden id={titleId} role="img" aria-label={rowTitle(shown, columns)} />
      <DescribedByContext value={titleId}>
        {draw(shown, index, {
          density,
          renderCell,
          selected: isSelected,
          selectable: isSelectable,
          // The handler toggles, but next is a wanted state. If next is true and the row is
          // already selected, a call would unselect it, so equal states are dropped.
          onSelectedChange: (next) =>
            isSelectable && next !== isSelected && handlers.current.toggleRowSelected(id, false),
          ...(opens && { open: () => handlers.current.openRow(row) }),
          ...((hasActions || own.length > 0) && {
            actions: (
              // biome-ignore lint/a11y/noStaticElementInteractions: it only keeps the presses of its buttons from the card.
              // biome-ignore lint/a11y/useKeyWithClickEvents: keys don't press the card.
              <div data-orvek-table-row-actions="" className="contents" onClick={stopPropagation}>
                {hasActions && <RowActionStrip row={shown} rowId={id} controls={controls} isCard />}
                {own.map((column) => (
                  <span key={columnId(column)} className="contents">
                    {renderCell(columnId(column))}
                  </span>
                ))}
              </div>
            ),
          }),
          ...(controls.toggleExpanded && { isExpanded, toggleExpanded: controls.toggleExpanded }),
          ...(isExpanded && canExpand && { expandedDetail: <CardDetail id={id} row={shown} source={row} /> }),
        })}
      </DescribedByContext>
    </div>
  )
}

/** One record as a card. It is drawn anew only for what concerns it. */
const CardItem = memo(PlainCard)

function GroupItem({ entry }: { entry: HeadEntry<unknown> }) {
  const { grouping } = useTable()
  const { group, level, collapsed } = entry
  const { label, summary, select } = useGroupHead(group)
  return (
    <GroupCard
      groupKey={group.key}
      label={group.label}
      labelSlot={label}
      summary={summary}
      collapsed={collapsed}
      depth={level}
      select={select}
      onToggle={() => grouping.toggle(group.key)}
    />
  )
}

export function TableCards() {
  const table = useTable<unknown>()
  const { settings, rows, columns, density, selection, scrollBox, grid } = table
  const { mobileCards, cardsLayout = 'list' } = settings
  const isPrinting = useIsPrinting()
  // This return has to stay below the hooks, which React needs in the same order on every draw.
  // Without entries, pending rows show a skeleton and settled ones EmptyRows.
  if (rows.entries.length === 0) return rows.isPending ? <RegionSkeleton shape="rows" twoLine /> : <EmptyRows />

  const drawEntry = (entry: RowEntry<unknown>) => {
    if (entry.kind === 'group') return <GroupItem key={entry.key} entry={entry} />
    // Group heads are drawn even without mobileCards, but records are left out.
    if (!mobileCards) return null
    const { key, id, row, index } = entry
    return (
      <HostBoundary key={key} what="card of a row" part={row}>
        <CardItem
          entryKey={key}
          id={id}
          row={row}
          index={index}
          columnsById={columns.byId}
          draw={mobileCards}
          density={density}
          opens={opensRow(table, row)}
          isSelectable={selection.isSelectable(row)}
        />
      </HostBoundary>
    )
  }
  // Group heads count as entries too. If a stretch held 20, then 45 entries would give
  // Math.ceil(2.25) = 3 stretches, at 0 to 19, 20 to 39 and 40 to 44.
  const stretches = Array.from({ length: Math.ceil(rows.entries.length / CARDS_PER_STRETCH) }, (_, at) =>
    rows.entries.slice(at * CARDS_PER_STRETCH, (at + 1) * CARDS_PER_STRETCH),
  )
  const undo = (event: KeyboardEvent<HTMLElement>) => {
    const { currentTarget, target } = event
    // React's events also rise from menus that were opened here and lie elsewhere in the page.
    const isInCards = target instanceof Element && currentTarget.contains(target)
    // The key is passed on only while the grid is on, and not if something inside has already
    // handled it or isForField claims the target.
    if (grid.isOn && isInCards && !event.defaultPrevented && !isForField(target)) pressUndoKey(grid.controller, event)
  }
  // draw is a function rather than finished cards, so CardStretch can choose when to call it, and
  // count gives it the number of entries without a call.
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the keys are pressed on what the cards hold.
    <div ref={scrollBox} data-orvek-table-cards={cardsLayout} onKeyDown={undo}>
      {stretches.map((entries, at) => (
        <CardStretch
          // biome-ignore lint/suspicious/noArrayIndexKey: a stretch is a place in the list, whatever stands there.
          key={at}
          scrollBox={scrollBox}
          count={entries.length}
          isFirst={at === 0}
          isPrinting={isPrinting}
          draw={() => entries.map(drawEntry)}
        />
      ))}
    </div>
  )
}
