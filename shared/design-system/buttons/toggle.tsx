import type { WordOf } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { ownValue } from '@quendal/kit/own-value'
import { sharedContext } from '@quendal/kit/shared-context'
import { clsx } from 'clsx'
import { Toggle as Primitive, ToggleGroup as PrimitiveGroup } from 'radix-ui'
import { type ComponentProps, use } from 'react'

/** A finger gets 44 px, also beside a mouse. */
const TOUCH =
  'max-lg:min-w-11 pointer-coarse:min-w-11 max-lg:after:absolute pointer-coarse:after:absolute after:inset-x-0 after:top-1/2 after:h-11 after:-translate-y-1/2'

const BASE = clsx(
  'relative inline-flex items-center justify-center gap-2 rounded-md font-medium text-sm outline-ring transition-colors focus-visible:outline-2 motion-reduce:transition-none',
  'disabled:text-disabled-foreground data-[state=on]:bg-accent data-[state=on]:text-accent-foreground',
  '[&_svg]:pointer-events-none [&_svg]:size-4 [&_svg]:shrink-0',
  TOUCH,
)

const VARIANTS = {
  default: 'bg-transparent enabled:hover:bg-muted',
  outline: 'border border-input bg-transparent shadow-xs enabled:hover:bg-accent enabled:hover:text-accent-foreground',
  switch:
    'border border-input text-muted-foreground data-[state=on]:border-primary data-[state=on]:bg-primary data-[state=on]:text-primary-foreground',
}

const SIZES = { default: 'h-9 min-w-9 px-2', sm: 'h-8 min-w-8 px-1.5', lg: 'h-10 min-w-10 px-2.5' }

interface ToggleLook {
  variant?: WordOf<typeof VARIANTS>
  size?: WordOf<typeof SIZES>
}

/** The classes of a toggle, not yet merged. */
export const toggleVariants = ({ variant, size, className }: ToggleLook & { className?: string } = {}): string =>
  clsx(BASE, ownValue(VARIANTS, variant) ?? VARIANTS.default, ownValue(SIZES, size) ?? SIZES.default, className)

export function Toggle({ variant, size, className, ...props }: ComponentProps<typeof Primitive.Root> & ToggleLook) {
  return <Primitive.Root data-slot="toggle" className={cn(toggleVariants({ variant, size }), className)} {...props} />
}
Toggle.displayName = Primitive.Root.displayName

const GroupLookContext = sharedContext<ToggleLook>('quendal.design-system.toggle-group-look', {})

export function ToggleGroup({
  variant,
  size,
  className,
  ...props
}: ComponentProps<typeof PrimitiveGroup.Root> & ToggleLook) {
  return (
    <GroupLookContext value={{ variant, size }}>
      <PrimitiveGroup.Root
        data-slot="toggle-group"
        className={cn('flex flex-wrap items-center justify-center gap-1', className)}
        {...props}
      />
    </GroupLookContext>
  )
}
ToggleGroup.displayName = PrimitiveGroup.Root.displayName

export function ToggleGroupItem({
  variant,
  size,
  className,
  ...props
}: ComponentProps<typeof PrimitiveGroup.Item> & ToggleLook) {
  const group = use(GroupLookContext)
  const look = { variant: group.variant || variant, size: group.size || size }
  return (
    <PrimitiveGroup.Item data-slot="toggle-group-item" className={cn(toggleVariants(look), className)} {...props} />
  )
}
ToggleGroupItem.displayName = PrimitiveGroup.Item.displayName
