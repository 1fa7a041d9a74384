/*
 * Draws a Radix switch whose thumb sits in a track of its own. What `useFieldFacts` derives from
 * the props is spread last, so it wins over the same attributes from the caller.
 */
import { cn } from '@quendal/design-system/cn'
import { useFieldFacts } from '@quendal/design-system/field-facts'
import { Switch as Primitive } from 'radix-ui'
import type { ComponentProps } from 'react'

export function Switch({ className, ...props }: ComponentProps<typeof Primitive.Root>) {
  const facts = useFieldFacts(props)
  return (
    <Primitive.Root
      data-orvek-control="switch"
      className={cn('orvek-control orvek-control-switch', className)}
      {...props}
      {...facts}
    >
      <span className="orvek-control-switch-track">
        <Primitive.Thumb className="orvek-control-switch-thumb" />
      </span>
    </Primitive.Root>
  )
}
