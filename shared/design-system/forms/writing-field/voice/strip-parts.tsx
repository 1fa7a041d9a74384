/*
 * Draws the small status strips that say a field is listening or finalizing. Both share one
 * absolutely placed frame, which measures itself against the field and moves aside if something at
 * the field's start stands in its way. It measures after each draw and whenever the field changes
 * size.
 */
import { cn } from '@quendal/design-system/cn'
import { MOTION_PULSE } from '@quendal/design-system/layers/motion'
import { BusyGlyph } from '@quendal/design-system/press/busy-glyph'
import { type ReactNode, useLayoutEffect, useRef } from 'react'

export interface VoiceStripProps {
  /** Places it. */
  className?: string
}

const LEADING = '[data-pro-textarea-leading]'
const GAP_PX = 4

/** Moves the strip past what stands at the field's start, when both are on one line. */
function keepClearOfLeading(strip: HTMLElement): void {
  const start = getComputedStyle(strip).direction === 'rtl' ? 'right' : 'left'
  // Takes back the shift of the last run first. Otherwise the strip would be measured where it was
  // moved to, and would jump back on the next run.
  strip.style[start] = ''
  const parent = strip.offsetParent
  const leading = parent?.querySelector(LEADING)?.getBoundingClientRect()
  // Without a positioned parent, or with nothing of any width at the start, the strip keeps the
  // place its classes give it.
  if (!parent || !leading?.width) return
  const [own, field] = [strip.getBoundingClientRect(), parent.getBoundingClientRect()]
  // They share a line as soon as their heights overlap; edges that merely touch do not count.
  const sharesLine = leading.bottom > own.top && leading.top < own.bottom
  /** Both from the field's start. */
  const [leadingEnd, ownStart] =
    start === 'left'
      ? [leading.right - field.left, own.left - field.left]
      : [field.right - leading.left, field.right - own.right]
  // A leading part that ends at 40.5 with a strip that starts at 12 gives 44.5, rounded up to
  // 45px. A strip that starts at 60 is left alone.
  if (sharesLine && leadingEnd + GAP_PX > ownStart) strip.style[start] = `${Math.ceil(leadingEnd + GAP_PX)}px`
}

function Strip({ kind, className, children }: VoiceStripProps & { kind: string; children: ReactNode }) {
  const ref = useRef<HTMLDivElement>(null)
  // Has no dependency list on purpose of the measure: a new class or new children can move the
  // strip, so it runs after every draw, before the browser paints.
  useLayoutEffect(() => {
    if (ref.current) keepClearOfLeading(ref.current)
  })
  // Covers a field that changes size without the strip being drawn again. The observer is tied to
  // the parent found at mounting and let go at unmounting.
  useLayoutEffect(() => {
    const strip = ref.current
    if (!strip?.offsetParent) return
    const sizes = new ResizeObserver(() => keepClearOfLeading(strip))
    sizes.observe(strip.offsetParent)
    return () => sizes.disconnect()
  }, [])
  return (
    <div
      ref={ref}
      role="status"
      data-voice-strip={kind}
      className={cn('absolute flex items-center gap-1.5 rounded-md px-2 py-1 font-medium text-xs', className)}
    >
      {children}
    </div>
  )
}

export function ListeningStrip({ className }: VoiceStripProps) {
  return (
    <Strip kind="listening" className={cn('text-primary-ink', className)}>
      <span className={cn('size-2 shrink-0 rounded-full bg-primary', MOTION_PULSE)} />
      <span className="truncate">Listening...</span>
    </Strip>
  )
}

export function FinalizingStrip({ className }: VoiceStripProps) {
  return (
    <Strip kind="finalizing" className={cn('bg-info/10 text-info-ink', className)}>
      <BusyGlyph className="size-3 shrink-0" />
      Finalizing...
    </Strip>
  )
}
