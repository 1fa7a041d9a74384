export { renderMarkdownDiffLines } from './markdown/markdown-lines'
export type { MarkdownDiffLine, MarkdownDiffMode } from './markdown/tinted-characters'
export { type ChangeMoment, ChangeMomentLabel, ChangeMomentLine } from './surface/change-moment'
export { DiffSurface, type DiffSurfaceProps } from './surface/diff-surface'
export type { DiffEngine, ResolvedEngine } from './surface/engine-choice'
export {
  type DiffTheme,
  type HeavyDiffProps,
  type HeavyDiffRenderer,
  setHeavyDiffRenderer,
} from './surface/heavy-renderer'
export { StructuredRawJsonDiff, type StructuredRawJsonDiffProps } from './surface/structured-raw-json-diff'
export { DiffView, type DiffViewProps } from './view/diff-view'
export { InlineTextDiff, type InlineTextDiffProps } from './view/inline-text-diff'
export type { DiffSyntax, SyntaxLines, SyntaxToken } from './view/syntax'
export type { DiffDensity, DiffViewMode } from './view/toolbar'
