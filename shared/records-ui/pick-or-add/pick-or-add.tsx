import { Button } from '@quendal/design-system/control-button'
import { isTypingKey } from '@quendal/design-system/menu-search/keys'
import { Popover, PopoverAnchor, PopoverContent, PopoverTrigger } from '@quendal/design-system/popover'
import { SelectChevron } from '@quendal/design-system/select/trigger'
import { isImeKey } from '@quendal/kit/keys'
import { sharedContext } from '@quendal/kit/shared-context'
import { type KeyboardEvent, type ReactNode, useContext, useRef } from 'react'
import { ChipsRow, type PickChip } from './chips'
import type { PickItem } from './option-row'
import { type AddRow, SearchedList } from './searched-list'

/** Set to true by a view without room for the trigger's text: an icon stands in its place. */
export const NarrowPickTrigger = sharedContext('@quendal/records-ui/narrow-pick-trigger', false)

export interface PickOrAddProps {
  triggerSize?: 'field' | 'compact'
  /** The name of the trigger, the list and the search field. */
  triggerLabel: string
  triggerText?: string
  triggerId?: string
  disabled?: boolean
  open: boolean
  onOpenChange(open: boolean): void
  search: string
  onSearch(text: string): void
  /** Filtered by the caller. */
  items: readonly PickItem[]
  onPick(id: string): void
  /** Stands above the list. */
  notice?: ReactNode
  /** Stands under a list without items. */
  empty?: ReactNode
  /** A last row that adds what was typed. */
  add?: AddRow
  /** Stands at the bottom, in place of the row that adds. */
  foot?: ReactNode
  footNote?: ReactNode
  onEnterWithNoMatch?(): void
  /** Several values may be picked, one after the other. */
  multi?: boolean
  chips?: readonly PickChip[]
  /** The list hangs on the children, which open nothing by themselves, and not on a trigger. */
  anchored?: boolean
  children?: ReactNode
  /** Called by Escape, which then doesn't close by itself. */
  onEscape?(): void
}

const isGiven = (part: ReactNode) => part !== undefined && part !== null && part !== false

/** Picks from a list that can be searched. The caller holds the search, so that a server may answer it. */
export function PickOrAdd(props: PickOrAddProps) {
  const { triggerLabel, triggerText, open, onOpenChange, add, foot, footNote, chips = [], anchored, onEscape } = props
  const isNarrow = useContext(NarrowPickTrigger)
  const field = useRef<HTMLInputElement>(null)
  const leave = onEscape ?? (() => onOpenChange(false))
  const removeLast = chips.findLast(({ onRemove }) => onRemove)?.onRemove

  /** A table behind the list would move its own selection. */
  function keepKeys(event: KeyboardEvent): void {
    if (event.key === 'Tab') return
    event.stopPropagation()
    if (event.key !== 'Escape' || isImeKey(event)) return
    event.preventDefault()
    leave()
  }

  /** A name can be typed on the closed list. Else its first blank would open that, and only the rest be sought. */
  function beginSearch(event: KeyboardEvent): void {
    if (open || isImeKey(event) || !isTypingKey(event)) return
    event.preventDefault()
    onOpenChange(true)
    props.onSearch(event.key)
  }

  return (
    <Popover open={open} onOpenChange={onOpenChange}>
      {anchored ? (
        <PopoverAnchor asChild>
          {/* biome-ignore lint/a11y/useSemanticElements: it holds chosen values, and no form's fields. */}
          <div role="group" data-pick-anchor="" aria-label={triggerLabel} className="min-w-0">
            {props.children}
          </div>
        </PopoverAnchor>
      ) : (
        <PopoverTrigger asChild>
          <Button
            id={props.triggerId}
            variant="outline"
            size={props.triggerSize === 'compact' ? 'sm' : undefined}
            // The label says what is picked here, and the text which choice was made. Of a button, only the label would
            // be read out.
            role="combobox"
            aria-expanded={open}
            aria-label={triggerLabel}
            disabled={props.disabled}
            onKeyDown={beginSearch}
            className="min-w-0 max-w-full"
            {...(isNarrow
              ? { icon: <SelectChevron size="sm" />, title: triggerText, 'data-pick-trigger-narrow': '' }
              : { iconEnd: <SelectChevron size="sm" />, children: triggerText })}
          />
        </PopoverTrigger>
      )}
      <PopoverContent
        aria-label={triggerLabel}
        sizing="content"
        align="start"
        padding="none"
        side="bottom"
        sideOffset={anchored ? 2 : 4}
        animated={false}
        data-orvek-cell-editor=""
        className="flex flex-col *:shrink-0"
        onKeyDown={keepKeys}
        // Called by Escape when the focus is outside the panel.
        onEscapeKeyDown={(event) => {
          if (!onEscape) return
          event.preventDefault()
          onEscape()
        }}
        onOpenAutoFocus={(event) => {
          event.preventDefault()
          field.current?.focus({ preventScroll: true })
          field.current?.setSelectionRange(props.search.length, props.search.length)
        }}
        onCloseAutoFocus={(event) => anchored && event.preventDefault()}
      >
        <ChipsRow chips={chips} className="border-b p-2" />
        <SearchedList
          name={triggerLabel}
          fieldRef={field}
          search={props.search}
          onSearch={props.onSearch}
          items={props.items}
          onPick={props.onPick}
          add={isGiven(foot) ? undefined : add}
          notice={props.notice}
          multi={props.multi}
          onNothing={props.onEnterWithNoMatch ?? (() => add?.disabled || add?.onAdd())}
          onClose={leave}
          onFinish={props.multi ? () => onOpenChange(false) : undefined}
          onBackspaceEmpty={removeLast && (() => removeLast())}
        />
        {props.items.length === 0 && props.empty}
        {(isGiven(foot) || isGiven(footNote)) && (
          <div className="flex flex-col gap-2 border-t p-2">
            {foot}
            {footNote}
          </div>
        )}
      </PopoverContent>
    </Popover>
  )
}
