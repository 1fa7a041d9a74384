export { blockStateHash } from './block-state-hash'
export { type BlockStateRow, getBlockStateDoors } from './doors'
export { type PendingBlockWrites, pendingBlockWrites } from './pending-writes'
export { type StoredBlockState, type StoredBlockStateOptions, useStoredBlockState } from './use-stored-block-state'
