export { enablePillGuard, findPillViolation, PILL_MAX_WIDTH_PX } from './pill-guard'
export { enableTableActionTextGuard, findTableActionText } from './table-action-text-guard'
