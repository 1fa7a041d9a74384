/*
 * Builds the default card for a table row and decides when a table gets it. withDefaultRowCards
 * takes a table's settings and, unless they rule cards out, puts in a mobileCards function from
 * rowCardRenderer. That function closes over the columns that cardColumns lets through and returns
 * a RowCard, which splits them into title, actions and facts. Cell contents come from the caller's
 * renderCell by column id, so RowCard formats no values itself. The map made keeps renderers
 * between calls, which helps only while the caller passes the same columns array.
 */
import type { RowCardControls, RowCardRenderer } from '@quendal/data-table/model/settings/look-settings'
import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { columnId, columnLabel } from '@quendal/data-table/rules/columns/read-column'
import { flag } from '@quendal/design-system/attributes'
import { Button } from '@quendal/design-system/control-button'
import { rowOpeningProps } from '@quendal/design-system/rows/row-opening'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { useState } from 'react'
import { RecordCard } from './record-card'
import { cardColumns, isCellEmpty } from './row-facts'

interface RowCardProps<Row> {
  row: Row
  index?: number
  shown: readonly TableColumn<Row>[]
  controls: RowCardControls
}

/**
 * With 7 facts a card starts with 4 and a button that reads "3 more details". With 4 or fewer,
 * extra is 0 or below and there is no button.
 */
const FACTS_AT_FIRST = 4

/** A row as a card: the first column names it, the others say what they know about it. */
export function RowCard<Row>({ row, index, shown, controls }: RowCardProps<Row>) {
  const {
    open,
    selectable,
    selected = false,
    onSelectedChange,
    renderCell,
    actions,
    density,
    expandedDetail,
  } = controls
  const [showsAll, setShowsAll] = useState(false)
  // The first column is the title even if it is a cardAction column or its cell is empty, since
  // both tests look at the others alone. Without columns, title is undefined.
  const [title, ...others] = shown
  const actionColumns = others.filter(({ cardAction }) => cardAction)
  // Empty cells are dropped before the counting, so they neither take one of the first places nor
  // add to the number on the button. A cell function that throws counts as filled.
  const facts = others.filter((column) => !column.cardAction && !isCellEmpty(column, row, index))
  const extra = facts.length - FACTS_AT_FIRST
  return (
    <RecordCard
      framed={false}
      density={density}
      data-mac-record-card=""
      data-selected={flag(selected)}
      {...(open && rowOpeningProps({ href: undefined, open }))}
      title={title && <span data-mac-record-title="">{renderCell(columnId(title))}</span>}
      selection={selectable && { checked: selected, label: 'Select row', onChange: (next) => onSelectedChange?.(next) }}
      actions={
        (actionColumns.length > 0 || actions) && (
          <>
            {actionColumns.map((column) => (
              <span key={columnId(column)} data-mac-record-card-action="">
                {renderCell(columnId(column))}
              </span>
            ))}
            {actions}
          </>
        )
      }
    >
      {facts.length > 0 && (
        <dl
          data-mac-record-facts=""
          className="grid grid-cols-[minmax(0,auto)_minmax(0,1fr)] gap-x-3 gap-y-1 text-footnote"
        >
          {facts.slice(0, showsAll ? undefined : FACTS_AT_FIRST).map((column) => (
            <div key={columnId(column)} className="contents">
              <dt data-mac-record-label="" className="wrap-anywhere text-muted-foreground">
                {columnLabel(column)}
              </dt>
              <dd
                data-orvek-cell-tone={nullIfThrown(() => column.tone?.(row)) ?? undefined}
                className="wrap-anywhere min-w-0"
              >
                {renderCell(columnId(column))}
              </dd>
            </div>
          ))}
        </dl>
      )}
      {extra > 0 && (
        <Button
          variant="quiet"
          size="sm"
          data-mac-record-more=""
          aria-expanded={showsAll}
          className="-ms-2.5 self-start"
          onClick={() => setShowsAll(!showsAll)}
        >
          {showsAll ? 'Less' : `${extra} more details`}
        </Button>
      )}
      {expandedDetail}
    </RecordCard>
  )
}

interface MadeRenderer {
  readonly hidden: string
  readonly draw: RowCardRenderer<never>
}
/**
 * The key is the columns array itself, held weakly, so an entry can go once nothing else uses that
 * array. Changing the array in place would go unnoticed and keep the old cards.
 */
const made = new WeakMap<object, MadeRenderer>()

/** Draws every row of a table with these columns. For the same ones it is the same, or all cards would be drawn anew. */
function rowCardRenderer<Row>(
  columns: readonly TableColumn<Row>[],
  hiddenIds: readonly string[] = [],
): RowCardRenderer<Row> {
  // As text, two lists with the same ids in the same order are equal even if they are different
  // arrays. ["a","b"] and ["b","a"] count as different and make a new renderer.
  const hidden = JSON.stringify(hiddenIds)
  const before = made.get(columns)
  if (before?.hidden === hidden) return before.draw as RowCardRenderer<Row>
  const shown = cardColumns(columns, hiddenIds)
  const draw: RowCardRenderer<Row> = (row, index, controls) => (
    <RowCard row={row} index={index} shown={shown} controls={controls} />
  )
  // There is one entry per columns array, so another hidden list replaces the earlier renderer.
  made.set(columns, { hidden, draw })
  return draw
}

interface CardSettings<Row> {
  readonly columns: readonly TableColumn<Row>[]
  readonly columnState?: { readonly hidden?: readonly string[] }
  readonly presentation?: string
  readonly mobileCards?: RowCardRenderer<Row>
  readonly mobileCardsBreakpoint?: string
  readonly cardsLayout?: string
}

/** The settings of a table, which shows its rows as cards on narrow screens unless they say otherwise. */
export function withDefaultRowCards<Row, Settings extends CardSettings<Row>>(settings: Settings): Settings {
  const {
    columns,
    columnState,
    presentation,
    mobileCards,
    mobileCardsBreakpoint = 'sm',
    cardsLayout = 'list',
  } = settings
  // The settings go back as they came, without the defaults for breakpoint and layout written in.
  if (mobileCards || presentation === 'list' || mobileCardsBreakpoint === 'never') return settings
  return {
    ...settings,
    mobileCards: rowCardRenderer(columns, columnState?.hidden),
    mobileCardsBreakpoint,
    cardsLayout,
  }
}
