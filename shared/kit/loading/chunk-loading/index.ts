export { isOffline } from '../../failures/net-errors/offline'
export { APP_BOOTED_FLAG, isAppBooted, markAppBooted } from './booted'
export { announceChunkLoadRecovered, announceCodeLoadFace, type ChunkLoadEvents } from './events'
export {
  CHUNK_FAILURE_PATTERNS,
  chunkFileOf,
  chunkSourceOf,
  DYNAMIC_IMPORT_FAILURE,
  isChunkLoadError,
  isChunkLoadFailure,
  isOfflineChunkFailure,
  OFFLINE_MARK,
} from './failures'
export { browserOnlyLoader, loadChunk, loadWithRecovery, whenOnline } from './load'
export { reportChunkLoadError, retrySourceNow } from './report'
export {
  CHUNK_RETRY_DELAYS_MS,
  CHUNK_RETRY_GIVE_UP_MS,
  CHUNK_RETRY_MIN_IDLE_MS,
  ONLINE_RETRY_GAP_MS,
} from './retry-times'
export { unloadingSince } from './unloading'
