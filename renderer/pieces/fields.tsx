import { cn } from '@quendal/design-system/cn'
import type { ComponentProps } from 'react'

const SURFACE =
  'w-full min-w-0 select-text rounded-control border bg-content px-3 text-label shadow-input transition-colors duration-100 placeholder:text-label-tertiary focus:border-tint focus:outline-3 focus:outline-tint/25 focus:outline-offset-0 disabled:text-label-secondary aria-invalid:border-system-red aria-invalid:outline-system-red/25'

const SIZES = { md: 'h-control text-body', lg: 'h-control-lg text-body', xl: 'h-control-xl text-[0.9375rem]' } as const

interface FieldProps {
  invalid?: boolean
  onText?(text: string): void
}

export interface KitInputProps extends Omit<ComponentProps<'input'>, 'size' | 'onChange'>, FieldProps {
  size?: keyof typeof SIZES
}

export function KitInput({ size = 'md', invalid, onText, className, ...props }: KitInputProps) {
  return (
    <input
      data-slot="input"
      aria-invalid={invalid || undefined}
      onChange={(event) => onText?.(event.target.value)}
      className={cn(SURFACE, SIZES[size], className)}
      {...props}
    />
  )
}

export interface KitTextBoxProps extends Omit<ComponentProps<'textarea'>, 'onChange'>, FieldProps {}

export function KitTextBox({ invalid, onText, className, ...props }: KitTextBoxProps) {
  return (
    <textarea
      data-slot="text-box"
      aria-invalid={invalid || undefined}
      onChange={(event) => onText?.(event.target.value)}
      className={cn(SURFACE, 'resize-none py-2.5 text-[0.9375rem]', className)}
      {...props}
    />
  )
}
