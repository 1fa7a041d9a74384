/*
 * Draws a text in one of two ways, chosen by its length. Up to HIGHLIGHT_MAX_CHARS characters and
 * CODE_LINE_CAP lines it goes whole into one scrolling box; beyond either limit a lazily imported
 * view takes over, with a cut text standing in while that loads or if it is missing. All of them
 * get the same `place` ref: the short box writes it on every scroll and reads it when it mounts,
 * so a swap of views keeps the reader's position. Colours and search marks are added piece by
 * piece, and full runs are not drawn again while a text grows.
 */
import { cn } from '@quendal/design-system/cn'
import { clientLazy } from '@quendal/kit/lazy'
import { wholeStart } from '@quendal/kit/whole-characters'
import { memo, type ReactNode, useLayoutEffect, useMemo, useRef } from 'react'
import { type DrawnCodeProps, type JsonCodeViewProps, type ReadingPlace, readingPlaceOf } from './code-view-props'
import {
  FIND_MARK_COLOR,
  findPattern,
  GrowingColours,
  HIGHLIGHT_MAX_CHARS,
  JSON_TOKEN_COLORS,
  type JsonPiece,
  splitPieceLines,
} from './colours'
import { BEGINNING_CHARS, firstLines, hasLongLine } from './lines'
import { JSON_MONO_CLASS } from './mono'

/** The most lines that the page itself draws. */
export const CODE_LINE_CAP = 1500

/**
 * Cuts by characters first and by lines second, so what reaches ShortCodeView is within both
 * limits and is still coloured.
 */
const FirstLines = (props: DrawnCodeProps) => (
  <ShortCodeView {...props} text={firstLines(wholeStart(props.text, HIGHLIGHT_MAX_CHARS), CODE_LINE_CAP)} />
)

/** Stands until the long view is loaded. Who already reads further down keeps what is there. */
function Beginning(props: DrawnCodeProps) {
  // Somebody scrolled down, or pinned to the end, needs the taller text: with only the beginning,
  // the box could be too short to restore `top`.
  const isAtTop = !props.pinEnd && props.place.current.top === 0
  return <FirstLines {...props} text={isAtTop ? wholeStart(props.text, BEGINNING_CHARS) : props.text} />
}

const LongCodeView = clientLazy(() => import('../code-field/long-code-view'), {
  placeholder: Beginning,
  missing: FirstLines,
})

/** JSON, or any text, as code. A long one is drawn as far as it is in view. */
export function JsonCodeView({ wrap = true, ...props }: JsonCodeViewProps) {
  const { text } = props
  // `isAtEnd` starts as true so that a pinned text goes to its end on the first draw, before any
  // scroll event has measured the box.
  const place = useRef<ReadingPlace>({ isAtEnd: true, top: 0 })
  // Both checks go through the text, so they run again only when it changes. `firstLines` returns
  // a shorter text exactly when there are more lines than the cap.
  const [isLong, mustWrap] = useMemo(
    () => [
      text.length > HIGHLIGHT_MAX_CHARS || firstLines(text, CODE_LINE_CAP).length < text.length,
      hasLongLine(text),
    ],
    [text],
  )
  const View = isLong ? LongCodeView : ShortCodeView
  return <View {...props} place={place} wrap={wrap || mustWrap} />
}

