/*
 * Joins a popover, a filtered command list and a section that creates options into one picker.
 * Typing goes through `changeQuery`, which tells the local state, the server search and the
 * running creation alike; every way of closing ends in `close`, which resets them together.
 * Whether an option matches is decided by `rankOption` both for the list and for Enter, so the two
 * agree, unless a server searches: then its options are taken as they come. The chosen option is
 * found anew from `value` at each render, so the caller owns the choice.
 */
import type { Word } from '@quendal/design-system/attributes'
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
import { useFieldFacts } from '@quendal/design-system/field-facts'
import { MENU_END_MARK_CLASS } from '@quendal/design-system/menu-geometry'
import { Popover, PopoverContent, PopoverTrigger } from '@quendal/design-system/popover'
import { runReported } from '@quendal/design-system/press'
import { SelectChevron, selectTriggerVariants } from '@quendal/design-system/select/trigger'
import { CheckGlyph } from '@quendal/icons/glyphs'
import { isImeKey } from '@quendal/kit/keys'
import { type AriaAttributes, type KeyboardEvent, type ReactElement, type ReactNode, useRef, useState } from 'react'
import { groupOptions, type MatchKey, namesOption, type PickerOption, rankOption, withArticle } from './options'
import {
  CreateSection,
  type CreateSectionProps,
  FooterSection,
  type FooterSectionProps,
  LockedSection,
  type LockedSectionProps,
} from './sections'
import { useCreation } from './use-creation'

export interface CreatablePickerProps extends FooterSectionProps, LockedSectionProps {
  value: string | null | undefined
  options: readonly PickerOption[]
  onSelect: (value: string) => unknown
  onOpen?: () => void
  /** The id of the trigger. */
  id?: string
  placeholder?: string
  /**
   * Without it, the noun is used: "category" gives "Search or add a category…".
   */
  searchPlaceholder?: string
  /** What one option is called. */
  noun: string
  /** Creates an option of that name, and answers its value. */
  onCreate?: (name: string) => Promise<string | null | undefined> | string | null | undefined
  /** For a creation that needs more than a name. The name may be empty. */
  onCreateRequiresMore?: (name: string) => unknown
  disabled?: boolean
  /**
   * Shows "Loading…" in the trigger while no option is chosen. It does not disable anything.
   */
  loading?: boolean
  /**
   * Goes to the popover's content; `triggerClassName` goes to the trigger.
   */
  className?: string
  triggerClassName?: string
  /** Replaces the trigger. */
  trigger?: ReactElement
  /**
   * Stands in the empty list, "No match." by default. During a server's search "Searching" takes
   * its place.
   */
  emptyLabel?: string
  /**
   * Names the trigger and the popover. Both fall back to `placeholder`, and the popover then to
   * `noun`.
   */
  ariaLabel?: string
  /** Stands above the button that creates, while a new name is typed. */
  createExtra?: CreateSectionProps['extra']
  /** Drawn for the chosen option in the trigger. */
  renderSelected?: ReactNode
  size?: Word<'sm' | 'default'>
  /** Long names wrap instead of being cut. */
  fullValues?: boolean
  /**
   * Its presence turns the list's own filter off, so `options` must already be the server's answer
   * to the query.
   */
  serverSearch?: ServerSearch
  /** Makes texts comparable that are written in several ways, such as phone numbers. */
  matchKey?: MatchKey
}

