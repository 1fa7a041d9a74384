/*
 * Gives the Radix scroll area bars in the design system's look. The viewport is measured through a
 * ref of its own, and becomes a tab stop while it hides something, so that the keyboard can scroll
 * it. Content that fits adds no extra stop.
 */
import { knownWord, type Word } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { useHidesSomething } from '@quendal/design-system/use-hides-something'
import { useMergedRefs } from '@quendal/kit/merge-refs'
import { ScrollArea as Primitive } from 'radix-ui'
import { type ComponentProps, type Ref, useRef } from 'react'

const BARS = { vertical: 'h-full w-2.5', horizontal: 'h-2.5 flex-col' }

export function ScrollBar({
  orientation,
  className,
  ...props
}: Omit<ComponentProps<typeof Primitive.Scrollbar>, 'orientation'> & { orientation?: Word<keyof typeof BARS> }) {
  // The same word goes to Radix and picks the classes, so direction and shape cannot disagree.
  // Without a known word the bar is vertical.
  const known = knownWord(BARS, orientation) ?? 'vertical'
  return (
    <Primitive.Scrollbar
      data-slot="scroll-area-scrollbar"
      orientation={known}
      className={cn('flex touch-none select-none p-px', BARS[known], className)}
      {...props}
    >
      <Primitive.Thumb data-slot="scroll-area-thumb" className="relative flex-1 rounded-full bg-border" />
    </Primitive.Scrollbar>
  )
}
ScrollBar.displayName = Primitive.Scrollbar.displayName

interface ScrollAreaProps extends ComponentProps<typeof Primitive.Root> {
  /**
   * Picks the one bar that is drawn: 'horizontal' replaces the vertical bar and does not add to
   * it.
   */
  orientation?: Word<keyof typeof BARS>
  /** Wide content wraps instead of widening the area. */
  fitWidth?: boolean
  viewportClassName?: string
  viewportRef?: Ref<HTMLDivElement>
  scrollBarClassName?: string
}

/** Scrolls under bars of our own. */
export function ScrollArea(props: ScrollAreaProps) {
  const { orientation, fitWidth, viewportClassName, viewportRef, scrollBarClassName, className, children, ...rest } =
    props
  const viewport = useRef<HTMLDivElement>(null)
  const hidesSomething = useHidesSomething(viewport, 1)
  // The caller's ref is merged with the inner one, as both need the viewport. `useMergedRefs` is a
  // hook although it stands inside the markup, so it must run at every draw, never under a
  // condition. The `fitWidth` classes need their `!` because a style on the element itself
  // outranks an ordinary class.
  return (
    <Primitive.Root data-slot="scroll-area" className={cn('relative overflow-hidden', className)} {...rest}>
      <Primitive.Viewport
        ref={useMergedRefs<HTMLDivElement>(viewport, viewportRef)}
        data-slot="scroll-area-viewport"
        tabIndex={hidesSomething ? 0 : undefined}
        className={cn(
          'size-full max-h-[inherit] rounded-[inherit] outline-ring focus-visible:outline-2 focus-visible:-outline-offset-2',
          // The library lays its content out as a table, by a style of the element.
          fitWidth && '[&>div]:block! [&>div]:min-w-0!',
          viewportClassName,
        )}
      >
        {children}
      </Primitive.Viewport>
      <ScrollBar orientation={orientation} className={scrollBarClassName} />
      <Primitive.Corner />
    </Primitive.Root>
  )
}
ScrollArea.displayName = Primitive.Root.displayName
