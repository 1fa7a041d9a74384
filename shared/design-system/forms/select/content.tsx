/*
 * Builds the select's root, portal and panel around one shared `RootContext`. The root is made
 * with that context, `List` reads it and passes it to `useOverlayLayer`, and the portal wrapper at
 * the end gets the same one. The layer gives back the open state, the last props for the panel and
 * a `wrap` that the finished element must go through. Rows come in as children and are put in the
 * viewport, between the two scroll buttons.
 */
import { cn } from '@quendal/design-system/cn'
import { MAX_HEIGHT_EXTENTS, type MaxHeightExtent } from '@quendal/design-system/extents'
import { keepFocusMovedElsewhere } from '@quendal/design-system/focus/focus-return'
import { keepTypedRowInView } from '@quendal/design-system/focus/keep-typed-row'
import { useLiftAboveTrigger } from '@quendal/design-system/focus/lift-above-trigger'
import { useInsidePopover } from '@quendal/design-system/layers/inside-popover'
import { useFrontLayer } from '@quendal/design-system/layers/layer-counts'
import { MOTION_POPPER_AT_REST, POPPER_OFFSET } from '@quendal/design-system/layers/motion'
import { createOverlayRoot, inOverlayPortal, overlayRootContext } from '@quendal/design-system/layers/overlay-root'
import { FLOATING_PANEL_CLASS } from '@quendal/design-system/layers/surfaces'
import { useOverlayLayer } from '@quendal/design-system/layers/use-overlay-layer'
import { MENU_PANEL_SHAPE_CLASS, PICKER_PANEL_WIDTH_CLASS } from '@quendal/design-system/menu-geometry'
import { ChevronDownIcon15, ChevronUpIcon15 } from '@quendal/icons/icons-15'
import { ownValue } from '@quendal/kit/own-value'
import { Select as Primitive } from 'radix-ui'
import { type ComponentProps, use } from 'react'

const SCROLL_BUTTON_CLASS = 'flex cursor-default items-center justify-center py-1 text-muted-foreground'

const RootContext = overlayRootContext('select')

export const Select = createOverlayRoot(RootContext, Primitive.Root)
export const SelectGroup = Primitive.Group
export const SelectValue = Primitive.Value

/**
 * The chevron is written as JSX content, which wins over any `children` in the spread props.
 */
export function SelectScrollUpButton({ className, ...props }: ComponentProps<typeof Primitive.ScrollUpButton>) {
  return (
    <Primitive.ScrollUpButton className={cn(SCROLL_BUTTON_CLASS, className)} {...props}>
      <ChevronUpIcon15 className="size-4" />
    </Primitive.ScrollUpButton>
  )
}

export function SelectScrollDownButton({ className, ...props }: ComponentProps<typeof Primitive.ScrollDownButton>) {
  return (
    <Primitive.ScrollDownButton className={cn(SCROLL_BUTTON_CLASS, className)} {...props}>
      <ChevronDownIcon15 className="size-4" />
    </Primitive.ScrollDownButton>
  )
}

interface ListProps extends ComponentProps<typeof Primitive.Content> {
  /**
   * `true` and `false` decide by themselves; 'outside-popover' gives the motion class unless
   * `useInsidePopover` reports a popover around the list.
   */
  animated?: boolean | 'outside-popover'
  /**
   * An omitted extent, or one that is no own key of the table, falls back to `xl`.
   */
  maxHeight?: MaxHeightExtent
}

/** Also mounted while closed: Radix then reads the chosen item's text from it. */
function List({
  position = 'popper',
  animated = 'outside-popover',
  maxHeight,
  className,
  children,
  ...props
}: ListProps) {
  const insidePopover = useInsidePopover()
  // `ref` and `onCloseAutoFocus` stand after the spread, so the caller's own go through their
  // wrappers and don't replace them.
  const layer = useOverlayLayer(
    use(RootContext),
    {
      ...props,
      ref: useLiftAboveTrigger(props.ref),
      onCloseAutoFocus: keepFocusMovedElsewhere(props.onCloseAutoFocus),
    },
    { anchored: true },
  )
  // Being mounted doesn't mean being open here, so the layer's flag is handed on.
  useFrontLayer(layer.isOpen)
  // The offset and the viewport's limit depend on the popper, which supplies the height variable.
  // With 400px available and a 16px root font, 4.25rem is 68px, so the rows get at most 332px
  // before they scroll.
  const isPopper = position === 'popper'
  // `layer.props` is spread after `props`: where both hold a key, the layer's value wins.
  return layer.wrap(
    <Primitive.Content
      data-menu-width="picker"
      position={position}
      className={cn(
        'relative z-[10001] overflow-hidden',
        FLOATING_PANEL_CLASS,
        ownValue(MAX_HEIGHT_EXTENTS, maxHeight) ?? MAX_HEIGHT_EXTENTS.xl,
        (animated === 'outside-popover' ? !insidePopover : animated) && MOTION_POPPER_AT_REST,
        isPopper && POPPER_OFFSET,
        className,
        MENU_PANEL_SHAPE_CLASS,
        PICKER_PANEL_WIDTH_CLASS.select,
      )}
      {...props}
      {...layer.props}
    >
      <SelectScrollUpButton />
      {/* The panel's own padding, edge and scroll buttons need some of the room too. */}
      <Primitive.Viewport
        ref={keepTypedRowInView}
        className={cn('w-full', isPopper && 'max-h-[calc(var(--radix-popper-available-height)-4.25rem)] min-h-0')}
      >
        {children}
      </Primitive.Viewport>
      <SelectScrollDownButton />
    </Primitive.Content>,
  )
}

export const SelectContent = inOverlayPortal(RootContext, Primitive.Portal, List)
