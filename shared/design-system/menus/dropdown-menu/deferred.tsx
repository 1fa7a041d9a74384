// A dropdown menu that loads when it is first approached, for places that seldom need one.

import { createDeferredFace, createDeferredLoader } from '@quendal/design-system/deferred-face'
import type { ComponentProps } from 'react'
import type { DropdownMenuTrigger } from '.'
import { useTriggerHandlers } from './use-trigger-handlers'

/**
 * The dynamic import in `loader` is the only link to the menu at run time, since the import of
 * `DropdownMenuTrigger` is for its type and is erased. A plain import of a value from there would
 * load the menu together with this module.
 */
const menu = createDeferredFace({
  name: 'deferred-dropdown-menu',
  loader: createDeferredLoader(() => import('.')),
  root: (module) => module.DropdownMenu,
  trigger: (module) => module.DropdownMenuTrigger,
  haspopup: 'menu',
  // The trigger below brings the menu's own handlers, which tell a finger's scroll from a press.
  press: { pointerDown() {}, keyDown() {} },
})

export const DeferredDropdownMenu = menu.Root

export function DeferredDropdownMenuTrigger({ disabled, ...props }: ComponentProps<typeof DropdownMenuTrigger>) {
  const face = menu.useFace()
  const isResting = !face?.eager
  const handlers = useTriggerHandlers<HTMLButtonElement>(
    {
      open: face?.open ?? false,
      disabled,
      setOpen(open) {
        // The mark is set before the state changes, so that it already stands when the next render
        // begins.
        if (face) face.handoff.current = true
        face?.setOpen(open)
      },
    },
    props,
  )
  // The handlers come last and replace those in `props`, but they were given `props` and call the
  // caller's own first. Once the face is `eager`, spreading `false` adds nothing.
  return <menu.Trigger {...props} disabled={disabled} {...(isResting && handlers)} />
}

/**
 * The first name is that of an export of the menu's index, so a renaming there has to be repeated
 * here.
 */
export const DeferredDropdownMenuContent = menu.Part('DropdownMenuContent', 'DeferredDropdownMenuContent')
export const DeferredDropdownMenuRadioGroup = menu.Part('DropdownMenuRadioGroup', 'DeferredDropdownMenuRadioGroup')
export const DeferredDropdownMenuRadioItem = menu.Part('DropdownMenuRadioItem', 'DeferredDropdownMenuRadioItem')
export const DeferredDropdownMenuItem = menu.Part('DropdownMenuItem', 'DeferredDropdownMenuItem')
export const DeferredDropdownMenuLabel = menu.Part('DropdownMenuLabel', 'DeferredDropdownMenuLabel')
export const DeferredDropdownMenuSeparator = menu.Part('DropdownMenuSeparator', 'DeferredDropdownMenuSeparator')
