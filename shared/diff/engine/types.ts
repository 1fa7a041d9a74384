/** A piece of one side of a pair of lines. A list of them holds unchanged pieces and that side's own change alone. */
export interface DiffSegment {
  type: 'unchanged' | 'removed' | 'added'
  value: string
}

/** One side of a row. An empty side has neither a number nor a text. */
export interface DiffCell {
  lineNumber: number | null
  content: string | null
  /** Only on the sides of a modified row whose lines resemble each other. */
  segments?: DiffSegment[]
}

export interface SplitDiffRow {
  type: 'unchanged' | 'removed' | 'added' | 'modified'
  left: DiffCell
  right: DiffCell
}

/** A line of the unified list, where a modified pair stands as its removed line and then its added one. */
export interface InlineDiffLine {
  type: 'unchanged' | 'removed' | 'added'
  content: string
  oldLineNumber: number | null
  newLineNumber: number | null
  segments?: DiffSegment[]
}

export interface DiffStats {
  additions: number
  deletions: number
  modifications: number
  unchanged: number
}

export interface TextDiff {
  inline: InlineDiffLine[]
  rows: SplitDiffRow[]
  stats: DiffStats
  hasChanges: boolean
  whitespaceOnly: boolean
}

/** What the marks inside a pair of lines are made of. */
export type DiffGranularity = 'word' | 'character'

export interface DiffOptions {
  ignoreTrailingWhitespace?: boolean
  /** Pairs changed lines by their likeness, and marks the words in each pair. */
  wordLevel?: boolean
  granularity?: DiffGranularity
  /** The largest table of lines that may be built. */
  maxLcsCells?: number
}
