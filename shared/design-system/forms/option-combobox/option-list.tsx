import { cn } from '@quendal/design-system/cn'
import {
  Command,
  CommandEmpty,
  CommandGroup,
  CommandInput,
  CommandItem,
  CommandList,
} from '@quendal/design-system/command'
import { PickerServerSearch, type ServerSearch } from '@quendal/design-system/control-select/server-search'
import { MENU_END_MARK_CLASS } from '@quendal/design-system/menu-geometry'
import { CheckIcon15, ChevronRightIcon15 } from '@quendal/icons/icons-15'
import { inQuotes } from '@quendal/kit/text-direction'
import { type ReactNode, type RefObject, useId, useLayoutEffect, useState } from 'react'
import { type OptionGroup, type OptionTexts, shownGroups } from './options'

/** What is chosen from, and how it is shown. */
export interface ListedOptions extends OptionTexts {
  /** The empty text chooses nothing. */
  value: string
  /** Used when there are no groups. */
  options?: readonly string[]
  groups?: readonly OptionGroup[]
  /** Lets the second line wrap once. */
  wrapDetail?: boolean
  renderIcon?(option: string): ReactNode
  searchPlaceholder?: string
  wrapLabels?: boolean
  searchable?: boolean
  ariaLabel?: string
  serverSearch?: ServerSearch
}

interface OptionListProps extends ListedOptions {
  listRef: RefObject<HTMLDivElement | null>
  /** What was typed before the list opened. */
  firstQuery?: string
  onPick(option: string): void
}

/** What is typed in the list, and the option that Enter would take. */
export const soughtIn = (list: HTMLElement | null) => ({
  typed: list?.querySelector('input')?.value.trim(),
  lit: list?.querySelector('[aria-selected="true"]')?.getAttribute('data-value'),
})

/** What the open panel holds. What was typed and unfolded lasts as long as it. */
export function OptionList({ listRef, firstQuery = '', onPick, ...props }: OptionListProps) {
  const { value, options = [], groups = [{ options }], serverSearch, searchable = true } = props
  const [query, setQuery] = useState(firstQuery)
  const [unfolded, setUnfolded] = useState(false)
  useLayoutEffect(() => {
    listRef.current?.querySelector('[aria-current]')?.scrollIntoView({ block: 'nearest' })
  }, [listRef])
  const shown = shownGroups(groups, { ...props, query, unfolded, isFound: serverSearch !== undefined })

  function search(next: string): void {
    setQuery(next)
    serverSearch?.onQueryChange(next)
  }
  return (
    // What was typed is meant for the first match, also where the present choice matches too.
    <Command ref={listRef} shouldFilter={false} defaultValue={firstQuery ? undefined : value}>
      {searchable && (
        <CommandInput placeholder={props.searchPlaceholder ?? 'Search…'} value={query} onValueChange={search} />
      )}
      {serverSearch && <PickerServerSearch error={serverSearch.error} note={serverSearch.note} />}
      <CommandList maxHeight="md" aria-label={props.ariaLabel}>
        <CommandEmpty>{serverSearch?.searching ? 'Searching' : `No match for ${inQuotes(query)}.`}</CommandEmpty>
        {shown.map((group, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: two groups may have the same heading, or none.
          <CommandGroup key={index} heading={group.isFolded ? undefined : group.heading}>
            {group.isFolded ? (
              <CommandItem value={`${index} ${group.heading ?? 'More'}`} onSelect={() => setUnfolded(true)}>
                <ChevronRightIcon15 aria-hidden className="text-muted-foreground rtl:-scale-x-100" />
                <span className="min-w-0 flex-1 truncate">{group.heading ?? 'More'}</span>
                <span className="text-footnote text-muted-foreground tabular-nums">{group.options.length}</span>
              </CommandItem>
            ) : (
              group.options.map((option) => <OptionRow key={option} option={option} onPick={onPick} {...props} />)
            )}
          </CommandGroup>
        ))}
      </CommandList>
    </Command>
  )
}

function OptionRow({
  option,
  value,
  onPick,
  getLabel,
  getHint,
  getDetail,
  renderIcon,
  wrapLabels,
  wrapDetail,
}: ListedOptions & Pick<OptionListProps, 'onPick'> & { option: string }) {
  const label = getLabel?.(option) ?? option
  const [hint, detail] = [getHint?.(option), getDetail?.(option)]
  const id = useId()
  return (
    <CommandItem
      value={option}
      current={option === value}
      // The name is the label alone, and the rest its description.
      aria-describedby={[hint && `${id}hint`, detail && `${id}detail`].filter(Boolean).join(' ') || undefined}
      onSelect={() => onPick(option)}
    >
      {renderIcon?.(option)}
      <span className="min-w-0 flex-1">
        <span className="flex min-w-0 items-baseline gap-2">
          <span className={wrapLabels ? 'wrap-anywhere min-w-0' : 'truncate'}>{label}</span>
          {hint && (
            <span id={`${id}hint`} aria-hidden className="min-w-0 shrink-3 truncate text-muted-foreground">
              {hint}
            </span>
          )}
        </span>
        {detail && (
          <span
            id={`${id}detail`}
            aria-hidden
            data-option-detail=""
            className={cn('block text-footnote text-muted-foreground', wrapDetail ? 'line-clamp-2' : 'truncate')}
          >
            {detail}
          </span>
        )}
      </span>
      <span data-menu-end-mark="" className={MENU_END_MARK_CLASS}>
        {option === value && <CheckIcon15 aria-hidden />}
      </span>
    </CommandItem>
  )
}
