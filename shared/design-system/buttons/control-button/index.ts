export { Button, type ButtonProps } from './button'
export {
  COLLAPSE_WHEN_NARROW,
  CONTROLS_COLLAPSE_BELOW_REM,
  CONTROLS_CONTAINER_CLASS,
  CONTROLS_CONTAINER_NAME,
} from './collapse'
export { ControlRow, type ControlRowProps, ControlScope, SplitButton } from './companions'
export { RovingGroupContext, type RovingGroupState, useRovingItem } from './roving-item'
