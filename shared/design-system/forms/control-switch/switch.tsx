import { cn } from '@quendal/design-system/cn'
import { Switch as Primitive } from 'radix-ui'
import type { ComponentProps } from 'react'

export function Switch({ className, ...props }: ComponentProps<typeof Primitive.Root>) {
  return (
    <Primitive.Root
      data-orvek-control="switch"
      className={cn('orvek-control orvek-control-switch', className)}
      {...props}
    >
      <span className="orvek-control-switch-track">
        <Primitive.Thumb className="orvek-control-switch-thumb" />
      </span>
    </Primitive.Root>
  )
}
