/*
 * Renders the rows of a menu of answers: headed sections, nested submenus and a closing row that
 * skips the question. With search on, a query narrows the tree to a flat list through
 * filterWayOut, and the same row component draws either shape. The chosen value comes in from the
 * caller and picks go back through onPick, so the query is the one piece of state held here. Two
 * capture handlers carry ArrowUp between the search field and the rows.
 */
import { flag } from '@quendal/design-system/attributes'
import {
  DropdownMenuItem,
  DropdownMenuLabel,
  DropdownMenuSeparator,
  DropdownMenuSub,
  DropdownMenuSubContent,
  DropdownMenuSubTrigger,
} from '@quendal/design-system/dropdown-menu'
import { MENU_END_MARK_CLASS } from '@quendal/design-system/menu-geometry'
import { MENU_PANEL } from '@quendal/design-system/menu-parts/menu-panel'
import { ENABLED_MENU_ROW } from '@quendal/design-system/menu-parts/row'
import { MenuSearchInput } from '@quendal/design-system/menu-search/searched-rows'
import { CheckIcon15 } from '@quendal/icons/icons-15'
import { isImeKey } from '@quendal/kit/keys'
import { swallowEvent } from '@quendal/kit/swallow-event'
import { Fragment, type KeyboardEvent, useState } from 'react'
import { filterWayOut, isSubmenu, type WayOut, wayOutOf } from './ways-out'

const ChosenMark = () => (
  <span data-menu-end-mark="" className={MENU_END_MARK_CLASS}>
    <CheckIcon15 aria-hidden />
  </span>
)

interface WayOutItemsProps {
  items: readonly WayOut[]
  chosen: string | null | undefined
  suggested?: string
  onPick(value: string): void
}

/**
 * Draws one level and calls itself for a submenu, passing the same chosen, suggested and onPick
 * down. A submenu's trigger has no onSelect, so onPick receives leaf values only. The trigger
 * still bears the mark when the chosen leaf lies at any depth below it, which keeps the choice
 * visible while the submenu is closed.
 */
export function WayOutItems({ items, chosen, suggested, onPick }: WayOutItemsProps) {
  return items.map((item, index) => {
    const { value, label, meta, group } = item
    // Without the first test, a row would need no suggestion to be compared with undefined; with
    // it, no suggestion means no ring.
    const isSuggested = suggested !== undefined && value === suggested
    return (
      <Fragment key={value}>
        {group && (
          <>
            {index > 0 && <DropdownMenuSeparator />}
            <DropdownMenuLabel data-way-out-group="">{group}</DropdownMenuLabel>
          </>
        )}
        {isSubmenu(item) ? (
          <DropdownMenuSub>
            <DropdownMenuSubTrigger data-way-out={value}>
              <span className="min-w-0 flex-1">{label}</span>
              {wayOutOf(item.items ?? [], chosen) && <ChosenMark />}
            </DropdownMenuSubTrigger>
            <DropdownMenuSubContent>
              <WayOutItems items={item.items ?? []} {...{ chosen, suggested, onPick }} />
            </DropdownMenuSubContent>
          </DropdownMenuSub>
        ) : (
          <DropdownMenuItem
            data-way-out={value}
            data-suggested={flag(isSuggested)}
            current={value === chosen}
            className="data-suggested:ring-1 data-suggested:ring-primary/50 data-suggested:ring-inset"
            onSelect={() => onPick(value)}
          >
            <span className="min-w-0 flex-1">{label}</span>
            {meta && <span className="shrink-0 text-footnote text-muted-foreground">{meta}</span>}
            {value === chosen && <ChosenMark />}
          </DropdownMenuItem>
        )}
      </Fragment>
    )
  })
}

interface WayOutMenuProps extends WayOutItemsProps {
  searchable: boolean
  skipped: boolean | undefined
  skipLabel: string
  /**
   * Left out, the skip row stays in the menu but is disabled.
   */
  onSkip?(): void
}

/**
 * Searches the whole panel around the handler's element, so the skip row counts too. Outside a
 * panel the list is empty.
 */
const rowsOf = (event: KeyboardEvent): HTMLElement[] => [
  ...(event.currentTarget.closest(MENU_PANEL)?.querySelectorAll<HTMLElement>(ENABLED_MENU_ROW) ?? []),
]

/**
 * Wraps from the field to the last enabled row. It runs in the capture phase, ahead of the
 * handlers inside the field, and leaves the arrow alone while an input method is using it.
 */
function leadUpFromField(event: KeyboardEvent): void {
  if (event.key !== 'ArrowUp' || isImeKey(event)) return
  swallowEvent(event)
  rowsOf(event).at(-1)?.focus()
}

function leadBackToField(event: KeyboardEvent): void {
  // Only the first enabled row leads back to the field; on a lower row ArrowUp keeps its usual
  // step to the row above.
  if (event.key !== 'ArrowUp' || isImeKey(event) || event.target !== rowsOf(event)[0]) return
  swallowEvent(event)
  event.currentTarget.closest(MENU_PANEL)?.querySelector('input')?.focus()
}

/** What the menus of the ways out hold. Its state lasts as long as the menu is open. */
export function WayOutMenu({ items, searchable, skipped, skipLabel, onSkip, ...list }: WayOutMenuProps) {
  const [query, setQuery] = useState('')
  // A blank query gives back the items themselves, so submenus show until something is typed.
  const found = searchable ? filterWayOut(items, query) : items
  const rows = (
    <>
      <WayOutItems items={found} {...list} />
      {found.length > 0 && <DropdownMenuSeparator />}
      <DropdownMenuItem data-way-out="skip" disabled={!onSkip} current={skipped} onSelect={() => onSkip?.()}>
        <span className="min-w-0 flex-1">{skipLabel}</span>
        {skipped && <ChosenMark />}
      </DropdownMenuItem>
    </>
  )
  // Without a field there is nothing to lead the keyboard to, so the rows go out bare.
  if (!searchable) return rows
  return (
    <>
      <div data-way-out-search="" className="contents" onKeyDownCapture={leadUpFromField}>
        <MenuSearchInput placeholder="Find an answer" value={query} onChange={setQuery} />
      </div>
      {found.length === 0 && query.trim() && (
        <p role="status" className="px-2 py-1.5 text-footnote text-muted-foreground">
          No match
        </p>
      )}
      <div role="menu" aria-label="Answers" onKeyDownCapture={leadBackToField}>
        {rows}
      </div>
    </>
  )
}
