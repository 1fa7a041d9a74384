// The looks of the control family on Radix's tabs, for a page whose panels stand beside their tabs.
import { flag, type Word } from '@quendal/design-system/attributes'
import { isIconOnly } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { useScrollEdgeAttributes } from '@quendal/design-system/scroll-fade/use-scroll-mask-fade'
import { useMergedRefs } from '@quendal/kit/merge-refs'
import { sharedContext } from '@quendal/kit/shared-context'
import { Tabs as Primitive } from 'radix-ui'
import { type ComponentProps, type MouseEvent, use } from 'react'

const VariantContext = sharedContext<string>('@quendal/design-system/tabs-list-variant', 'capsule')

export interface TabsListProps extends ComponentProps<typeof Primitive.List> {
  variant?: Word<'capsule' | 'underline'>
  fill?: boolean
  /** The line under underlined tabs. */
  rule?: boolean
  overflow?: Word<'scroll'>
  inset?: boolean
  /** Keeps room for scroll arrows at both ends. */
  arrowRoom?: boolean
  dense?: boolean
}

export function TabsList({
  variant = 'capsule',
  fill,
  rule = true,
  overflow = 'scroll',
  inset,
  arrowRoom,
  dense,
  className,
  ref,
  ...props
}: TabsListProps) {
  const edges = useScrollEdgeAttributes(overflow)
  const isUnderlined = variant === 'underline'
  return (
    <VariantContext value={variant}>
      <Primitive.List
        ref={useMergedRefs(edges.ref, ref)}
        {...edges.attributes}
        data-orvek-control="tabs"
        data-variant={variant}
        data-fill={flag(fill)}
        data-rule={isUnderlined && !rule ? 'none' : undefined}
        data-overflow={overflow}
        data-inset={flag(isUnderlined && inset)}
        data-dense={flag(isUnderlined && dense)}
        className={cn(
          variant === 'capsule' ? 'orvek-control orvek-control-segmented' : 'orvek-control-tabs',
          arrowRoom && 'px-11 md:px-0',
          className,
        )}
        {...props}
      />
    </VariantContext>
  )
}

export function TabsTrigger({ className, ...props }: ComponentProps<typeof Primitive.Trigger>) {
  const isCapsule = use(VariantContext) === 'capsule'
  return (
    <Primitive.Trigger
      data-icon-only={flag(isCapsule && isIconOnly(props.children))}
      className={cn(isCapsule ? 'orvek-control-segment' : 'orvek-control-tab', className)}
      {...props}
    />
  )
}
// A built page has no names of functions, and callers tell their children apart by this one.
TabsTrigger.displayName = 'TabsTrigger'

export interface TabsPanelProps extends ComponentProps<typeof Primitive.Content> {
  inset?: boolean
  scroll?: boolean
}

export function TabsPanel({ inset, scroll, className, ...props }: TabsPanelProps) {
  return (
    <Primitive.Content
      data-orvek-tab-panel=""
      data-inset={flag(inset)}
      data-scroll={flag(scroll)}
      className={cn('orvek-tab-panel', className)}
      {...props}
    />
  )
}

/** A click handler that also gives the pressed element the keyboard, which WebKit leaves to a press. */
export function focusOnClick<Pressed extends HTMLElement>(
  handler?: (event: MouseEvent<Pressed>) => void,
): (event: MouseEvent<Pressed>) => void {
  return (event) => {
    handler?.(event)
    const pressed = event.currentTarget
    if (event.defaultPrevented || pressed.matches(':disabled') || pressed === document.activeElement) return
    pressed.focus()
  }
}
