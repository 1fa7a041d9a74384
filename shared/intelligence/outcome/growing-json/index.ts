export { type ExtractionState, type ExtractorOptions, IncrementalJsonExtractor } from './extractor'
export { followLiveResult, type LiveResult, type LiveResultFollower, type LiveRun } from './live-result'
