/*
 * Lays out a vertical strip of icon buttons and lets the arrow keys walk them. The nav alone
 * listens for keys: it looks the buttons up by their data-slot at each key press, so they need not
 * register and may sit at any depth. Their order in the document is the order of the walk. A
 * button takes its accessible name from label, which the tooltip gets as well.
 */
import { cn } from '@quendal/design-system/cn'
import { StatusDot, type StatusTone } from '@quendal/design-system/status-dot'
import { LabelTooltip } from '@quendal/design-system/tooltip'
import type { ComponentProps, CSSProperties, KeyboardEvent, ReactNode } from 'react'

/**
 * Disabled items are left out, since they cannot take focus and the walk would stick at them.
 */
const TARGETS = '[data-slot=app-rail-item]:not(:disabled), [data-slot=app-rail-avatar]'

/** Where a key leads from a place in a list of that length. The ends do not join. */
const STEPS: Readonly<Record<string, (index: number, last: number) => number>> = {
  // With three targets last is 2, so from index 2 the sum 3 is cut back to 2.
  ArrowDown: (index, last) => Math.min(index + 1, last),
  ArrowUp: (index) => Math.max(index - 1, 0),
  Home: () => 0,
  End: (_, last) => last,
}

/**
 * Does nothing for a key without a step, or when the key was pressed on something in the rail that
 * is not a target; the key then keeps its normal effect.
 */
function moveFocus(event: KeyboardEvent<HTMLElement>): void {
  const step = Object.hasOwn(STEPS, event.key) ? STEPS[event.key] : undefined
  const targets = [...event.currentTarget.querySelectorAll<HTMLElement>(TARGETS)]
  const index = targets.indexOf(event.target as HTMLElement)
  if (!step || index < 0) return
  targets[step(index, targets.length - 1)]?.focus()
  // Keeps the page from scrolling on the same key.
  event.preventDefault()
}

/** The strip of area buttons at the side of an application page. */
export function AppRail({ className, style, onKeyDown, ...props }: ComponentProps<'nav'>) {
  // The caller's style is spread after the default, so it can set another --app-rail-width.
  return (
    <nav
      data-slot="app-rail"
      aria-label="Areas"
      className={cn('flex h-full w-(--app-rail-width) shrink-0 flex-col items-center gap-1 py-2', className)}
      style={{ '--app-rail-width': '48px', ...style } as CSSProperties}
      onKeyDown={(event) => {
        // The caller's handler runs first and can stop the walk with preventDefault.
        onKeyDown?.(event)
        if (!event.defaultPrevented) moveFocus(event)
      }}
      {...props}
    />
  )
}

interface AppRailItemProps extends ComponentProps<'button'> {
  icon: ReactNode
  label: string
  shortcut?: string
  active?: boolean
  /** Marks an area that wants the person. */
  attention?: StatusTone
  attentionLabel?: string
}

export function AppRailItem(props: AppRailItemProps) {
  const { icon, label, shortcut, active = false, attention, attentionLabel, className, ...rest } = props
  return (
    <LabelTooltip label={label} shortcut={shortcut} side="right">
      <button
        type="button"
        data-slot="app-rail-item"
        data-active={active}
        aria-label={label}
        aria-current={active ? 'page' : undefined}
        className={cn(
          'relative flex size-8 shrink-0 items-center justify-center rounded-lg text-muted-foreground outline-ring transition-colors focus-visible:outline-2 enabled:hover:bg-accent enabled:hover:text-foreground disabled:text-disabled-foreground data-[active=true]:bg-accent data-[active=true]:text-foreground motion-reduce:transition-none [&>svg]:size-4.5',
          className,
        )}
        {...rest}
      >
        {icon}
        {attention && (
          <StatusDot tone={attention} variant="ring" label={attentionLabel} className="absolute end-0.5 bottom-0.5" />
        )}
      </button>
    </LabelTooltip>
  )
}

interface AppRailAvatarProps extends ComponentProps<'button'> {
  initials?: string
  label: string
}

export function AppRailAvatar({ initials = '', label, className, children, ...props }: AppRailAvatarProps) {
  // Array.from splits by code point, so an emoji is not cut in half; ada gives AD. Empty initials
  // leave no letters, and then no span is drawn.
  const letters = Array.from(initials).slice(0, 2).join('').toUpperCase()
  return (
    <LabelTooltip label={label} side="right">
      <button
        type="button"
        data-slot="app-rail-avatar"
        aria-label={label}
        className={cn(
          'flex size-6 shrink-0 items-center justify-center overflow-hidden rounded-full bg-muted font-semibold text-[0.625rem] text-muted-foreground outline-ring focus-visible:outline-2 focus-visible:outline-offset-1',
          className,
        )}
        {...props}
      >
        {/* Drawn by style: they are no text of the button, which has its own name. */}
        {children ??
          (letters && <span aria-hidden data-initials={letters} className="before:content-[attr(data-initials)]" />)}
      </button>
    </LabelTooltip>
  )
}

/**
 * A group adds no stop of its own: the arrow keys walk through it to the next button.
 */
export function AppRailGroup({ className, ...props }: ComponentProps<'div'>) {
  return <div data-slot="app-rail-group" className={cn('flex flex-col items-center gap-1', className)} {...props} />
}

/** Pushes what follows to the rail's end. */
export function AppRailSpacer({ className, ...props }: ComponentProps<'div'>) {
  // Takes the spare height, which works only as a direct child of a flex column such as the rail.
  return <div data-slot="app-rail-spacer" className={cn('flex-1', className)} {...props} />
}
