import { flag } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { controlValue } from '@quendal/design-system/control-value'
import type { ComponentProps } from 'react'

export interface TextareaProps extends Omit<ComponentProps<'textarea'>, 'value'> {
  value?: ComponentProps<'textarea'>['value'] | null
  mono?: boolean
  invalid?: boolean
}

/** The multi-line text field of the control family. */
export function Textarea({ value, mono, invalid, className, ...props }: TextareaProps) {
  return (
    <textarea
      data-orvek-control="textarea"
      data-mono={flag(mono)}
      aria-invalid={invalid || undefined}
      className={cn('orvek-control orvek-control-field orvek-control-textarea', className)}
      value={controlValue(value)}
      {...props}
    />
  )
}
