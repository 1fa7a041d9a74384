/*
 * Draws the Radix accordion with a size that is set once at the root. The root puts the size into
 * a context, and headings and bodies read their padding from it through one hook, so they take no
 * size of their own. Opening, closing and keyboard handling stay with Radix, which also sets the
 * data-state that turns the chevron.
 */
import { cn } from '@quendal/design-system/cn'
import { ChevronDownGlyph } from '@quendal/icons/glyphs'
import { ownValue } from '@quendal/kit/own-value'
import { sharedContext } from '@quendal/kit/shared-context'
import { Accordion as Primitive } from 'radix-ui'
import { type ComponentProps, type ReactNode, useContext } from 'react'

const SPACINGS = {
  sm: { trigger: 'py-2', content: 'pb-2' },
  md: { trigger: 'p-4', content: 'px-4 pb-4' },
}

type AccordionSize = keyof typeof SPACINGS

const SizeContext = sharedContext<AccordionSize>('quendal.design-system.accordion-size', 'md')

export const useAccordionSize = (): AccordionSize => useContext(SizeContext)

/**
 * A size that the table does not hold falls back to md, so the result is never undefined and its
 * fields can be read at once.
 */
const useSpacing = () => ownValue(SPACINGS, useAccordionSize()) ?? SPACINGS.md

type AccordionProps = ComponentProps<typeof Primitive.Root> & { size?: AccordionSize }

/** Sections that open under their headings, one at a time or several. */
export function Accordion({ size = 'md', ...props }: AccordionProps) {
  return (
    <SizeContext value={size}>
      <Primitive.Root data-slot="accordion" data-size={size} {...props} />
    </SizeContext>
  )
}

export function AccordionItem({ className, ...props }: ComponentProps<typeof Primitive.Item>) {
  return <Primitive.Item data-slot="accordion-item" className={cn('border-b only:border-b-0', className)} {...props} />
}

interface AccordionTriggerProps extends ComponentProps<typeof Primitive.Trigger> {
  /** Stands before the chevron. */
  rightElements?: ReactNode
}

/**
 * rightElements are drawn inside the heading's button: a press on them toggles the section too, so
 * they must not be buttons themselves.
 */
export function AccordionTrigger({ rightElements, className, children, ...props }: AccordionTriggerProps) {
  return (
    <Primitive.Header className="flex w-full">
      <Primitive.Trigger
        data-slot="accordion-trigger"
        className={cn(
          'group wrap-anywhere flex min-w-0 flex-1 items-center justify-between gap-2 rounded-md text-start font-medium text-sm outline-ring transition-colors hover:bg-accent/50 focus-visible:outline-2 disabled:text-disabled-foreground disabled:hover:bg-transparent motion-reduce:transition-none',
          useSpacing().trigger,
          className,
        )}
        {...props}
      >
        {children}
        <span data-slot="accordion-trigger-end" className="flex shrink-0 items-center gap-2">
          {rightElements}
          <ChevronDownGlyph
            aria-hidden
            className="size-4 text-muted-foreground transition-transform duration-200 group-data-[state=open]:rotate-180 motion-reduce:transition-none"
          />
        </span>
      </Primitive.Trigger>
    </Primitive.Header>
  )
}

/**
 * The padding sits on an inner div, because padding on the clipped outer box would still take up
 * height when that box shrinks to nothing. className reaches the outer box only.
 */
export function AccordionContent({ className, children, ...props }: ComponentProps<typeof Primitive.Content>) {
  return (
    <Primitive.Content
      data-slot="accordion-content"
      className={cn('orvek-accordion-content overflow-hidden text-sm', className)}
      {...props}
    >
      <div className={useSpacing().content}>{children}</div>
    </Primitive.Content>
  )
}
