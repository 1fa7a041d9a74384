import { cn } from '@quendal/design-system/cn'
import { Popover, PopoverAnchor, PopoverContent, type PopoverContentProps } from '@quendal/design-system/popover'
import { isEditableElement } from '@quendal/kit/editable'
import { type MouseEvent, type ReactNode, useMemo } from 'react'

/** In pixels of the window. */
export interface AnchorRect {
  readonly x: number
  readonly y: number
  readonly width: number
  readonly height: number
}

export interface AnchoredToolbarProps extends Pick<PopoverContentProps, 'side' | 'align' | 'className' | 'aria-label'> {
  open: boolean
  onOpenChange?(open: boolean): void
  /** Without it the toolbar is closed. */
  rect: AnchorRect | null | undefined
  /** In pixels, between the rectangle and the toolbar. */
  offset?: number
  children?: ReactNode
}

/** A press on a button leaves the caret where it is, in the text that the toolbar is about. */
function keepCaret(event: MouseEvent): void {
  const field = event.target instanceof Element && event.target.closest('input, select, textarea, [contenteditable]')
  const wantsPress = field && (isEditableElement(field) || field.matches('[type="range"]'))
  if (!wantsPress) event.preventDefault()
}

/** A toolbar beside a place in the page, such as a selected text. The keyboard stays with what the person works on. */
export function AnchoredToolbar({
  open,
  onOpenChange,
  rect,
  side = 'top',
  offset = 8,
  className,
  children,
  ...props
}: AnchoredToolbarProps) {
  const { x = 0, y = 0, width = 0, height = 0 } = rect ?? {}
  const anchor = useMemo(
    () => ({ current: { getBoundingClientRect: () => new DOMRect(x, y, width, height) } }),
    [x, y, width, height],
  )
  const stay = (event: Event) => event.preventDefault()
  return (
    <Popover open={open && Boolean(rect)} onOpenChange={onOpenChange}>
      <PopoverAnchor virtualRef={anchor} />
      <PopoverContent
        role="toolbar"
        data-orvek-anchored-toolbar=""
        side={side}
        sideOffset={offset}
        collisionPadding={8}
        sizing="fit"
        padding="xs"
        animated={false}
        className={cn('max-w-[calc(100vw-1rem)] overflow-visible', className)}
        onOpenAutoFocus={stay}
        onCloseAutoFocus={stay}
        onMouseDown={keepCaret}
        {...props}
      >
        {children}
      </PopoverContent>
    </Popover>
  )
}
