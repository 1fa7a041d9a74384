import type { ReactNode } from 'react'
import { isGiven } from '../children'
import { Dialog, DialogContent, type DialogContentProps, DialogDescription, DialogHeader, DialogTitle } from '../dialog'

export interface DialogFrameProps extends Omit<DialogContentProps, 'title'> {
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
