export { checkModelTarget, type ModelTargetCheck, OPERATIONS_BY_LINK_ROUTE } from './model-target'
export { noteStartedHere, startedHere, startedHereTabId } from './started-here'
export { markStopped, wasStopped } from './stopped-runs'
