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
  beginsFence,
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
  fenceSigns,
  findFenceClose,
  isFenceOpenerLine,
  parseFenceOpener,
} from './fences'
