import { growingThinking, splitThinking, stripThinking } from '@quendal/rich-content/thinking'
import type { MessageRow, Segment, TurnState } from './state'

type Reader = ReturnType<typeof growingThinking>

/** For each snapshot, the reader that knows the beginning of its text, so that only new text has to be read. */
const readers = new WeakMap<TurnState, Reader>()
const visibleTexts = new WeakMap<TurnState, string>()
const segmentTexts = new WeakMap<Segment, { readonly isStreaming: boolean; readonly visible: string }>()

/** Hands the reader on to a new snapshot. When the text has changed other than by growing, a new reader begins. */
export function keepReader(before: TurnState, now: TurnState, onlyGrew: boolean): void {
  const reader = onlyGrew ? readers.get(before) : undefined
  readers.set(now, reader ?? growingThinking())
}

function cleaned(text: string, isStreaming: boolean): string {
  return isStreaming ? splitThinking(text).visible : stripThinking(text, { cutUnclosed: true })
}

function cleanedSegment(segment: Segment, isStreaming: boolean): string {
  const known = segmentTexts.get(segment)
  if (known?.isStreaming === isStreaming) return known.visible
  const visible = cleaned(segment.text, isStreaming)
  segmentTexts.set(segment, { isStreaming, visible })
  return visible
}

/** The text of a row that is sent block by block. */
const ownText = ({ saved, parts }: MessageRow) =>
  saved
    ? saved.map(({ text }) => text).join('')
    : parts
        .toSorted((one, other) => one.part - other.part)
        .map(({ grown }) => grown)
        .join('')

function piecesOf({ text, rows, status }: TurnState): string[] {
  const isStreaming = status === 'streaming'
  const cuts = [...new Set(rows.map(({ textStart }) => textStart))].sort((one, other) => one - other)
  const piece = (from: number, to: number | undefined) => cleaned(text.slice(from, to), isStreaming)
  return [
    piece(0, cuts[0]),
    ...cuts.flatMap((cut, at) => {
      const own = rows.filter(({ v2, textStart }) => v2 && textStart === cut)
      return own.length > 0 ? own.map(ownText) : [piece(cut, cuts[at + 1])]
    }),
  ]
}

function readVisibleText(turn: TurnState): string {
  const isStreaming = turn.status === 'streaming'
  const segments = turn.segments.filter(({ kind }) => kind === 'answer')
  const reader = isStreaming ? readers.get(turn) : undefined
  const last = turn.rows.some(({ v2 }) => v2)
    ? piecesOf(turn)
    : [reader ? reader(turn.text).visible : cleaned(turn.text, isStreaming)]
  let text = ''
  for (const piece of [...segments.map((segment) => cleanedSegment(segment, isStreaming)), ...last]) {
    const needsBreak = text !== '' && piece !== '' && !/\s/.test(text.slice(-1)) && !/\s/.test(piece.charAt(0))
    text += needsBreak ? `\n\n${piece}` : piece
  }
  return text
}

/** The answer as a person reads it. */
export function turnVisibleText(turn: TurnState): string {
  const text = visibleTexts.get(turn) ?? readVisibleText(turn)
  visibleTexts.set(turn, text)
  return text
}
