import { createDeferredFace, createDeferredLoader } from '@quendal/design-system/deferred-face'
import type { DropdownMenuTrigger } from '@quendal/design-system/dropdown-menu'
import { useTriggerHandlers } from '@quendal/design-system/dropdown-menu/use-trigger-handlers'
import type { ComponentProps } from 'react'
import { createSelect } from './create-select'

const menu = createDeferredFace({
  name: 'deferred-dropdown-menu',
  loader: createDeferredLoader(() => import('@quendal/design-system/dropdown-menu')),
  root: (module) => module.DropdownMenu,
  trigger: (module) => module.DropdownMenuTrigger,
  haspopup: 'menu',
  // The trigger below brings the menu's own handlers, which tell a finger's scroll from a press.
  press: { pointerDown() {}, keyDown() {} },
})

function Trigger({ disabled, ...props }: ComponentProps<typeof DropdownMenuTrigger>) {
  const face = menu.useFace()
  const isResting = !face?.eager
  const handlers = useTriggerHandlers<HTMLButtonElement>(
    {
      open: face?.open ?? false,
      disabled,
      setOpen(open) {
        if (face) face.handoff.current = true
        face?.setOpen(open)
      },
    },
    props,
  )
  return <menu.Trigger {...props} disabled={disabled} {...(isResting && handlers)} />
}

/** A `Select` whose menu loads when it is first approached, for places that seldom need one. */
export const DeferredSelect = /* @__PURE__ */ createSelect({
  Root: menu.Root,
  Trigger,
  Content: menu.Part('DropdownMenuContent', 'DeferredDropdownMenuContent'),
  RadioGroup: menu.Part('DropdownMenuRadioGroup', 'DeferredDropdownMenuRadioGroup'),
  RadioItem: menu.Part('DropdownMenuRadioItem', 'DeferredDropdownMenuRadioItem'),
  Label: menu.Part('DropdownMenuLabel', 'DeferredDropdownMenuLabel'),
  Separator: menu.Part('DropdownMenuSeparator', 'DeferredDropdownMenuSeparator'),
})
