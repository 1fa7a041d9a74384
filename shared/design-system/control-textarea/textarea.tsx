/*
 * Renders a textarea with the control family's classes and attributes, and lets callers pass null
 * as its value.
 */
import type { ComponentProps } from 'react'
import { flag } from '../attributes'
import { cn } from '../cn'
import { controlValue } from '../control-value'

export interface TextareaProps extends Omit<ComponentProps<'textarea'>, 'value'> {
  value?: ComponentProps<'textarea'>['value'] | null
  mono?: boolean
  invalid?: boolean
}

/** The multi-line text field of the control family. */
export function Textarea({ value, mono, invalid, className, ...props }: TextareaProps) {
  // The remaining props are spread last, so an attribute passed by the caller, such as
  // `data-mono`, replaces the one set here.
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
