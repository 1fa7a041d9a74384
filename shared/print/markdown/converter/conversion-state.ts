import type { Root } from 'hast'
import type { RenderBlock } from '../print-form'
import type { OnNotice } from './markdown-notice'
import { MathList } from './math-list'
import { PlaceholderStore } from './placeholders'

export interface MarkdownToHtmlOptions {
  readonly onNotice?: OnNotice
  /** Prints what the model thought, too. */
  readonly includeThinking?: boolean
  /** Arranges the blocks for pages, not for a place among other things. */
  readonly isForPaper?: boolean
  /** May still change the clean page, and answers for what it adds. */
  readonly lastStep?: (page: Root) => void
  /** Asked for each fence, and for each artifact that holds something. */
  readonly renderBlock?: RenderBlock
}

/** What one conversion shares with those of the artifacts inside it. */
export interface ConversionState {
  readonly options: MarkdownToHtmlOptions
  readonly store: PlaceholderStore
  readonly math: MathList
  readonly counters: {
    /** Flip cards so far. */
    cardIndex: number
    strippedAnnounced: boolean
  }
  /** How many artifacts are around the text. */
  readonly depth: number
}

export const createConversionState = (options: MarkdownToHtmlOptions): ConversionState => ({
  options,
  store: new PlaceholderStore(),
  math: new MathList(),
  counters: { cardIndex: 0, strippedAnnounced: false },
  depth: 0,
})
