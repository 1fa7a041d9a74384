/*
 * Passes on the Radix collapsible and gives its content a class for the opening and closing
 * motion.
 */
import { cn } from '@quendal/design-system/cn'
import { Collapsible as Primitive } from 'radix-ui'
import type { ComponentProps } from 'react'

export const Collapsible = Primitive.Root
export const CollapsibleTrigger = Primitive.Trigger

interface CollapsibleContentProps extends ComponentProps<typeof Primitive.Content> {
  /**
   * When false, the clipping goes too, so content may reach past its box.
   */
  animated?: boolean
}

export function CollapsibleContent({ animated = true, className, ...props }: CollapsibleContentProps) {
  return (
    <Primitive.Content
      data-slot="collapsible-content"
      className={cn(animated && 'orvek-collapsible-content overflow-hidden', className)}
      {...props}
    />
  )
}
