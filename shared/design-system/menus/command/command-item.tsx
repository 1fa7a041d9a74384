/*
 * Draws one row of a command menu and settles what a press on it does. The row's text comes from
 * `value` or from its children, becomes the value cmdk works with, and is turned back into text
 * for `onSelect`. A row with a usable address is drawn as a link, but a plain press still only
 * selects it; a press for a new tab is caught first and opens the address.
 */
import { joinTextRuns, plainTextOf } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { deferMenuSelect } from '@quendal/design-system/defer-menu-select'
import { PICKER_ROW_CLASS, PICKER_ROW_END_CHECK_CLASS } from '@quendal/design-system/menu-geometry'
import { isNewTabClick } from '@quendal/design-system/menu-parts/select'
import { runReported, swallowEvent } from '@quendal/design-system/press'
import { useMergedRefs } from '@quendal/kit/merge-refs'
import { isScriptAddress, openWindow } from '@quendal/kit/outbound'
import { Command as Primitive } from 'cmdk'
import { type ComponentProps, type MouseEvent, type MouseEventHandler, useRef } from 'react'
import { useIsPicker } from './command'
import { useHighlightReport } from './next-highlight'
import { textOfValue, useRowValue } from './row-identity'
import { scrollsInListAlone } from './scroll-in-list'

export interface CommandItemProps extends Omit<ComponentProps<typeof Primitive.Item>, 'value' | 'onSelect'> {
  /** The text that is searched; by default, what the row draws. */
  value?: string | number
  /** Gets the row's text. A row with an address is selected too: the caller navigates. */
  onSelect?: (value: string) => unknown
  /** What a press for a new tab opens. */
  href?: string | null
  dense?: boolean
  mono?: boolean
  current?: boolean
  /**
   * `true` indents by `ps-6`, `'deep'` by `ps-10`.
   */
  nested?: boolean | 'deep'
  chip?: boolean
}

/**
 * `auxclick` fires for the right button too, which should bring up the context menu and not a tab.
 */
const RIGHT_BUTTON = 2

const asksForNewTab = (event: MouseEvent) => isNewTabClick(event) && event.button !== RIGHT_BUTTON

export function CommandItem({
  href,
  dense,
  mono,
  current,
  nested,
  chip,
  value,
  onSelect,
  onClickCapture,
  onAuxClick,
  className,
  children,
  ref,
  ...props
}: CommandItemProps) {
  const row = useRef<HTMLDivElement>(null)
  // A number becomes its digits, so 42 is searched as "42". Only a missing `value` falls back to
  // the drawn text; an empty string is kept.
  const rowValue = useRowValue(row, value?.toString() ?? plainTextOf(children))
  useHighlightReport(row, rowValue)
  // An empty, disabled or script address gives `undefined`, which turns off both the link and the
  // opening of a new tab.
  const address = href && !props.disabled && !isScriptAddress(href) ? href : undefined
  // With `asChild` the caller's element becomes the row, so it is passed on unwrapped.
  const content = props.asChild ? children : joinTextRuns(children, { className: 'min-w-0 truncate' })

  // Wraps the caller's handler, which runs only when the press is not for a new tab. For clicks it
  // sits in the capture phase, ahead of the row's own click handler, so that a new tab does not
  // also select the row.
  const openingNewTab = (otherwise?: MouseEventHandler<HTMLDivElement>) => (event: MouseEvent<HTMLDivElement>) => {
    if (!address || !asksForNewTab(event)) return otherwise?.(event)
    swallowEvent(event)
    openWindow(address, '_blank', 'noopener,noreferrer')
  }

  // `asChild` follows the spread props because an address must force it on, whatever the caller
  // passed; the link then becomes the option itself. Its own click is cancelled, which leaves
  // navigation to `onSelect`.
  return (
    <Primitive.Item
      ref={useMergedRefs(useMergedRefs(row, ref), scrollsInListAlone)}
      value={rowValue}
      data-href={address}
      aria-current={current || undefined}
      className={cn(
        'relative flex min-h-(--orvek-tap-floor) cursor-default select-none items-center gap-2 rounded-md px-2 text-sm',
        'data-[selected=true]:bg-fill data-[disabled=true]:text-disabled-foreground',
        '[:where(&)_svg]:size-4 [&_svg]:shrink-0',
        dense ? 'py-0.5' : 'py-1.5',
        useIsPicker() && [PICKER_ROW_CLASS, PICKER_ROW_END_CHECK_CLASS],
        mono && 'font-mono',
        current && 'bg-primary/10 font-medium data-[selected=true]:bg-primary/18',
        nested && (nested === 'deep' ? 'ps-10' : 'ps-6'),
        chip && 'text-xs',
        className,
      )}
      onSelect={onSelect && deferMenuSelect((chosen: string) => runReported(() => onSelect(textOfValue(chosen))))}
      onClickCapture={openingNewTab(onClickCapture)}
      onAuxClick={openingNewTab(onAuxClick)}
      {...props}
      asChild={props.asChild || address !== undefined}
    >
      {address ? (
        // The row itself, since an option may hold no link.
        <a href={address} tabIndex={-1} data-command-item-link="" onClick={(event) => event.preventDefault()}>
          {content}
        </a>
      ) : (
        content
      )}
    </Primitive.Item>
  )
}
