/** Folds and unfolds the branches of a whole canvas. */
export interface FoldControls {
  expandAll(): void
  collapseAll(): void
  /** Shows so many levels, counted from the starts. */
  showLevels(count: number): void
  readonly levelCount: number
  readonly foldedCount: number
  readonly foldableCount: number
}
