import { focusInPlace } from '@quendal/design-system/focus/focus-moves'
import type { MenuSearch, MenuSection } from '@quendal/design-system/item-menu/entries'
import { MENU_LOOK_CLASSES } from '@quendal/design-system/menu-look/classes'
import { MENU_PANEL } from '@quendal/design-system/menu-parts/menu-panel'
import { ENABLED_MENU_ROW } from '@quendal/design-system/menu-parts/row'
import { MagnifyingGlassIcon15 } from '@quendal/icons/icons-15'
import { isImeKey } from '@quendal/kit/keys'
import { swallowEvent } from '@quendal/kit/swallow-event'
import { type KeyboardEvent, type ReactNode, useEffect, useRef, useState } from 'react'
import { sectionsOrNoMatches } from './narrowing'
import { typeToFirstField } from './type-to-field'

export function useMenuSearch(sections: readonly MenuSection[], find?: MenuSearch['find']) {
  const [{ query, heldHeight }, setSearch] = useState<{ query: string; heldHeight?: number }>({ query: '' })
  const rowsRef = useRef<HTMLDivElement>(null)
  return {
    query,
    /** The rows keep the height they had before the first letter, so that the panel does not jump. */
    setQuery: (next: string) =>
      setSearch({ query: next, heldHeight: query ? heldHeight : Math.round(rowsRef.current?.offsetHeight ?? 0) }),
    sections: sectionsOrNoMatches(sections, query, find),
    rowsRef,
    rowsStyle: query && heldHeight ? { minHeight: heldHeight } : undefined,
  }
}

interface MenuSearchInputProps {
  placeholder: string
  value: string
  onChange(text: string): void
  /** "when-typing" leaves the keyboard where it is until a letter is typed. */
  autoFocus?: boolean | 'when-typing'
}

/** The menu's typeahead and shortcut keys never see what is typed in the field. */
function keepTypingInField(event: KeyboardEvent<HTMLInputElement>): void {
  const key = isImeKey(event) ? undefined : event.key
  if (key === 'Escape' || key === 'Tab') return
  event.stopPropagation()
  if (key !== 'ArrowDown') return
  event.preventDefault()
  event.currentTarget.closest(MENU_PANEL)?.querySelector<HTMLElement>(ENABLED_MENU_ROW)?.focus()
}

export function MenuSearchInput({ placeholder, value, onChange, autoFocus = true }: MenuSearchInputProps) {
  const row = useRef<HTMLDivElement>(null)
  useEffect(() => {
    if (autoFocus === 'when-typing') return typeToFirstField(row.current)
    if (autoFocus) focusInPlace(row.current?.querySelector('input'))
  }, [autoFocus])
  return (
    <div ref={row} className={MENU_LOOK_CLASSES.search}>
      <MagnifyingGlassIcon15 aria-hidden className={MENU_LOOK_CLASSES.searchIcon} />
      <input
        type="search"
        autoComplete="off"
        spellCheck={false}
        aria-label={placeholder}
        placeholder={placeholder}
        value={value}
        onChange={(event) => onChange(event.target.value)}
        onKeyDown={keepTypingInField}
      />
    </div>
  )
}

interface SearchedRowsProps extends Pick<MenuSearchInputProps, 'autoFocus'> {
  search: MenuSearch | undefined
  sections: readonly MenuSection[]
  children(sections: readonly MenuSection[]): ReactNode
}

function leadBackToField(event: KeyboardEvent<HTMLDivElement>): void {
  const rows = event.currentTarget
  if (event.key !== 'ArrowUp' || isImeKey(event) || event.target !== rows.querySelector(ENABLED_MENU_ROW)) return
  swallowEvent(event)
  rows.previousElementSibling?.querySelector('input')?.focus()
}

export function SearchedRows({ search, sections, autoFocus, children: drawRows }: SearchedRowsProps) {
  const searched = useMenuSearch(sections, search?.find)
  if (!search) return drawRows(sections)

  function setQuery(query: string) {
    searched.setQuery(query)
    // The matches begin at the top, and the held height would leave a scrolled list looking empty.
    searched.rowsRef.current?.parentElement?.scrollTo(0, 0)
  }
  return (
    <>
      <MenuSearchInput
        placeholder={search.placeholder}
        value={searched.query}
        onChange={setQuery}
        autoFocus={autoFocus}
      />
      <div ref={searched.rowsRef} data-searched-rows="" style={searched.rowsStyle} onKeyDownCapture={leadBackToField}>
        {drawRows(searched.sections)}
      </div>
    </>
  )
}
