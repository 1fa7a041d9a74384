import { createDeferredFace, createDeferredLoader } from '@quendal/design-system/deferred-face'
import { TapTargetDoneButton, TapTargetMoreButton } from '@quendal/tap-target'
import { useEffect } from 'react'
import type { FieldMenuPopoverProps, FieldMenuRowRecord } from './field-menu'

const menu = createDeferredFace({
  name: 'field-menu',
  loader: createDeferredLoader(() => import('./field-menu')),
  root: ({ FieldMenuPopover }) => FieldMenuPopover,
  trigger: ({ FieldMenuTrigger }) => FieldMenuTrigger,
  haspopup: 'dialog',
  press: 'click',
})

interface MoreMenuProps extends Omit<FieldMenuPopoverProps, 'children' | 'rows'> {
  rows: readonly (FieldMenuRowRecord | false)[]
  /** The field's name in that of the button. */
  label: string | undefined
  tabIndex: number
  /** The button shows that the text was copied. */
  isCopied?: boolean
  /** The field is in use, so its menu may be wanted soon. */
  isEngaged: boolean
}

/** The More button, with its menu once that has been wanted. */
export function MoreMenu({ rows, label, tabIndex, isCopied, isEngaged, ...props }: MoreMenuProps) {
  useEffect(() => {
    if (!isEngaged) return
    menu.preload().catch(() => {
      // The button tries again when it is pressed, and tells.
    })
  }, [isEngaged])
  const look = { variant: 'transparent', tabIndex }
  return (
    <menu.Root {...props} rows={rows.filter((row) => row !== false)}>
      <menu.Trigger asChild>
        {isCopied ? (
          <TapTargetDoneButton
            {...look}
            tone="success"
            ariaLabel={label ? `Copied ${label}` : 'Copied'}
            tooltip="Copied"
          />
        ) : (
          <TapTargetMoreButton
            {...look}
            tone="muted"
            ariaLabel={label ? `More options for ${label}` : 'More options'}
            tooltip="More"
          />
        )}
      </menu.Trigger>
    </menu.Root>
  )
}
