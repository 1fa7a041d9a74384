// Take this switch in pages and forms. Its twin in dialogs, panels and blocks is `control-switch`.
import { knownWord, type WordOf } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { useFieldFacts } from '@quendal/design-system/field-facts'
import { Switch as Primitive } from 'radix-ui'
import type { ComponentProps } from 'react'

const SIZES = {
  md: { track: 'h-5 border-transparent', thumb: 'border-transparent' },
  sm: {
    track: 'h-4 border-border data-[state=checked]:enabled:border-primary',
    thumb: 'border-primary group-disabled:border-border',
  },
}

interface SwitchProps extends ComponentProps<typeof Primitive.Root> {
  size?: WordOf<typeof SIZES>
}

export function Switch({ size, className, ...props }: SwitchProps) {
  const look = SIZES[knownWord(SIZES, size) ?? 'md']
  const facts = useFieldFacts(props)
  return (
    <Primitive.Root
      data-slot="switch"
      className={cn(
        'group inline-flex w-9 shrink-0 cursor-pointer items-center rounded-full border-2 outline-ring transition-colors focus-visible:outline-2 focus-visible:outline-offset-2 disabled:cursor-not-allowed disabled:bg-muted data-[state=checked]:enabled:bg-primary data-[state=unchecked]:enabled:bg-input motion-reduce:transition-none',
        look.track,
        className,
      )}
      {...props}
      {...facts}
    >
      <Primitive.Thumb
        data-slot="switch-thumb"
        className={cn(
          'pointer-events-none block size-4 rounded-full border bg-background shadow-xs transition-transform data-[state=checked]:translate-x-4 data-[state=unchecked]:translate-x-0 motion-reduce:transition-none rtl:data-[state=checked]:-translate-x-4',
          look.thumb,
        )}
      />
    </Primitive.Root>
  )
}
Switch.displayName = Primitive.Root.displayName
