export { createStreamCursor, type StreamCursor } from './cursor'
export {
  doublingDelays,
  FOLLOW_SILENCE_MS,
  type FollowCredential,
  type FollowOptions,
  type FollowOutcome,
  followRunStream,
  REJOIN_DELAYS_MS,
  type RunFollower,
  type StreamPosition,
} from './follow'
export { onPageBack } from './page-signs'
export type { DropInfo, DropReason, OpenStream, StreamSource } from './read-stream'
