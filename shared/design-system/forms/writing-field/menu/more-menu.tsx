import { createDeferredFace, createDeferredLoader } from '@quendal/design-system/deferred-face'
import { type ReactElement, useEffect } from 'react'
import type { FieldMenuPopoverProps } from './field-menu'

const menu = createDeferredFace({
  name: 'field-menu',
  loader: createDeferredLoader(() => import('./field-menu')),
  root: ({ FieldMenuPopover }) => FieldMenuPopover,
  trigger: ({ FieldMenuTrigger }) => FieldMenuTrigger,
  haspopup: 'dialog',
  press: 'click',
})

interface MoreMenuProps extends Omit<FieldMenuPopoverProps, 'children'> {
  trigger: ReactElement
  /** The field is in use, so its menu may be wanted soon. */
  isEngaged: boolean
}

/** The More button, with its menu once that has been wanted. */
export function MoreMenu({ trigger, isEngaged, ...props }: MoreMenuProps) {
  useEffect(() => {
    if (!isEngaged) return
    menu.preload().catch(() => {
      // The button tries again when it is pressed, and tells.
    })
  }, [isEngaged])
  return (
    <menu.Root {...props}>
      <menu.Trigger asChild>{trigger}</menu.Trigger>
    </menu.Root>
  )
}
