export { diffText, summarizeDiffStats } from './engine/text-diff'
export { diffTokens, lineSimilarity } from './engine/tokens'
export type {
  DiffCell,
  DiffGranularity,
  DiffOptions,
  DiffSegment,
  DiffStats,
  InlineDiffLine,
  SplitDiffRow,
  TextDiff,
} from './engine/types'
