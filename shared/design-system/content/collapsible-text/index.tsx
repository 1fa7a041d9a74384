import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { IconButton } from '@quendal/design-system/icon-button'
import { ChevronsDownGlyph, ChevronsUpGlyph, FoldVerticalGlyph, UnfoldVerticalGlyph } from '@quendal/icons/glyphs'
import { type FocusEvent, type KeyboardEvent, type ReactNode, useLayoutEffect, useRef, useState } from 'react'

export interface CollapsibleTextProps {
  children: ReactNode
  expanded: boolean
  onExpandedChange(expanded: boolean): void
  /** How many lines are shown while it is closed. */
  collapsedLines?: number
  className?: string
  expandLabel?: string
  collapseLabel?: string
  /** A button in words, under the text. */
  showLabel?: boolean
}

const NORMAL_LINE_HEIGHT = 1.4
const DEFAULT_LINES = 4

/** The height of so many lines, and of the whole text. */
function measure(text: HTMLElement, lines: number): { closed: number; full: number } {
  const { lineHeight, fontSize } = getComputedStyle(text)
  const line = Number.parseFloat(lineHeight) || NORMAL_LINE_HEIGHT * Number.parseFloat(fontSize)
  return { closed: Math.ceil(line * lines), full: text.scrollHeight }
}

/** A card around the text must not answer to its button. */
const keepKey = (event: KeyboardEvent) => {
  if (event.key === 'Enter' || event.key === ' ') event.stopPropagation()
}

/** A long text that is cut to a few lines until it is opened. Whether it is open is its owner's to hold. */
export function CollapsibleText({
  children,
  expanded,
  onExpandedChange,
  collapsedLines = DEFAULT_LINES,
  className,
  expandLabel = 'Expand text',
  collapseLabel = 'Collapse text',
  showLabel = false,
}: CollapsibleTextProps) {
  const lines = collapsedLines > 0 ? collapsedLines : DEFAULT_LINES
  const text = useRef<HTMLDivElement>(null)
  const [{ closed, full }, setHeights] = useState({ closed: 0, full: 0 })
  useLayoutEffect(() => {
    const element = text.current
    if (!element) return
    const read = () =>
      setHeights((before) => {
        const now = measure(element, lines)
        return now.closed === before.closed && now.full === before.full ? before : now
      })
    read()
    const sizes = new ResizeObserver(read)
    sizes.observe(element)
    return () => sizes.disconnect()
  }, [lines])

  const overflows = full > closed + 1
  const clamped = overflows && !expanded
  const toggle = () => onExpandedChange(clamped)
  const label = clamped ? expandLabel : collapseLabel
  const Glyph = clamped ? ChevronsDownGlyph : ChevronsUpGlyph

  /** Tab leads to links in the hidden part too. */
  function openForFocus({ target, currentTarget }: FocusEvent<HTMLDivElement>): void {
    if (!clamped) return
    const isHidden =
      currentTarget.scrollTop > 0 ||
      target.getBoundingClientRect().bottom > currentTarget.getBoundingClientRect().bottom
    // The browser has scrolled the cut text to it.
    currentTarget.scrollTop = 0
    if (isHidden) onExpandedChange(true)
  }
  return (
    <div className="min-w-0">
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it only hears where the keyboard comes to. */}
      <div
        className={cn(
          overflows && 'overflow-hidden',
          clamped && 'mask-[linear-gradient(#000_55%,transparent)]',
          !showLabel && 'transition-[max-height] duration-300 ease-out motion-reduce:transition-none',
        )}
        style={{ maxHeight: overflows ? (clamped ? closed : full) : undefined }}
        onFocus={openForFocus}
      >
        <div ref={text} className={cn('wrap-anywhere whitespace-pre-wrap', className)}>
          {children}
        </div>
      </div>
      {overflows && (
        // biome-ignore lint/a11y: it only keeps the presses of its button to itself.
        <div
          className={cn(
            !showLabel && 'pointer-events-none relative flex justify-center',
            clamped && !showLabel && '-mt-3.5',
          )}
          onClick={(event) => event.stopPropagation()}
          onKeyDown={keepKey}
        >
          {/* One button for both, so that it keeps the keyboard. */}
          {showLabel ? (
            <button
              type="button"
              aria-expanded={!clamped}
              className="focus-ring mt-1 inline-flex min-h-6 items-center gap-1 rounded-sm font-medium text-footnote text-primary-ink hover:underline"
              onClick={toggle}
            >
              <Glyph aria-hidden className="size-3.5" />
              {label}
            </button>
          ) : (
            <Button
              variant={clamped ? 'outline' : 'quiet'}
              icon={<Glyph />}
              aria-label={label}
              aria-expanded={!clamped}
              className="pointer-events-auto"
              onClick={toggle}
            />
          )}
        </div>
      )}
    </div>
  )
}

interface CollapsibleTextGroupControlsProps {
  onExpandAll(): void
  onCollapseAll(): void
  allExpanded: boolean
  anyExpanded: boolean
  disabled?: boolean
}

/** Opens and closes all the texts of a list. */
export function CollapsibleTextGroupControls({
  onExpandAll,
  onCollapseAll,
  allExpanded,
  anyExpanded,
  disabled = false,
}: CollapsibleTextGroupControlsProps) {
  // Pressing one switches it off, and it must not drop the keyboard.
  const look = (off: boolean) =>
    ({
      'aria-disabled': disabled || off || undefined,
      tooltipSide: 'top',
      className: '[&_svg]:size-4.5 lg:[&_svg]:size-3.5',
    }) as const
  return (
    <span className="inline-flex gap-0.5">
      <IconButton
        icon={UnfoldVerticalGlyph}
        tooltip="Expand all"
        {...look(allExpanded)}
        onClick={() => onExpandAll()}
      />
      <IconButton
        icon={FoldVerticalGlyph}
        tooltip="Collapse all"
        {...look(!anyExpanded)}
        onClick={() => onCollapseAll()}
      />
    </span>
  )
}
