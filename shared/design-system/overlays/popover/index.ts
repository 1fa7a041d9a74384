export { InsidePopoverContext, useInsidePopover } from '@quendal/design-system/layers/inside-popover'
export { POPOVER_HOVER_INTENT_MS, PopoverCascade, usePopoverCascadeItem, usePopoverCascadePassBy } from './cascade'
export { POPOVER_PADDING_CLASS, POPOVER_STACK_CLASS, POPOVER_WIDTH_CLASS } from './looks'
export {
  Popover,
  PopoverAnchor,
  PopoverArrow,
  PopoverContent,
  PopoverContentPrimitive,
  type PopoverContentProps,
  PopoverPortal,
  PopoverTrigger,
} from './popover'
