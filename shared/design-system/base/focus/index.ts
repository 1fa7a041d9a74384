// `DragCursorMonitor` is imported from `focus/drag-cursor-monitor`: it brings the drag-and-drop kit with it.
export { isFocusReturning, keepFocusMovedElsewhere, markFocusReturning, useFocusReturn } from './focus-return'
export { announceLayerFront, LAYER_FRONT_EVENT, type LayerFrontEvent } from './layer-front'
export { stackedZIndex, useLiftAboveTrigger } from './lift-above-trigger'
export { pressKeepsItsTarget } from './press-guard'
export { latestPress, type RecordedPress } from './press-record'
