import { ErrorActions } from '@quendal/design-system/errors/host-slots'
import { MinusGlyph, PlusGlyph, WrapTextGlyph } from '@quendal/icons/glyphs'
import { formatCount } from '@quendal/kit/format'
import { wholeStart } from '@quendal/kit/whole-characters'
import { memo, type ReactNode, useMemo, useRef, useState } from 'react'
import { bodyStyle, JsonSubbar, SubbarButton, SubbarDivider } from './bars'
import { CODE_LINE_CAP, JsonCodeView } from './code-view'
import type { JsonViewContext } from './context'
import { READ_AT_ONCE_CHARS } from './document'
import { firstLines } from './lines'
import type { OrvekJsonProps } from './props'
import { useLaidOut } from './use-document'
import { JsonViewModes } from './view-modes'

interface CodePaneProps extends Pick<OrvekJsonProps, 'defaultDepth' | 'highlight' | 'find' | 'lineNumbers'> {
  ctx: JsonViewContext
  isShown: boolean
  /** False while a long text is read; its first lines already show. */
  isRead: boolean
  /** A text that still arrives. */
  streamedText: string | undefined
  /** Whether the owner gave a text, which may be no JSON. */
  isText: boolean
  wraps: boolean
  onWrap(wraps: boolean): void
}

/** The code with its bar. Hidden, it gets nothing new until it shows again. */
export const CodePane = memo(JsonCodePane, (before, now) => !before.isShown && !now.isShown)

function JsonCodePane(props: CodePaneProps) {
  const { ctx, isShown, isRead, streamedText, wraps, onWrap } = props
  const { document, hasData, fill, bodyHeight } = ctx
  const [chosenLevel, setLevel] = useState(props.defaultDepth)
  const [showsAll, setShowsAll] = useState(false)

  const depth = hasData ? document.json.depth : 0
  const level = Math.min(chosenLevel ?? depth, depth)
  const isStreaming = streamedText !== undefined
  // What somebody has watched arriving isn't cut when it has arrived.
  if (isStreaming && !showsAll) setShowsAll(true)
  const isLaidOut = useLaidOut(document, level, isShown && hasData)
  const last = useRef<{ readonly document: typeof document; readonly text: string }>(undefined)
  const text = streamedText ?? codeText()
  last.current = { document, text }
  function codeText(): string {
    if (isRead && isLaidOut) return document.layout(level)
    const before = last.current
    // The last layout stands until the next is ready, and so does what has arrived as it was written.
    if (before?.document === document) return before.text
    const hasArrived = before !== undefined && before.text !== '' && document.text.startsWith(before.text)
    return hasArrived ? document.text : document.firstLines(CODE_LINE_CAP)
  }

  const shownText = useMemo(() => (showsAll ? text : firstLines(text, CODE_LINE_CAP)), [showsAll, text])
  const isCut = shownText.length < text.length
  return (
    <div hidden={!isShown} className={fill ? 'flex min-h-0 flex-1 flex-col' : undefined}>
      <JsonSubbar end={<CodeNotes {...props} cut={isCut && <CutNote onShowAll={() => setShowsAll(true)} />} />}>
        <SubbarButton
          title="One line"
          active={depth > 0 && level === 0}
          disabled={depth === 0}
          onClick={() => setLevel(0)}
        >
          Compact
        </SubbarButton>
        <SubbarButton
          title="Every level"
          active={level === depth}
          disabled={depth === 0}
          onClick={() => setLevel(depth)}
        >
          Full
        </SubbarButton>
        <SubbarButton
          aria-label="Wrap long lines"
          title="Wrap long lines"
          active={wraps}
          onClick={() => onWrap(!wraps)}
        >
          <WrapTextGlyph />
        </SubbarButton>
        <SubbarDivider />
        <SubbarButton
          aria-label="Collapse one level"
          title="Collapse one level"
          // Its own press switches it off, and the keyboard stays on it.
          aria-disabled={level === 0}
          onClick={() => setLevel(level - 1)}
        >
          <MinusGlyph />
        </SubbarButton>
        <SubbarButton
          aria-label="Expand one level"
          title="Expand one level"
          aria-disabled={level === depth}
          onClick={() => setLevel(level + 1)}
        >
          <PlusGlyph />
        </SubbarButton>
        {depth > 0 && <span className="whitespace-nowrap px-1 tabular-nums">{`${level} / ${depth} levels`}</span>}
        <JsonViewModes ctx={ctx} />
      </JsonSubbar>
      <JsonCodeView
        text={shownText}
        highlight={props.highlight}
        find={props.find}
        lineNumbers={props.lineNumbers}
        wrap={wraps && (level > 0 || isStreaming || !hasData)}
        pinEnd={isStreaming}
        style={bodyStyle({ fill, maxHeight: bodyHeight })}
        className={fill ? 'min-h-0 flex-1' : undefined}
      />
    </div>
  )
}

/** What is to be known of the text, at the end of the bar. */
function CodeNotes({ ctx, isRead, isText, streamedText, cut }: CodePaneProps & { cut: ReactNode }) {
  const { applyError, changedElsewhere } = ctx.editOptions
  const { fault } = streamedText === undefined && isRead ? ctx.document.json : {}
  // Its lines would be counted anew at each piece.
  const isLongStream = streamedText !== undefined && streamedText.length > READ_AT_ONCE_CHARS
  return (
    <>
      {fault && isText && !ctx.edited && (
        <span className="text-warning-ink" title={fault.message}>
          Not valid JSON
        </span>
      )}
      <SaveNote applyError={applyError} changedElsewhere={changedElsewhere} />
      {cut}
      {isRead && !isLongStream && <span className="truncate">{ctx.metrics}</span>}
    </>
  )
}

const CutNote = ({ onShowAll }: { onShowAll(): void }) => (
  <>
    <span className="whitespace-nowrap">{`first ${formatCount(CODE_LINE_CAP)} lines`}</span>
    <SubbarButton onClick={onShowAll}>Show all</SubbarButton>
  </>
)

/** A server may answer with a whole page. */
const LONGEST_NOTE = 1_000

interface SaveNoteProps {
  applyError?: string
  changedElsewhere: boolean
}

/** Says that a save failed, or else that the saved value is no longer the one that was edited. */
export function SaveNote({ applyError, changedElsewhere }: SaveNoteProps) {
  if (applyError !== undefined) {
    const words = wholeStart(applyError, LONGEST_NOTE)
    return (
      <span className="flex min-w-0 items-center gap-1 text-destructive-ink" data-orvek-json-apply-error="">
        <span className="truncate" title={words}>
          {words}
        </span>
        <ErrorActions message={applyError} />
      </span>
    )
  }
  if (!changedElsewhere) return null
  return (
    <span
      className="whitespace-nowrap text-warning-ink"
      data-orvek-json-changed-elsewhere=""
      title="The saved value changed while you edited. Reset takes it; Apply replaces it."
    >
      Changed elsewhere
    </span>
  )
}
