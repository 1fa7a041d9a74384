import type { SourceBlock, SourceIsland } from '../scanner'

export interface SpliceEdit {
  readonly start: number
  readonly end: number
  readonly text: string
  /** The edit means one island, whose exact span it names. */
  readonly island?: unknown
}

export type SpliceErrorCode = 'stale_blocks' | 'out_of_range' | 'misaligned' | 'overlap' | 'island_edit' | 'integrity'

/** Why a text stayed as it was. */
export class SourceSpliceError extends Error {
  override readonly name = 'SourceSpliceError'
  readonly code: SpliceErrorCode

  constructor(code: SpliceErrorCode, message: string) {
    super(message)
    this.code = code
  }
}

/** A cut, or any other stretch of a text. */
export type Span = Pick<SourceBlock, 'start' | 'end'>

/** Replaces whole blocks. The islands inside them must be in the new text too. */
export const blockEdit = ({ start, end }: Span, text: string): SpliceEdit => ({ start, end, text })

export const islandEdit = ({ start, end }: Span, text: string): SpliceEdit => ({ start, end, text, island: true })

export const spanKey = ({ start, end }: Span) => `${start}-${end}`
export const inWords = ({ start, end }: Span) => `[${start}, ${end})`

/** Refuses edits that overlap, or that name no whole cuts. */
export function checkEdits(
  text: string,
  edits: readonly SpliceEdit[],
  blocks: readonly SourceBlock[],
  islands: readonly SourceIsland[],
) {
  const boundaries = new Set([0, text.length, ...blocks.map(({ end }) => end)])
  const islandSpans = new Set(islands.map(spanKey))
  let lastEnd = 0
  for (const edit of edits) {
    const { start, end, island } = edit
    if (start < 0 || end > text.length || start > end) {
      throw new SourceSpliceError('out_of_range', `edit ${inWords(edit)} is outside the text`)
    }
    if (island && !islandSpans.has(spanKey(edit))) {
      throw new SourceSpliceError('misaligned', `islandEdit ${inWords(edit)} does not name an island's exact span`)
    }
    if (!island && !(boundaries.has(start) && boundaries.has(end))) {
      throw new SourceSpliceError('misaligned', `edit ${inWords(edit)} does not start and end on block boundaries`)
    }
    if (start < lastEnd) throw new SourceSpliceError('overlap', `edit ${inWords(edit)} overlaps the previous edit`)
    lastEnd = end
  }
}

export function nameOf({ islandType, meta }: SourceIsland): string {
  const label = meta.tag || meta.name || meta.lang
  return label ? `${islandType} (${label})` : islandType
}
