import { createDeferredFace } from './create-face'
import { createDeferredLoader } from './loader'

const face = createDeferredFace({
  name: 'deferred-popover',
  loader: createDeferredLoader(() => import('@quendal/design-system/popover')),
  root: (module) => module.Popover,
  trigger: (module) => module.PopoverTrigger,
  haspopup: 'dialog',
  press: 'click',
})

export const DeferredPopover = face.Root
export const DeferredPopoverTrigger = face.Trigger
export const DeferredPopoverContent = face.Part('PopoverContent', 'DeferredPopoverContent')
export const DeferredPopoverArrow = face.Part('PopoverArrow', 'DeferredPopoverArrow')
