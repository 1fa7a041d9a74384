export { type EscapeLayer, escapeLayerDepth, pushEscapeLayer, useEscapeLayer } from './escape-stack'
export { FloatingLayer } from './floating-layer'
export { InsidePopoverContext, useInsidePopover } from './inside-popover'
export { HoldLatestRef, useLatestRef } from './latest-ref'
export {
  FrontLayerMark,
  floatingLayerZIndex,
  isModalLayerOpen,
  MODAL_LAYER_Z,
  registerModalLayer,
  useFloatingLayerZIndex,
  useFrontLayer,
  useLayersOpenedAbove,
  useModalLayer,
  useModalLayerOpen,
} from './layer-counts'
export {
  CENTERED_DIALOG,
  MOTION_BOTTOM_SHEET,
  MOTION_COPIED_CHECK,
  MOTION_DIALOG,
  MOTION_FLOATING_BAR,
  MOTION_HINT_BEACON,
  MOTION_OVERLAY,
  MOTION_POPPER,
  MOTION_POPPER_AT_REST,
  MOTION_POPPER_STILL,
  MOTION_PULSE,
  MOTION_SHEET,
  MOTION_SHIMMER,
  MOTION_SPIN,
  PANEL_MOTION_CLASS,
  PANEL_MOTION_DURATION_VAR,
  PANEL_MOTION_EASE_VAR,
  POPPER_OFFSET,
} from './motion'
export { FLOATING_LAYER_ATTR, isInsideFloatingLayer, keepFloatingLayersInside } from './outside-presses'
export { type PortalContainer, PortalContainerProvider, usePortalContainer } from './portal-container'
export { announceTopLayerHost, getTopLayerHost, subscribeTopLayerHost } from './top-layer-host'
export { useChosenAtOpening } from './use-chosen-at-opening'
export { useOpenState } from './use-open-state'