/** Picks one option of a list that the person may extend. */
export function CreatablePicker(props: CreatablePickerProps) {
  const { value, options, noun, onCreateRequiresMore, serverSearch, fullValues = false, lockedNote } = props
  const [open, setOpen] = useState(false)
  const [query, setQuery] = useState('')
  const search = useRef<HTMLInputElement>(null)
  const select = (picked: string) => void runReported(() => props.onSelect(picked))
  // These facts reach only the trigger that is drawn here; a `trigger` from the caller has to
  // bring its own.
  const facts = useFieldFacts({ id: props.id })
  const creation = useCreation(noun, props.onCreate, { select, close })

  // Undefined when `value` is null or no option has it. The trigger then shows its placeholder,
  // and no row has a check mark.
  const chosen = options.find((option) => option.value === value)
  // Only the name is trimmed. The field keeps the text as typed, and the server and the filter get
  // it with its spaces.
  const name = query.trim()
  const listed = serverSearch && name ? options.filter((option) => option.value !== '') : options

  function changeQuery(next: string): void {
    setQuery(next)
    serverSearch?.onQueryChange(next)
    creation.hearQuery(next)
  }

  // Does the whole reset itself, because setting the state of a controlled popover does not call
  // `onOpenChange`. It also clears the server's query directly, as emptying the field from code is
  // no typing and would not pass through `changeQuery`.
  function close(): void {
    setOpen(false)
    setQuery('')
    creation.leave()
    serverSearch?.onOpenChange?.(false)
    serverSearch?.onQueryChange('')
  }

  // Opening leaves the query alone, since `close` has emptied it.
  function changeOpen(next: boolean): void {
    if (!next) close()
    else {
      setOpen(true)
      props.onOpen?.()
      serverSearch?.onOpenChange?.(true)
    }
  }

  // Closes first, so that whatever the action opens does not appear beside an open picker.
  function closeAndRun(action: () => unknown): void {
    close()
    void runReported(action)
  }

  // A locked note wins over both handlers: with it, neither the button nor Enter creates.
  const canCreate = Boolean(props.onCreate || onCreateRequiresMore) && !lockedNote
  // Tells whether Enter belongs to the list. With "Food" and "Rent", "ren" ranks 1 for "Rent" and
  // is left to the list, while "Cars" ranks 0 for both and may be created. A server that is still
  // searching counts as a match, since its answer may yet hold the name.
  const hasMatch = serverSearch
    ? listed.length > 0 || serverSearch.searching
    : options.some(({ label, keywords }) => rankOption(label, query, keywords ? [keywords] : [], props.matchKey) > 0)

  /** Enter on a name that nothing matches can only mean one thing. */
  function createByEnter(event: KeyboardEvent): void {
    // An Enter that confirms an input method's composition, or repeats because the key is held, is
    // not a decision to create.
    if (event.key !== 'Enter' || isImeKey(event) || event.repeat || !name || hasMatch || !canCreate) return
    event.preventDefault()
    create()
  }

  function create(): void {
    // The button is disabled during a creation, but the search field is not, so Enter could get
    // here a second time.
    if (creation.isRunning) return
    // Wins when both handlers are given. The closure holds the name of this render, so the reset
    // in `close` does not empty it.
    if (onCreateRequiresMore) closeAndRun(() => onCreateRequiresMore(name))
    else {
      // The button is off while it creates, and would lose the keyboard.
      search.current?.focus()
      if (name) void creation.start(name)
      else creation.askForName()
    }
  }

  return (
    <Popover open={open} onOpenChange={changeOpen}>
      <PopoverTrigger asChild disabled={props.disabled}>
        {props.trigger ?? drawTrigger(props, chosen, open, facts)}
      </PopoverTrigger>
      {/* In a low window the list gives way, not what stands under it. */}
      <PopoverContent
        aria-label={props.ariaLabel ?? props.placeholder ?? noun}
        sizing="picker"
        align="start"
        padding="none"
        className={cn('flex flex-col', props.className)}
      >
        <Command
          shouldFilter={!serverSearch}
          filter={(label, text, keywords) => rankOption(label, text, keywords, props.matchKey)}
        >
          <CommandInput
            ref={search}
            value={query}
            onValueChange={changeQuery}
            onKeyDown={createByEnter}
            placeholder={props.searchPlaceholder ?? `Search or add ${withArticle(noun)}…`}
          />
          <CommandList>
            {serverSearch && <PickerServerSearch error={serverSearch.error} note={serverSearch.note} />}
            <CommandEmpty>{serverSearch?.searching ? 'Searching' : (props.emptyLabel ?? 'No match.')}</CommandEmpty>
            {groupOptions(listed).map((group) => (
              <CommandGroup key={group.options[0]?.value} heading={group.heading}>
                {group.options.map((option) => (
                  <CommandItem
                    key={option.value}
                    value={option.label}
                    keywords={option.keywords ? [option.keywords] : undefined}
                    aria-current={option === chosen || undefined}
                    onSelect={() => {
                      // Takes the value from the option itself, since the command item goes by its
                      // label.
                      select(option.value)
                      close()
                    }}
                  >
                    <OptionText option={option} wraps={fullValues} />
                    <span data-menu-end-mark="" className={MENU_END_MARK_CLASS}>
                      {option === chosen && <CheckGlyph />}
                    </span>
                  </CommandItem>
                ))}
              </CommandGroup>
            ))}
          </CommandList>
          {canCreate && (
            <CreateSection
              noun={noun}
              newName={name && !namesOption(options, name) ? name : undefined}
              extra={props.createExtra}
              creation={creation}
              onCreate={create}
            />
          )}
          <FooterSection
            footerActions={props.footerActions}
            manageAction={props.manageAction}
            closeAndRun={closeAndRun}
          />
          {lockedNote && (
            <LockedSection lockedNote={lockedNote} lockedAction={props.lockedAction} closeAndRun={closeAndRun} />
          )}
        </Command>
      </PopoverContent>
    </Popover>
  )
}

