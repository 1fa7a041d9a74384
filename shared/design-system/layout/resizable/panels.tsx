/*
 * Wraps the group, panel and separator of react-resizable-panels in the design system's look.
 * Sizes, dragging and keys stay with that library. What a phone shows is not settled here either:
 * the group sets data attributes and a panel may get a class, and it is up to styles to act on
 * them.
 */
import { flag, type WordOf } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { GripVerticalGlyph } from '@quendal/icons/glyphs'
import { ownValue } from '@quendal/kit/own-value'
import { Group, type GroupProps, Panel, type PanelProps, Separator, type SeparatorProps } from 'react-resizable-panels'

/** On a panel that phones do not show. */
export const PHONE_PANE_OFF_CLASS = 'orvek-phone-pane-off'

/** In px; a finger needs more room than a mouse. The separator's own box grabs no more than it covers. */
const GRAB_AREA = { fine: 6, coarse: 44 }

export interface ResizablePanelGroupProps extends GroupProps {
  /** A phone shows those panels alone that are not hidden there, without separators. */
  phoneSinglePane?: boolean | 'always'
  /** A phone shows the panels one above the other. */
  phoneStack?: boolean
}

export function ResizablePanelGroup(props: ResizablePanelGroupProps) {
  const { phoneSinglePane, phoneStack, className, ...rest } = props
  // The caller's props come last, so they can replace the slot name or the grab area. The class
  // name is taken out beforehand and merged, or it would replace the layout classes. The word
  // 'always' bypasses `flag`, so that styles can tell it from a plain true.
  return (
    <Group
      data-slot="resizable-group"
      data-orvek-phone-single-pane={phoneSinglePane === 'always' ? 'always' : flag(phoneSinglePane)}
      data-orvek-phone-stack={flag(phoneStack)}
      className={cn('flex size-full', className)}
      resizeTargetMinimumSize={GRAB_AREA}
      {...rest}
    />
  )
}

export function ResizablePanel({ phoneHidden, className, ...props }: PanelProps & { phoneHidden?: boolean }) {
  return <Panel className={cn(className, phoneHidden && PHONE_PANE_OFF_CLASS)} {...props} />
}

/**
 * Sets the variable from which the separator takes its width, or its height between stacked
 * panels. The class names are written out whole because Tailwind finds them by reading the source
 * text.
 */
const THICKNESSES = {
  xs: '[--handle:2px]',
  sm: '[--handle:4px]',
  md: '[--handle:6px]',
  lg: '[--handle:8px]',
  xl: '[--handle:12px]',
  '2xl': '[--handle:16px]',
  '3xl': '[--handle:24px]',
  '4xl': '[--handle:32px]',
}

export interface ResizableHandleProps extends SeparatorProps {
  /** Shows a grip. */
  withHandle?: boolean
  size?: WordOf<typeof THICKNESSES>
}

export function ResizableHandle({ withHandle, size, className, children, ...props }: ResizableHandleProps) {
  // A separator between panels side by side is itself vertical, so `w-(--handle)` holds. Between
  // stacked panels its orientation is horizontal, and the `aria-` rules swap thickness, cursor and
  // grip. Without a size of its own in the table it is 2px thick.
  return (
    <Separator
      data-slot="resizable-handle"
      className={cn(
        'group/handle relative flex items-center justify-center bg-border outline-none transition-colors duration-100 motion-reduce:transition-none',
        'data-[separator=active]:bg-primary data-[separator=focus]:bg-primary data-[separator=hover]:bg-primary',
        'w-(--handle) cursor-col-resize aria-[orientation=horizontal]:h-(--handle) aria-[orientation=horizontal]:w-auto aria-[orientation=horizontal]:cursor-row-resize',
        ownValue(THICKNESSES, size) ?? THICKNESSES.xs,
        className,
      )}
      {...props}
    >
      {withHandle && (
        <span
          aria-hidden
          className="z-10 flex h-8 w-4 shrink-0 items-center justify-center rounded-sm border bg-background text-muted-foreground group-aria-[orientation=horizontal]/handle:rotate-90"
        >
          <GripVerticalGlyph className="size-3" />
        </span>
      )}
      {children}
    </Separator>
  )
}
