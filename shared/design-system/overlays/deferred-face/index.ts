// `DeferredTooltipBody` is imported from `deferred-face/tooltip-body`: it is what a deferred tooltip loads.
export { createDeferredFace, type DeferredFace, type FaceSpec } from './create-face'
export {
  DeferredPopover,
  DeferredPopoverArrow,
  DeferredPopoverContent,
  DeferredPopoverTrigger,
} from './deferred-popover'
export { createDeferredLoader, type DeferredLoader } from './loader'
