export { type BatchedReader, createBatchedReader } from './batched-reader'
export { readKindComponents, readKindSchemas, readPresentations } from './grouped-reads'
export { hasSession, SESSION_FALLBACK_MS, whenSessionReady } from './session-barrier'
