export { BacktickRunIndex, backtickRunLength, unusedTicks } from './backtick-runs'
export {
  findCodeRanges,
  mapCodeRanges,
  mapInlineCodeSpans,
  openInlineCodeStart,
  type RewriteCode,
} from './code-ranges'
export { type CodeRange, inlineCodeText, type SpanVeto } from './code-spans'
export {
  type FencedCode,
  type FenceLineRole,
  fenceLineRoles,
  splitFencedCode,
} from './fenced-code'
export {
  type FenceClose,
  type FenceLineSource,
  type FenceOpener,
  FenceReader,
  findFenceClose,
  isFenceOpenerLine,
  parseFenceOpener,
} from './fences'