/**
 * With `wraps`, the hint stands under the label and both may break anywhere; otherwise they share
 * a line and are cut. `min-w-0` lets them shrink below their text's width, without which nothing
 * would be cut.
 */
function OptionText({ option: { render, label, hint }, wraps }: { option: PickerOption; wraps: boolean }) {
  const cut = wraps ? 'wrap-anywhere' : 'truncate'
  return (
    <span className={cn('flex min-w-0 flex-1', wraps ? 'flex-col py-1' : 'items-baseline gap-2')}>
      <span dir="auto" className={cn('min-w-0', cut)}>
        {render ?? label}
      </span>
      {hint && <span className={cn('min-w-0 text-caption-2 text-muted-foreground', cut)}>{hint}</span>}
    </span>
  )
}

/** No component, since the popover lends its own attributes to the element. */
function drawTrigger(
  props: CreatablePickerProps,
  chosen: PickerOption | undefined,
  open: boolean,
  facts: AriaAttributes,
): ReactElement {
  const { placeholder, ariaLabel, loading, renderSelected, size = 'sm', fullValues, triggerClassName } = props
  // With `fullValues` the fixed height becomes a least height: a small trigger goes from `h-8` to
  // `h-auto` with `min-h-8`, and grows with its text.
  const isSmall = size === 'sm'
  return (
    <button
      {...facts}
      id={props.id}
      type="button"
      // It is called by what it picks; as a button's, the choice itself would not be read.
      role="combobox"
      aria-expanded={open}
      aria-label={ariaLabel ?? placeholder}
      className={selectTriggerVariants({
        className: cn(
          isSmall ? 'h-8 text-xs' : 'h-9 text-sm',
          fullValues && ['h-auto min-w-[min(16rem,100%)] whitespace-normal py-1', isSmall ? 'min-h-8' : 'min-h-9'],
          triggerClassName,
        ),
      })}
    >
      <span
        dir={chosen && 'auto'}
        className={cn(
          'min-w-0',
          fullValues ? 'wrap-anywhere overflow-visible! whitespace-normal!' : 'truncate',
          !chosen && 'text-muted-foreground',
        )}
      >
        {chosen ? (renderSelected ?? chosen.render ?? chosen.label) : loading ? 'Loading…' : placeholder}
      </span>
      <SelectChevron size="sm" />
    </button>
  )
}
