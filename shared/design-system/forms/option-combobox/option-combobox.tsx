import type { Word } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { useFieldFacts } from '@quendal/design-system/field-facts'
import { KEEP_EVENTS_INSIDE } from '@quendal/design-system/layers/keep-events-inside'
import { isTypingKey } from '@quendal/design-system/menu-search/keys'
import { Popover, PopoverContent, PopoverTrigger } from '@quendal/design-system/popover'
import { SelectChevron, selectTriggerVariants } from '@quendal/design-system/select/trigger'
import { SettingAddRow } from '@quendal/design-system/settings/rows'
import { Tile } from '@quendal/design-system/tile/tile'
import { isImeKey, isTabKey } from '@quendal/kit/keys'
import { type KeyboardEvent, useRef, useState } from 'react'
import { type ListedOptions, OptionList, soughtIn } from './option-list'

export interface OptionComboboxProps extends ListedOptions {
  onChange?(value: string): void
  getIconTone?(option: string): string | undefined
  placeholder?: string
  /** The trigger's look; "add" is the last row of a settings list. */
  variant?: Word<'field' | 'inline' | 'add' | 'tile'>
  /** The second line of an "add" row. */
  addLine?: string
  compact?: boolean
  /** "control" makes the field as high as the buttons beside it. */
  height?: Word<'control'>
  disabled?: boolean
  id?: string
  className?: string
}

const INLINE_CLASS =
  'focus-ring inline-flex h-7 max-w-full items-center gap-1 rounded-md px-1 text-muted-foreground text-sm transition-colors enabled:hover:text-foreground disabled:text-disabled-foreground'

function fieldClass({ variant, compact, height, className }: OptionComboboxProps): string {
  if (variant === 'inline') return cn(INLINE_CLASS, className)
  const sized =
    height === 'control'
      ? 'h-(--orvek-control-size) ps-(--orvek-control-inset-text) pe-1.5 rounded-[var(--orvek-control-field-radius,var(--orvek-control-radius))]'
      : compact && 'h-8'
  return selectTriggerVariants({
    className: cn('min-w-0 [&_svg]:shrink-0 disabled:[&_span]:text-disabled-foreground', sized, className),
  })
}

/** Chooses one text out of many, which can be searched. */
export function OptionCombobox(props: OptionComboboxProps) {
  const { value, onChange, variant = 'field', placeholder = 'Choose…', disabled = false, serverSearch } = props
  const { searchable = true } = props
  const [open, setOpen] = useState(false)
  /** The letter that opened the list. */
  const [begun, setBegun] = useState('')
  const facts = useFieldFacts({ id: props.id })
  const [openings, setOpenings] = useState(0)
  const list = useRef<HTMLDivElement>(null)
  const face = useRef<HTMLButtonElement>(null)

  function changeOpen(next: boolean, typed = ''): void {
    if (next === open) return
    setOpen(next)
    setBegun(typed)
    serverSearch?.onOpenChange?.(next)
    if (next) setOpenings(openings + 1)
    if (!next || typed) serverSearch?.onQueryChange(typed)
  }
  function pick(option: string): void {
    onChange?.(option)
    changeOpen(false)
  }
  /** Whoever has typed a name goes on to the next field by Tab, and has chosen it. */
  function leave(event: KeyboardEvent): void {
    const { typed, lit } = soughtIn(list.current)
    if (!isTabKey(event) || isImeKey(event) || !typed) return
    // The list says that nothing matches, which would go with it.
    if (!lit) event.preventDefault()
    else {
      pick(lit)
      // The engine goes on from there.
      face.current?.focus()
    }
  }

  const isChosen = value !== ''
  const label = isChosen ? (props.getLabel?.(value) ?? value) : placeholder
  const icon = isChosen ? props.renderIcon?.(value) : undefined
  const trigger = {
    id: props.id,
    ...facts,
    role: 'combobox',
    'aria-expanded': open,
    // A combobox is not named by what it shows.
    'aria-label': props.ariaLabel ?? (props.id ? undefined : placeholder),
    onKeyDown(event: KeyboardEvent) {
      // Else the blank in "Kari Hansen" would open the list, which then finds whatever Hansen comes first.
      const isTyped = searchable && isTypingKey(event)
      const opens = isTyped || event.key === 'ArrowDown' || event.key === 'ArrowUp'
      if (open || disabled || isImeKey(event) || !opens) return
      event.preventDefault()
      changeOpen(true, isTyped ? event.key : '')
    },
  }
  return (
    <Popover open={open} onOpenChange={changeOpen}>
      <PopoverTrigger ref={face} asChild disabled={disabled}>
        {variant === 'add' ? (
          <SettingAddRow {...trigger} label={placeholder} line={props.addLine} className={props.className} />
        ) : variant === 'tile' ? (
          <Tile
            {...trigger}
            oneLine
            icon={icon}
            iconTone={isChosen ? props.getIconTone?.(value) : undefined}
            title={label}
            line={isChosen ? props.getDetail?.(value) : undefined}
            end={<SelectChevron size="sm" />}
            className={props.className}
          />
        ) : (
          <button {...trigger} type="button" value={value} className={fieldClass(props)}>
            <span className="flex min-w-0 flex-1 items-center gap-2">
              {icon}
              <span className={cn('min-w-0 truncate', !isChosen && 'text-muted-foreground')}>{label}</span>
              {isChosen && props.getHint?.(value) && (
                <span className="min-w-0 shrink-3 truncate text-muted-foreground">{props.getHint(value)}</span>
              )}
            </span>
            <SelectChevron
              size={props.height === 'control' ? 'default' : 'sm'}
              className={variant === 'inline' ? 'size-3' : undefined}
            />
          </button>
        )}
      </PopoverTrigger>
      <PopoverContent
        sizing="picker"
        align="start"
        padding="none"
        aria-label={props.ariaLabel ?? placeholder}
        {...KEEP_EVENTS_INSIDE}
        onKeyDown={(event) => {
          KEEP_EVENTS_INSIDE.onKeyDown(event)
          leave(event)
        }}
        onOpenAutoFocus={(event) => {
          if (searchable && !begun) return
          event.preventDefault()
          // Without a search field the list itself takes the keys.
          const field = list.current?.querySelector('input')
          if (!searchable || !field) list.current?.focus()
          else {
            field.focus()
            // The next letter comes behind the first one.
            field.setSelectionRange(field.value.length, field.value.length)
          }
        }}
      >
        <OptionList
          // A list that is opened again while it still fades out begins anew.
          key={openings}
          {...props}
          listRef={list}
          firstQuery={begun}
          onPick={pick}
        />
      </PopoverContent>
    </Popover>
  )
}
