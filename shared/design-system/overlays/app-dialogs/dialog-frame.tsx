import { isGiven } from '@quendal/design-system/children'
import {
  Dialog,
  DialogContent,
  type DialogContentProps,
  DialogDescription,
  DialogHeader,
  DialogTitle,
} from '@quendal/design-system/dialog'
import type { ReactNode } from 'react'

/** For a footer of three long answers: they share one row, and with large text wrap instead of being cut. */
export const LONG_ANSWERS_CLASS = '*:h-auto *:min-h-9 *:whitespace-normal *:px-2.5 *:py-1'

interface DialogFrameProps extends Omit<DialogContentProps, 'title'> {
  open: boolean
  /** Escape, the close button, a press outside. A dialog's own buttons never count as this. */
  onCloseRequest(): void
  title: ReactNode
  icon?: ReactNode
  description?: ReactNode
}

/** What the ready dialogs begin with. */
export function DialogFrame({
  open,
  onCloseRequest,
  title,
  icon,
  description,
  children,
  ...content
}: DialogFrameProps) {
  return (
    <Dialog open={open} onOpenChange={(next) => next || onCloseRequest()}>
      <DialogContent {...content}>
        <DialogHeader>
          <DialogTitle icon={icon}>{title}</DialogTitle>
          {isGiven(description) && <DialogDescription>{description}</DialogDescription>}
        </DialogHeader>
        {children}
      </DialogContent>
    </Dialog>
  )
}
