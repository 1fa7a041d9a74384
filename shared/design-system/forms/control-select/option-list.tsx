import { SearchField } from '@quendal/design-system/fields/field'
import { focusInPlace } from '@quendal/design-system/focus/focus-moves'
import { MENU_PANEL } from '@quendal/design-system/menu-parts/menu-panel'
import { ENABLED_MENU_ROW } from '@quendal/design-system/menu-parts/row'
import { withOneI } from '@quendal/kit/any-case'
import { isImeKey } from '@quendal/kit/keys'
import { Fragment, type KeyboardEvent, useEffect, useId, useRef, useState } from 'react'
import { useDrawnRows } from './drawn-rows'
import { type SelectOption, searchedOptions } from './option'
import type { SelectMenuParts } from './select-menu-parts'
import { PickerServerSearch, type ServerSearch } from './server-search'

interface OptionListProps {
  parts: SelectMenuParts
  options: readonly SelectOption[]
  value: string | null
  hasSearch: boolean
  searchName: string
  serverSearch: ServerSearch | undefined
  query: string
  onQueryChange(query: string): void
  /** A row was chosen; the menu closes itself. */
  onPick(value: string): void
  /** An option was chosen from the field, so the menu is yet to close. */
  onPickFromField(value: string): void
}

/** What an open select holds. It stands in the page only as long. */
export function OptionList(props: OptionListProps) {
  const { parts, value, hasSearch, serverSearch, query, onPick } = props
  const shown = hasSearch && !serverSearch ? searchedOptions(props.options, query) : props.options
  const drawn = useDrawnRows(shown.length)
  // Without a search, typing leads to a row by the beginning of its name, and so all have to be there.
  const inPage = hasSearch ? shown.slice(0, drawn.count) : shown
  const [isInField, setInField] = useState(false)
  /** What Enter takes from the search field. A server's list may still be that of an earlier query. */
  const byEnter =
    hasSearch && isInField && query.trim() && !serverSearch?.searching
      ? shown.find(({ disabled }) => !disabled)
      : undefined
  const enterRowId = useId()
  const rowGroup = useRef<HTMLDivElement>(null)
  useEffect(() => (hasSearch ? undefined : startOnChosen(rowGroup.current)), [hasSearch])
  const rows = (
    <parts.RadioGroup ref={rowGroup} value={value ?? undefined}>
      {inPage.map((option, index) => {
        const { group } = option
        return (
          <Fragment key={option.value}>
            {group && group !== shown[index - 1]?.group && (
              <>
                {index > 0 && <parts.Separator />}
                <parts.Label>{group}</parts.Label>
              </>
            )}
            <parts.RadioItem
              value={option.value}
              disabled={option.disabled}
              textValue={withOneI(option.label)}
              onSelect={() => onPick(option.value)}
              {...(option === byEnter && { id: enterRowId, 'data-highlighted': '' })}
            >
              <OptionRow option={option} />
            </parts.RadioItem>
          </Fragment>
        )
      })}
      {hasSearch && drawn.end}
    </parts.RadioGroup>
  )
  if (!hasSearch) return rows
  return (
    <>
      <SearchHeader {...props} byEnter={byEnter} enterRowId={enterRowId} onFieldFocus={setInField} />
      {serverSearch && <PickerServerSearch error={serverSearch.error} note={serverSearch.note} />}
      {shown.length === 0 ? (
        <p role="status" className="px-2 py-1.5 text-footnote text-muted-foreground">
          {serverSearch?.searching ? 'Searching' : 'No match'}
        </p>
      ) : (
        <div role="menu" aria-label={props.searchName} onKeyDownCapture={leadBackToField}>
          {rows}
        </div>
      )}
    </>
  )
}

/** The menu compares what is typed with the beginnings of its rows, which have one "i" for all. */
export function typeOneI(event: KeyboardEvent): void {
  if (event.key.length === 1) Object.assign(event, { key: withOneI(event.key) })
}

function OptionRow({ option: { icon, label, hint, meta } }: { option: SelectOption }) {
  return (
    <>
      {icon && (
        <span data-select-option-icon="" aria-hidden>
          {icon}
        </span>
      )}
      <span className="min-w-0 truncate">{label}</span>
      {hint && (
        <span data-select-hint="" className="min-w-0 shrink-3 truncate text-muted-foreground">
          {hint}
        </span>
      )}
      {meta && <span className="ms-auto shrink-0 ps-2 text-footnote text-muted-foreground">{meta}</span>}
    </>
  )
}

const rowsOf = (within: Element | null): HTMLElement[] => [
  ...(within?.querySelectorAll<HTMLElement>(ENABLED_MENU_ROW) ?? []),
]

/** The menu by itself would start on its first row. */
function startOnChosen(group: HTMLElement | null): (() => void) | undefined {
  const chosen = group?.querySelector<HTMLElement>(`${ENABLED_MENU_ROW}[aria-checked="true"]`)
  const panel = chosen?.closest(MENU_PANEL)
  if (!chosen || !panel) return
  focusInPlace(chosen)
  // The panel gets its height only when it is placed, which is before the next frame.
  const frame = requestAnimationFrame(() => {
    const [row, view] = [chosen.getBoundingClientRect(), panel.getBoundingClientRect()]
    panel.scrollTop += (row.top + row.bottom - view.top - view.bottom) / 2
  })
  return () => cancelAnimationFrame(frame)
}

function leadBackToField(event: KeyboardEvent<HTMLDivElement>): void {
  if (event.key !== 'ArrowUp' || isImeKey(event) || event.target !== rowsOf(event.currentTarget)[0]) return
  event.preventDefault()
  event.stopPropagation()
  event.currentTarget.closest(MENU_PANEL)?.querySelector<HTMLElement>('[data-select-search] input')?.focus()
}

interface SearchHeaderProps extends OptionListProps {
  byEnter: SelectOption | undefined
  enterRowId: string
  onFieldFocus(isFocused: boolean): void
}

function SearchHeader(props: SearchHeaderProps) {
  const { searchName, query, onQueryChange, onPickFromField, byEnter, enterRowId, onFieldFocus } = props
  const field = useRef<HTMLInputElement>(null)
  useEffect(() => focusInPlace(field.current), [])

  function onKeyDown(event: KeyboardEvent<HTMLInputElement>): void {
    const key = isImeKey(event) ? undefined : event.key
    if (key === 'Escape' || key === 'Tab') return
    // The menu would take what is typed for the beginning of a row's name.
    event.stopPropagation()
    if (key === 'ArrowDown' || key === 'ArrowUp') {
      event.preventDefault()
      rowsOf(event.currentTarget.closest(MENU_PANEL))
        .at(key === 'ArrowDown' ? 0 : -1)
        ?.focus()
    }
    if (key !== 'Enter' || !query.trim()) return
    event.preventDefault()
    if (byEnter) onPickFromField(byEnter.value)
  }
  return (
    <div data-select-search="">
      <SearchField
        ref={field}
        aria-label={searchName}
        aria-activedescendant={byEnter && enterRowId}
        onFocus={() => onFieldFocus(true)}
        onBlur={() => onFieldFocus(false)}
        value={query}
        onChange={(event) => onQueryChange(event.currentTarget.value)}
        onKeyDown={onKeyDown}
      />
    </div>
  )
}
