import type { DisplayEntry } from './entries'
import type { FoldStyle } from './fold'
import type { DiffSyntax, SyntaxLines } from './syntax'

/** What the split and the unified list need to know, besides the diff, to draw themselves. */
export interface RowsProps {
  entries: readonly DisplayEntry[]
  foldStyle: FoldStyle
  onOpenFold(from: number): void
  /** The item that the person has just gone to. It is marked for a moment. */
  reached: number | undefined
  /** The item that takes the keyboard. */
  standing: number | undefined
  showNumbers: boolean
  wraps: boolean
  colours: SideColours
}

/** The coloured lines of each side, by its line numbers. */
export interface SideColours {
  removed?: SyntaxLines | null | undefined
  added?: SyntaxLines | null | undefined
  mode?: DiffSyntax['mode']
  /** Code begins at the left, whatever is written in it. */
  direction: 'auto' | 'ltr'
}

export const isWantedEntry =
  ({ reached, standing }: Pick<RowsProps, 'reached' | 'standing'>) =>
  (entry: DisplayEntry) =>
    'item' in entry && (entry.item === reached || entry.item === standing)

/** Marks the row of an item, by which it is found to be scrolled to and to take the keyboard. */
export const itemAttributes = (item: number) => ({ 'data-diff-item': item, tabIndex: -1 })
