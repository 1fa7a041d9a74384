export { type HeldConnection, whileHeld, withRoom } from './connections'
export { parseRunStreamEnvelope, type RunStreamEnvelope } from './envelope'
export { createNdjsonFramer, type FramerCallbacks, type NdjsonFramer } from './framer'
export { type ReadOptions, readRunStreamEnvelopes } from './reader'
export {
  encodePathSegment,
  type JsonRequest,
  openRunStream,
  postAndOpenStream,
  postForStream,
  type RunStream,
  requestAgentJson,
  type StreamRequest,
} from './request'
