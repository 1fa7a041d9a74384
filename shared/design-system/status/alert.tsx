/*
 * Draws a message box with the alert role, coloured by variant, and the title and description that
 * go inside it. A variant that is missing or unknown gets the default colours. A destructive alert
 * also places the page's error actions after its children, passing on the facts it was given.
 */
import { knownWord, type WordOf } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { ErrorActions, type ErrorFacts } from '@quendal/design-system/errors'
import { clsx } from 'clsx'
import type { ComponentProps } from 'react'

/**
 * An icon must be a direct child and come before the text, since only the siblings after it are
 * indented. At Tailwind's default spacing the icon spans 16px to 32px from the start edge and the
 * text begins at 44px.
 */
const BASE = clsx(
  'wrap-anywhere relative w-full rounded-lg border px-4 py-3 text-sm',
  '[&>svg]:absolute [&>svg]:start-4 [&>svg]:top-3 [&>svg]:size-4 [&>svg~*]:ps-7',
)

const VARIANTS = {
  default: 'bg-background text-foreground',
  destructive: 'border-destructive/50 bg-destructive/5 text-destructive-ink',
  warning: 'border-warning/50 bg-warning/5 text-warning-ink',
  success: 'border-success/50 bg-success/5 text-success-ink',
  info: 'border-info/50 bg-info/5 text-info-ink',
}

type Look = { variant?: WordOf<typeof VARIANTS>; className?: string }

/** The classes of an alert, not yet merged. */
export const alertVariants = ({ variant, className }: Look = {}): string =>
  clsx(BASE, VARIANTS[knownWord(VARIANTS, variant) ?? 'default'], className)

interface AlertProps extends ComponentProps<'div'> {
  variant?: WordOf<typeof VARIANTS>
  /** What is known of the failure that a destructive alert tells, for the page's own actions. */
  errorFacts?: ErrorFacts
}

/**
 * The remaining props are spread last, so a caller can replace the role or the data attributes.
 * `className` is taken out beforehand, so it joins the classes and does not replace them.
 */
export function Alert({ variant, errorFacts, className, children, ...props }: AlertProps) {
  return (
    <div
      role="alert"
      data-slot="alert"
      data-variant={variant ?? 'default'}
      className={cn(alertVariants({ variant }), className)}
      {...props}
    >
      {children}
      {variant === 'destructive' && <ErrorActions origin="design-system/Alert" {...errorFacts} />}
    </div>
  )
}

export function AlertTitle({ className, children, ...props }: ComponentProps<'h5'>) {
  return (
    <h5 data-slot="alert-title" className={cn('mb-1 font-medium leading-tight tracking-tight', className)} {...props}>
      {children}
    </h5>
  )
}

export function AlertDescription({ className, ...props }: ComponentProps<'div'>) {
  return <div data-slot="alert-description" className={cn('text-sm [&_p]:leading-relaxed', className)} {...props} />
}
