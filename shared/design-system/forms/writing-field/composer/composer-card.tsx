/*
 * Lays out the message text with its buttons in one of three ways: a row that can stack, a bar
 * below the text, or glass. The field brings the text, sending and dictation; the card itself
 * keeps only whether it is expanded or stacked and how many lines the text has. Text and width
 * changes lead to a new line count, which decides on the expand toggle. In a row, a helper loaded
 * on demand measures the same text and reports through setStacked. The text box keeps one place in
 * the tree across all layouts.
 */
import { flag } from '@quendal/design-system/attributes'
import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { Textarea } from '@quendal/design-system/control-textarea'
import { createDeferredLoader } from '@quendal/design-system/deferred-face/loader'
import { measureTextareaHeight } from '@quendal/design-system/measure-textarea'
import { type CSSProperties, type MouseEvent, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { FocusKeeper } from '../layout/focus-keeper'
import { splitPlacementClasses } from '../layout/placement-classes'
import { useOffsetSize } from '../layout/use-offset-size'
import { VoiceProtectionDialog } from '../menu/dialogs'
import { HostEditor } from '../text/host-editor'
import type { ProTextareaProps } from '../types'
import { useOnDemand } from '../use-on-demand'
import type { WritingField } from '../use-writing-field'
import { DictationButton } from '../voice/dictation-button'
import { AdaptiveComposerRow } from './adaptive-row'
import { ComposerExpandToggle } from './expand-toggle'
import {
  COMPOSER_BAR_CLASS,
  COMPOSER_SEND_CELL_CLASS,
  COMPOSER_TRAIL_CLASS,
  composerExpandedMaxHeight,
  composerFrameClass,
} from './frame'
import { ComposerSendButton } from './send-button'

/** From so many lines on a message can be enlarged. */
const LONG_LINES = 3
const FALLBACK_LINE_PX = 24

const rowLife = createDeferredLoader(() => import('@quendal/design-system/writing-add-ons/compact-chat-row-life'))

/**
 * Takes the padding off the measured height and divides by the line height: 88px with 16px of
 * padding and 24px lines gives 3. A line height of "normal" parses to NaN and uses the fallback.
 */
function linesOf(element: HTMLTextAreaElement): number {
  const { lineHeight, paddingTop, paddingBottom } = getComputedStyle(element)
  const height = measureTextareaHeight(element) - Number.parseFloat(paddingTop) - Number.parseFloat(paddingBottom)
  return Math.max(1, Math.round(height / (Number.parseFloat(lineHeight) || FALLBACK_LINE_PX)))
}

/**
 * Glass wins over the other props. A compact card is a row unless composerUnderRow is set; for
 * other cards composerOneRow alone decides between row and bar.
 */
function layoutOf({ composerCard, composerOneRow, composerUnderRow }: ProTextareaProps): 'row' | 'bar' | 'glass' {
  if (composerCard === 'glass') return 'glass'
  return (composerCard === 'compact' ? !composerUnderRow : composerOneRow) ? 'row' : 'bar'
}

const PRESSABLE = 'button, a, label, input, textarea, select, [tabindex], [contenteditable]'

/** A press on the card's empty room, or beside its buttons, is meant for the text. */
function pressIntoText(event: MouseEvent<HTMLElement>, text: HTMLTextAreaElement | null): void {
  const { currentTarget: card } = event
  const target = event.target as Element
  const isRoom = target === card || target.closest('[data-composer-row]') !== null
  // The nearest pressable element may be an ancestor outside the card, which must not block the
  // press; only one within the card does. If there is none, contains(null) is false and the text
  // gets the focus.
  if (!text || !isRoom || card.contains(target.closest(PRESSABLE))) return
  // Without this, the browser's own handling of the press would move the focus away from the text
  // again.
  event.preventDefault()
  text.focus()
}

/** The card in which a message is written. */
export function ComposerCard({ field, props }: { field: WritingField; props: ProTextareaProps }) {
  const { header, belowText, leading, beforeSubmit, beforeMic, editor, sendButton = true } = props
  const { element, elementProps, elementRef, text, dictation, sending } = field
  const layout = layoutOf(props)
  const isRow = layout === 'row'

  const [isExpanded, setExpanded] = useState(false)
  const [isStacked, setStacked] = useState(false)
  const [lines, setLines] = useState(1)
  // Measures an invisible span that spans the card. Its width is a signal to count lines again and
  // to judge the row anew.
  const { ref: widthProbe, width } = useOffsetSize<HTMLSpanElement>()
  // Set while drawing, so React redraws before showing an expanded card with nothing filled in.
  // The condition is then false, which ends the loop.
  if (isExpanded && !sending.isFilled) setExpanded(false)

  // biome-ignore lint/correctness/useExhaustiveDependencies: the text and the width change what is read from the page.
  useLayoutEffect(() => {
    // An empty text is one line, however its placeholder wraps.
    if (element) setLines(text ? linesOf(element) : 1)
  }, [element, text, width])

  // Both refs are shared with the row helper, which compares the two widths to learn how much room
  // the buttons take.
  const rowRef = useRef<HTMLDivElement>(null)
  const textCellRef = useRef<HTMLDivElement>(null)
  // The helper is wanted only for a row. Until it has loaded, nothing calls setStacked, so the row
  // stays as it is.
  const RowLife = useOnDemand(rowLife, isRow)?.CompactChatRowLife
  const isPill = isRow && !isStacked
  // A pill never takes the expanded height, even if isExpanded is still true.
  const expandedHeight = useExpandedHeight(isExpanded && !isPill)
  // While expanded, the toggle stays even if the text shrinks below three lines, or there would be
  // no button to collapse it with. A host editor gets none.
  const hasToggle = !isPill && !editor && (isExpanded || lines >= LONG_LINES)

  // Placement classes go to the outer card and the remaining ones to the text itself.
  const { placement, own } = splitPlacementClasses(props.className)
  // A row has a floor of 32 as a pill and 64 when stacked: a given 40 stays 40 in the pill but
  // becomes 64 stacked. Other layouts take the prop as it is.
  const minHeight = isRow ? Math.max(props.minHeight ?? 0, isPill ? 32 : 64) : props.minHeight
  // The later spreads override the caller's style, so the expanded height wins. The textarea below
  // also drops autoGrow and maxHeight then, leaving this height in charge.
  const style = {
    ...props.style,
    ...(hasToggle && { '--orvek-composer-text-end': '2.25rem' }),
    ...(expandedHeight !== undefined && { height: expandedHeight, overflowY: 'auto' }),
  } as CSSProperties

  const written = editor ? (
    <HostEditor
      editor={editor}
      field={field}
      className={cn('orvek-composer-text', own)}
      style={{ ...style, minHeight, maxHeight: props.maxHeight }}
      placeholder={props.placeholder}
    />
  ) : (
    <Textarea
      {...elementProps}
      variant="bare"
      hero="chat"
      rows={1}
      autoGrow={expandedHeight === undefined}
      minHeight={minHeight}
      maxHeight={expandedHeight === undefined ? props.maxHeight : undefined}
      className={cn('orvek-composer-text', own)}
      style={style}
      onKeyDown={(event) => field.handleKey(event)}
    />
  )
  const textBox = (
    <div
      data-composer-text=""
      data-composer-pill={flag(isPill)}
      data-long-run={flag(field.hasLongRun)}
      className="relative min-w-0 flex-[1_1_8rem]"
    >
      {written}
      {hasToggle && <ComposerExpandToggle expanded={isExpanded} onToggle={() => setExpanded(!isExpanded)} />}
    </div>
  )

  const lead = isGiven(leading) ? (
    <div data-pro-textarea-leading="" className="flex items-center gap-1">
      {leading}
    </div>
  ) : (
    <span aria-hidden hidden />
  )
  // An empty message still shows the button while dictation is busy or a send is waiting. The slot
  // around it is drawn regardless, so only its content comes and goes.
  const showsSend =
    sendButton &&
    props.onSubmit &&
    (sending.isFilled || props.allowEmptySubmit || dictation.isBusy || sending.isWaiting)
  // Drawn in one place per layout: inside the row, beside the text in glass, or in the bar.
  // Dictation that is already running keeps its button even when the field is disabled.
  const trail = (
    <div className={COMPOSER_TRAIL_CLASS}>
      {isGiven(beforeSubmit) && <div data-pro-textarea-before-submit="">{beforeSubmit}</div>}
      {sendButton && props.onSubmit && (
        <div data-composer-send-slot="" className={COMPOSER_SEND_CELL_CLASS}>
          {showsSend && <ComposerSendButton sending={sending} props={props} textRef={elementRef} />}
        </div>
      )}
      {isGiven(beforeMic) && <div data-pro-textarea-before-mic="">{beforeMic}</div>}
      {dictation.isOffered && (!field.disabled || dictation.isRunning) && (
        <DictationButton quiet dictation={dictation} tabIndex={props.auxiliaryControlsTabIndex} />
      )}
    </div>
  )

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the text inside is what is pressed.
    <div
      data-composer-card=""
      data-orvek-touch-grow={flag(props.touchGrow ?? true)}
      data-writing-field-host={field.hostMark}
      className={cn(composerFrameClass(props.composerCard), placement, props.wrapperClassName)}
      onPointerEnter={() => field.setHovered(true)}
      onPointerLeave={() => field.setHovered(false)}
      onMouseDown={(event) => pressIntoText(event, elementRef.current)}
    >
      {isGiven(header) && (
        <div data-pro-textarea-header="" className="empty:hidden">
          {header}
        </div>
      )}
      {/* In every layout the text stands here, or it would be a new element in the next. */}
      <FocusKeeper
        data-composer-row={flag(layout !== 'bar')}
        data-composer-adaptive={flag(isRow)}
        className={cn('flex min-w-0', layout === 'glass' && 'flex-wrap items-end justify-end gap-1.5')}
      >
        <AdaptiveComposerRow
          flat={!isRow}
          stacked={isStacked}
          rowRef={rowRef}
          textCellRef={textCellRef}
          lead={lead}
          text={textBox}
          trail={trail}
        />
        {layout === 'glass' && isGiven(leading) && lead}
        {layout === 'glass' && trail}
      </FocusKeeper>
      {isGiven(belowText) && (
        <div data-pro-textarea-below-text="" className="empty:hidden">
          {belowText}
        </div>
      )}
      {layout === 'bar' && (
        <FocusKeeper data-composer-row="" className={COMPOSER_BAR_CLASS}>
          {lead}
          {trail}
        </FocusKeeper>
      )}
      {isRow && RowLife && (
        <RowLife
          stacked={isStacked}
          onStackedChange={setStacked}
          rowRef={rowRef}
          textCellRef={textCellRef}
          probe={{ textRef: elementRef, text, width }}
        />
      )}
      {props.cardOverlay}
      {dictation.voice.dialogs}
      <VoiceProtectionDialog voice={dictation.voice} />
      <span ref={widthProbe} data-field-width-probe="" aria-hidden className="invisible absolute inset-x-0 top-0 h-0" />
    </div>
  )
}

/** Nothing while the text has its own height. */
function useExpandedHeight(isExpanded: boolean): number | undefined {
  // Where there is no window, as in server rendering, the height starts at 0.
  const [viewportHeight, setViewportHeight] = useState(() => globalThis.innerHeight ?? 0)
  useEffect(() => {
    if (!isExpanded) return
    const read = () => setViewportHeight(window.innerHeight)
    // Resizes go unheard while collapsed, so the height is read afresh on expanding.
    read()
    window.addEventListener('resize', read)
    return () => window.removeEventListener('resize', read)
  }, [isExpanded])
  return isExpanded ? composerExpandedMaxHeight(viewportHeight) : undefined
}
