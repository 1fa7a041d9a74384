/*
 * Draws a row of tap buttons and a search field in one group, with only one of the two usable at a
 * time: the other is inert. Opening moves the focus into the field; Escape on an empty field or
 * the cross closes the group and returns the focus to the search button, while leaving an empty
 * field closes it without moving the focus. The text belongs to the caller when `value` is given
 * and to `typed` otherwise. The measured width of the buttons goes to the style rules as a custom
 * property.
 */
import { flag, type Word } from '@quendal/design-system/attributes'
import { formatTapShortcut, useTapShortcut } from '@quendal/design-system/input-mode'
import { useOpenState } from '@quendal/design-system/layers/use-open-state'
import { isImeKey } from '@quendal/kit/keys'
import { ownValue } from '@quendal/kit/own-value'
import {
  type CSSProperties,
  type KeyboardEvent,
  type ReactNode,
  useCallback,
  useEffect,
  useId,
  useRef,
  useState,
} from 'react'
import { CROSS, MAGNIFIER } from './buttons/drawings'
import { GroupCapsule } from './buttons/group'
import { TapTargetButtonForGroup } from './buttons/looks'
import { Drawing } from './buttons/pill-parts'
import { type TapSurfaceKind, useTapSurface } from './buttons/surface'

const SHORTCUT_LABELS = { 'mod+k': '⌘K', 'mod+f': '⌘F', '/': '/' }

export interface TapTargetSearchGroupProps {
  /** The group's other buttons. */
  children?: ReactNode
  value?: string
  defaultValue?: string
  onValueChange?(value: string): void
  onSubmit?(value: string): void
  open?: boolean
  defaultOpen?: boolean
  onOpenChange?(open: boolean): void
  placeholder?: string
  searchPosition?: 'start' | 'end'
  /** The width of the open group. "fit" is as wide as its buttons, when that leaves room to type. */
  width?: Word<'fit' | 'sm' | 'md' | 'lg' | 'full'>
  shortcut?: false | keyof typeof SHORTCUT_LABELS
  surface?: TapSurfaceKind
}

/** A group of tap buttons that opens into a search field. */
export function TapTargetSearchGroup(props: TapTargetSearchGroupProps) {
  const { children, placeholder = 'Search', searchPosition = 'end', width = 'fit', shortcut = false } = props
  const surface = useTapSurface(props.surface)
  const [open, setOpen] = useOpenState(props)
  const [typed, setTyped] = useState(props.defaultValue ?? '')
  // An empty string from the caller still counts as given; only a missing value falls back to the
  // typed text.
  const value = props.value ?? typed
  const [buttonsWidth, setButtonsWidth] = useState<number>()
  const fieldId = useId()
  const group = useRef<HTMLDivElement>(null)
  const input = useRef<HTMLInputElement>(null)
  const searchButton = useRef<HTMLElement>(null)

  function setValue(next: string) {
    // With a `value` from the caller, the field changes only once the caller passes the new one
    // back.
    if (props.value === undefined) setTyped(next)
    props.onValueChange?.(next)
  }

  function closeAndReturn() {
    setOpen(false)
    // By then the buttons are no longer inert.
    requestAnimationFrame(() => searchButton.current?.focus())
  }

  function onKeyDown(event: KeyboardEvent) {
    // Enter and Escape also confirm or cancel a composition of an input method, and must not
    // submit or clear then.
    if (isImeKey(event)) return
    if (event.key === 'Enter') props.onSubmit?.(value)
    if (event.key !== 'Escape') return
    event.preventDefault()
    // The first Escape empties the field and leaves it open; the next one, with nothing left to
    // clear, closes the group.
    if (value) setValue('')
    else closeAndReturn()
  }

  function closeWhenLeftEmpty() {
    // While a blur is told, the focus is nowhere.
    setTimeout(() => {
      // The timer runs after this render's values may have gone stale, so openness and text are
      // read from the page instead.
      const isOpen = group.current?.hasAttribute('data-open')
      if (isOpen && !group.current?.contains(document.activeElement) && !input.current?.value) setOpen(false)
    })
  }

  useEffect(() => {
    // The effect runs after the commit that takes `inert` off the field; before it, the field
    // could not take the focus. A group that starts open takes it on mount.
    if (open) input.current?.focus()
  }, [open])

  // The shortcut presses whichever of the two is not inert.
  const shortcutTarget = useCallback(() => (open ? input.current : searchButton.current), [open])
  // `false` becomes `undefined`, so that having no shortcut has one form.
  useTapShortcut(shortcut || undefined, shortcutTarget)

  // React calls the returned function when the row goes. The empty dependency list keeps the
  // callback the same, otherwise each render would disconnect the observer and start a new one.
  const measure = useCallback((row: HTMLDivElement) => {
    const sizes = new ResizeObserver(() => setButtonsWidth(row.offsetWidth))
    sizes.observe(row)
    return () => sizes.disconnect()
  }, [])

  const shortcutLabel = ownValue(SHORTCUT_LABELS, shortcut || undefined)
  // With the shortcut "/" the button is named "Search (/)".
  const name = shortcutLabel ? `${placeholder} (${shortcutLabel})` : placeholder
  const search = (
    <TapTargetButtonForGroup
      ref={searchButton}
      ariaLabel={name}
      tooltip={shortcut ? `${placeholder} (${formatTapShortcut(shortcut)})` : placeholder}
      aria-expanded={open}
      aria-controls={fieldId}
      onClick={() => setOpen(true)}
    >
      {MAGNIFIER}
    </TapTargetButtonForGroup>
  )
  // Until the first measurement the property is left out rather than set to a width of zero.
  const measured = buttonsWidth === undefined ? undefined : { '--orvek-tap-search-buttons-w': `${buttonsWidth}px` }

  return (
    // biome-ignore lint/a11y/useSemanticElements: style rules and the guard know a group as a `div`.
    <div
      ref={group}
      role="search"
      className="orvek-tap-group orvek-tap-search"
      data-open={flag(open)}
      data-width={width}
      data-surface={surface}
      onBlur={closeWhenLeftEmpty}
    >
      <GroupCapsule surface={surface} />
      <div className="orvek-tap-group-row orvek-tap-search-buttons" inert={open} style={measured as CSSProperties}>
        <div ref={measure} className="orvek-tap-search-measure">
          {searchPosition === 'start' && search}
          {children}
          {searchPosition !== 'start' && search}
        </div>
      </div>
      <div id={fieldId} className="orvek-tap-search-field" inert={!open}>
        <Drawing className="orvek-tap-search-glyph">{MAGNIFIER}</Drawing>
        <input
          ref={input}
          type="search"
          className="orvek-tap-search-input"
          value={value}
          placeholder={placeholder}
          aria-label={placeholder}
          autoComplete="off"
          enterKeyHint="search"
          onChange={(event) => setValue(event.target.value)}
          onKeyDown={onKeyDown}
          onClick={(event) => event.currentTarget.focus()}
        />
        <TapTargetButtonForGroup
          ariaLabel="Close search"
          tooltip={false}
          onClick={() => {
            // The cross clears and closes in one press, where Escape takes two while there is
            // text.
            setValue('')
            closeAndReturn()
          }}
        >
          {CROSS}
        </TapTargetButtonForGroup>
      </div>
    </div>
  )
}