function ShortCodeView({
  text,
  wrap,
  highlight = true,
  find = '',
  lineNumbers = false,
  pinEnd = false,
  className,
  style,
  place,
}: DrawnCodeProps) {
  const box = useRef<HTMLPreElement>(null)
  // The ref object stays the same, so this runs on mount alone. It must come before the next
  // effect, which may then move a pinned box to its end.
  useLayoutEffect(() => {
    if (box.current) box.current.scrollTop = place.current.top
  }, [place])
  // biome-ignore lint/correctness/useExhaustiveDependencies: it scrolls whenever the text has changed.
  useLayoutEffect(() => {
    // `isAtEnd` dates from the last scroll, before the new text made the box taller. Measured now,
    // a large addition would look as if the reader had left the end.
    if (pinEnd && place.current.isAtEnd && box.current) box.current.scrollTop = box.current.scrollHeight
  }, [pinEnd, text])

  const colours = useRef<GrowingColours>(undefined)
  function pieces(): readonly JsonPiece[][] {
    if (!highlight || text.length > HIGHLIGHT_MAX_CHARS) return [[{ text }]]
    // A text that doesn't continue the last one, such as an edited one, needs a new record, since
    // settled pieces are never coloured again.
    if (!colours.current?.canTake(text)) colours.current = new GrowingColours()
    colours.current.take(text)
    return colours.current.runs()
  }

  const pattern = findPattern(find)
  return (
    <pre
      ref={box}
      data-kind-source="explicit"
      data-orvek-json-code=""
      // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard scrolls it.
      tabIndex={0}
      style={style}
      className={cn(
        'overflow-auto bg-background px-3 py-2 text-foreground outline-none focus-visible:ring-2 focus-visible:ring-ring focus-visible:ring-inset',
        JSON_MONO_CLASS,
        wrap ? 'whitespace-pre-wrap [overflow-wrap:anywhere]' : 'whitespace-pre',
        className,
      )}
      onScroll={({ currentTarget }) => {
        place.current = readingPlaceOf(currentTarget)
      }}
    >
      {lineNumbers ? (
        <NumberedLines wrap={wrap} lines={splitPieceLines(pieces().flat())} pattern={pattern} />
      ) : (
        // biome-ignore lint/suspicious/noArrayIndexKey: the pieces have no other identity.
        pieces().map((run, index) => <Pieces key={index} pieces={run} pattern={pattern} />)
      )}
    </pre>
  )
}

interface PiecesProps {
  pieces: readonly JsonPiece[]
  pattern: RegExp | undefined
}

/**
 * A run that is full keeps its array, so comparing identity skips it. The pattern is built anew at
 * each render and is therefore compared by its source; its flags don't vary.
 */
const Pieces = memo(
  ({ pieces, pattern }: PiecesProps) =>
    pieces.map(({ text, kind }, index) => {
      const marked = pattern ? markMatches(text, pattern) : text
      if (!kind) return marked
      return (
        // biome-ignore lint/suspicious/noArrayIndexKey: the pieces have no other identity.
        <span key={index} style={{ color: JSON_TOKEN_COLORS[kind] }}>
          {marked}
        </span>
      )
    }),
  (before, now) => before.pieces === now.pieces && before.pattern?.source === now.pattern?.source,
)

function markMatches(text: string, pattern: RegExp): ReactNode {
  const parts: ReactNode[] = []
  let last = 0
  for (const { 0: found, index } of text.matchAll(pattern)) {
    parts.push(
      text.slice(last, index),
      <mark key={index} data-json-find="" className="text-inherit" style={{ backgroundColor: FIND_MARK_COLOR }}>
        {found}
      </mark>,
    )
    last = index + found.length
  }
  // A match is never empty, so `last` is 0 only if nothing was found. For "Ada, ADA" and "ada" it
  // goes to 3, then to 8, and the rest is an empty string.
  return last === 0 ? text : [...parts, text.slice(last)]
}

/**
 * Fills the text column of an empty line, for which `splitPieceLines` gives no pieces.
 */
const NO_BREAK_SPACE = '\u00a0'

interface NumberedLinesProps {
  lines: readonly JsonPiece[][]
  pattern: RegExp | undefined
  wrap: boolean | undefined
}

function NumberedLines({ lines, pattern, wrap }: NumberedLinesProps) {
  // Unwrapped, a row is as wide as its text. The sticky number can't leave its row, so in a
  // narrower one it would scroll out of view.
  return lines.map((pieces, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: a line is its number.
    <div key={index} className={wrap ? 'flex' : 'flex w-max min-w-full'}>
      <span
        aria-hidden
        className="sticky left-0 w-10 shrink-0 select-none bg-background pe-2 text-end text-muted-foreground tabular-nums"
      >
        {index + 1}
      </span>
      <span className="min-w-0 flex-1">
        {pieces.length === 0 ? NO_BREAK_SPACE : <Pieces pieces={pieces} pattern={pattern} />}
      </span>
    </div>
  ))
}
