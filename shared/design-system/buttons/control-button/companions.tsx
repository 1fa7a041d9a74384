import { flag } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { TouchBoxScopeContext } from '@quendal/design-system/touch-box'
import type { ComponentProps } from 'react'

export interface ControlRowProps extends ComponentProps<'div'> {
  nowrap?: boolean
  /** The buttons that end a form: they stand at the row's end and have touch boxes. */
  formActions?: boolean
}

export function ControlRow({ nowrap, formActions, className, children, ...props }: ControlRowProps) {
  return (
    <div
      data-orvek-control-row=""
      data-nowrap={flag(nowrap)}
      data-form-actions={flag(formActions)}
      className={cn('orvek-control-row', className)}
      {...props}
    >
      {formActions ? <TouchBoxScopeContext value>{children}</TouchBoxScopeContext> : children}
    </div>
  )
}

export function ControlScope(props: ComponentProps<'div'>) {
  return <div data-orvek-controls="" {...props} />
}

/** Joins the buttons inside it into one. */
export function SplitButton({ className, ...props }: ComponentProps<'div'>) {
  // biome-ignore lint/a11y/useSemanticElements: a fieldset groups the fields of a form, not the halves of a button.
  return <div role="group" data-orvek-control="split" className={cn('orvek-control-split', className)} {...props} />
}
