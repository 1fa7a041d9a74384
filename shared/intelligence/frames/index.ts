export { applyRunFrame, initialFrameState } from './apply'
export type { FrameResult, RunFrameState, SideEvent } from './state'
