/*
 * Draws a search field with the list of rows under it, and joins both to the keyboard handling of
 * useListKeys. The field holds the focus and hears the keys, while the highlight is an index that
 * the hook keeps and that keys and pointer both move. Enter and a press on a row end in the same
 * pick function. The search text and the items belong to the caller, who filters them in answer to
 * onSearch.
 */
import { PICKER_LIST_CLASS } from '@quendal/design-system/menu-geometry'
import { MagnifyingGlassIcon15 } from '@quendal/icons/icons-15'
import { type ReactNode, type Ref, useId } from 'react'
import { type ListKeysOptions, useListKeys } from './list-keys'
import { OptionRow, type PickItem } from './option-row'

export interface AddRow {
  readonly label: string
  readonly disabled?: boolean
  /**
   * Gets no text, as the caller already holds what was typed.
   */
  onAdd(): void
}

interface SearchedListProps extends Pick<ListKeysOptions, 'onNothing' | 'onClose' | 'onFinish' | 'onBackspaceEmpty'> {
  name: string
  fieldRef: Ref<HTMLInputElement>
  search: string
  onSearch(text: string): void
  items: readonly PickItem[]
  onPick(id: string): void
  add?: AddRow
  /** Stands between the field and the list. */
  notice?: ReactNode
  multi?: boolean
}

/** The search field, which keeps the keyboard, and the rows it walks. */
export function SearchedList(props: SearchedListProps) {
  const { name, search, items, add, multi, onNothing, onClose, onFinish, onBackspaceEmpty } = props
  const listId = useId()

  // The row that adds comes right after the items: with three items, pick(3) finds none and calls
  // onAdd. A disabled item ends at the first branch and never falls through to adding.
  function pick(index: number): void {
    const item = items[index]
    if (item) item.disabled || props.onPick(item.id)
    else if (!add?.disabled) add?.onAdd()
  }
  // Rows are passed by id, in the order they are drawn. That order must match the list below,
  // since pick and rowProps work with the same indexes.
  const { highlight, setHighlight, onKeyDown } = useListKeys({
    rows: [...items.map(({ id }) => id), ...(add ? [''] : [])],
    resetOn: search,
    searchEmpty: search === '',
    onPick: pick,
    ...{ onNothing, onClose, onFinish, onBackspaceEmpty },
  })

  // Used for the rows and for aria-activedescendant, which must agree for the highlighted row to
  // be announced.
  const rowId = (index: number) => `${listId}-${index}`
  const rowProps = (index: number) => ({
    rowId: rowId(index),
    highlighted: index === highlight,
    onPick: () => pick(index),
    onPoint: () => setHighlight(index),
  })
  return (
    <>
      <div className="flex shrink-0 items-center gap-2 border-b px-3">
        <MagnifyingGlassIcon15 className="size-4 shrink-0 text-muted-foreground" />
        <input
          ref={props.fieldRef}
          role="combobox"
          aria-label={`Search — ${name}`}
          aria-expanded
          aria-autocomplete="list"
          aria-controls={listId}
          aria-activedescendant={highlight < 0 ? undefined : rowId(highlight)}
          placeholder="Search"
          autoComplete="off"
          autoCorrect="off"
          spellCheck={false}
          value={search}
          onChange={({ target }) => props.onSearch(target.value)}
          onKeyDown={onKeyDown}
          className="h-10 w-full min-w-0 text-ellipsis bg-transparent text-sm outline-none placeholder:text-muted-foreground"
        />
      </div>
      {props.notice}
      <div
        id={listId}
        role="listbox"
        data-orvek-picker-list=""
        aria-label={name}
        aria-multiselectable={multi || undefined}
        className={`max-h-64 overflow-y-auto overscroll-contain p-1 empty:hidden ${PICKER_LIST_CLASS}`}
      >
        {items.map((item, index) => (
          <OptionRow key={item.id} item={item} {...rowProps(index)} />
        ))}
        {add && (
          <OptionRow adds item={{ id: '', label: add.label, disabled: add.disabled }} {...rowProps(items.length)} />
        )}
      </div>
    </>
  )
}
