export {
  BLOCK_DEFERRED_ATTR,
  BLOCK_LOADING_SELECTOR,
  BlockSettleFrame,
  type BlockSettleFrameProps,
} from './block-settle-frame'
export { HELD_PLACE } from './held-place'
export { StagedTurnHold } from './turn-hold'
export { useStagedReveal } from './use-staged-reveal'
