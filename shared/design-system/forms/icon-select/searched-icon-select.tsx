/*
 * Shows the items in a popover under a search box, opened by the trigger it is given. A press on
 * an item may open its page in a new tab, which closes the list without a choice; a plain
 * selection reports the item's value and then closes it. The popover's own changes pass through
 * changeOpen, while the item handlers set the state directly.
 */
import {
  Command,
  CommandEmpty,
  CommandGroup,
  CommandInput,
  CommandItem,
  CommandList,
} from '@quendal/design-system/command'
import { KEEP_EVENTS_INSIDE } from '@quendal/design-system/layers/keep-events-inside'
import { Popover, PopoverContent, PopoverTrigger } from '@quendal/design-system/popover'
import { type ReactElement, useRef, useState } from 'react'
import { type IconSelectProps, openedInNewTab } from './items'

export function SearchedIconSelect({
  items,
  value,
  onValueChange,
  searchPlaceholder = 'Search...',
  ariaLabel,
  trigger,
}: IconSelectProps & { trigger: ReactElement }) {
  const [open, setOpen] = useState(false)
  /** The click that ends a press for a new tab chooses nothing. */
  const ignoresClick = useRef(false)

  // The mark is cleared on opening and not on closing, because a list that is fading out can still
  // receive the click that ends the press.
  function changeOpen(next: boolean): void {
    if (next) ignoresClick.current = false
    setOpen(next)
  }
  return (
    <Popover open={open} onOpenChange={changeOpen}>
      <PopoverTrigger asChild>{trigger}</PopoverTrigger>
      <PopoverContent sizing="picker" padding="none" align="start" aria-label={ariaLabel} {...KEEP_EVENTS_INSIDE}>
        <Command>
          <CommandInput height="md" placeholder={searchPlaceholder} />
          <CommandList maxHeight="md">
            <CommandEmpty>No results found.</CommandEmpty>
            <CommandGroup>
              {items.map((item) => (
                <CommandItem
                  key={item.id}
                  value={item.label}
                  current={value !== undefined && item.value === value}
                  onPointerDown={(event) => {
                    // A plain press changes nothing here, and the choice is left to onSelect.
                    if (!openedInNewTab(event, item)) return
                    ignoresClick.current = true
                    setOpen(false)
                  }}
                  onSelect={() => {
                    if (ignoresClick.current) return
                    // The list matches typed text against the label, while the caller gets the
                    // value: typing "pear" finds Pears and reports "p".
                    onValueChange?.(item.value)
                    setOpen(false)
                  }}
                >
                  {item.icon}
                  {item.label}
                </CommandItem>
              ))}
            </CommandGroup>
          </CommandList>
        </Command>
      </PopoverContent>
    </Popover>
  )
}
