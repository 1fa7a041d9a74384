// A card's details: all that there is to read, and every answer as a button.
import { Button } from '@quendal/design-system/control-button'
import { edgeAnswers, edgeOfAnswer } from '@quendal/design-system/deck-rules/answers'
import { warnOfDeck } from '@quendal/design-system/deck-rules/deck-warnings'
import type { Direction } from '@quendal/design-system/deck-rules/directions'
import type { AnswerOption, CardChoice, DeckItem } from '@quendal/design-system/deck-rules/records'
import { Popover, PopoverContent, PopoverTrigger } from '@quendal/design-system/popover'
import { InfoGlyph } from '@quendal/icons/glyphs'
import { isRecord, jsonOf, textOf } from '@quendal/kit/unknown-value'
import { type ReactNode, useLayoutEffect, useRef, useState } from 'react'
import { type Box, overlapArea } from './boxes'
import { AnswerGlyph } from './glyphs'

export interface DetailRow {
  readonly label: string
  readonly value: ReactNode
}

/**
 * The label must hold more than blanks, but the value only has to be present as a key. A row whose
 * value is null passes here and is left out later by DetailRows.
 */
const isDetailRow = (row: unknown): row is DetailRow =>
  isRecord(row) && typeof row.label === 'string' && row.label.trim() !== '' && 'value' in row

/**
 * Checks rows at run time, whatever their declared type. A bad row costs only itself: it is
 * dropped with a warning, and the others keep their order.
 */
export function keepDetailRows(rows: readonly unknown[]): DetailRow[] {
  return rows.filter((row): row is DetailRow => {
    if (isDetailRow(row)) return true
    warnOfDeck(`A details row needs { label, value }; ${jsonOf(row) ?? textOf(row)} is left out.`)
    return false
  })
}

export function DetailRows({ rows }: { rows: readonly DetailRow[] }) {
  // The empty values are spelled out so that 0 still shows; a plain truthiness test would lose it.
  // The label serves as the React key below, so labels within one list need to differ.
  const shown = rows.filter(({ value }) => value != null && value !== false && value !== '')
  if (shown.length === 0) return null
  return (
    <dl className="orvek-sd-detail-rows" data-testid="swipe-deck-detail-rows">
      {shown.map(({ label, value }) => (
        <div key={label} className="orvek-sd-detail-row">
          <dt>{label}</dt>
          <dd>{value}</dd>
        </div>
      ))}
    </dl>
  )
}

const GAP = 8
const MIN_HEIGHT = 96
/**
 * The width that must be free to the right of the card's layer before the panel is placed beside
 * it.
 */
const BESIDE_PX = 320
const DECK_CONTROLS = '.orvek-sd-edge, .orvek-sd-keys button, .orvek-sd-choices'

/** Keeps the panel off the deck's own controls: further out, else no higher than they leave room for. */
function placeDetailsPanel(
  panel: Box,
  controls: readonly Box[],
  viewport: { readonly width: number; readonly height: number },
  side: 'right' | 'bottom',
): { readonly offsetBy: number } | { readonly maxHeight: number } | undefined {
  const covered = controls.filter((control) => overlapArea(panel, control) > 0)
  if (covered.length === 0) return undefined
  if (side === 'right') {
    // Moves the panel past the rightmost covered control. With the panel's left at 500 and the
    // control's right at 560, the shift is 560 - 500 + 8 = 68. If the panel would then come closer
    // than the gap to the window's right edge, the height is tried instead.
    const offsetBy = Math.ceil(Math.max(...covered.map(({ right }) => right)) - panel.left + GAP)
    if (panel.right + offsetBy <= viewport.width - GAP) return { offsetBy }
  }
  // Shortening the panel only helps against controls that begin below its top.
  if (covered.some(({ top }) => top <= panel.top)) return undefined
  // With the panel's top at 200 and the highest covered control at 420, the limit is 420 - 200 - 8
  // = 212. A control at 290 would leave 82, less than MIN_HEIGHT, so no limit is set and the
  // overlap stays.
  const maxHeight = Math.floor(Math.min(...covered.map(({ top }) => top)) - panel.top - GAP)
  return maxHeight >= MIN_HEIGHT ? { maxHeight } : undefined
}

interface DetailsPanelProps {
  item: DeckItem
  section?: ReactNode
  tools?: ReactNode
  label: string
  suggestionLabel: string
  reasonLabel: string
  /**
   * When set, the panel leaves out the kicker, text, reason and fields, and is placed by the
   * card's layer instead of directly under its button.
   */
  clean?: boolean
  open: boolean
  onOpenChange(open: boolean): void
  /**
   * The direction is null for an answer on no edge, and the option is null for an answer without
   * options.
   */
  onAnswer(answer: CardChoice, direction: Direction | null, option: AnswerOption | null): void
}

/**
 * The offset is the distance away from the button, and along is the shift sideways to that; they
 * end up as sideOffset and alignOffset.
 */
interface Placement {
  readonly side: 'bottom' | 'right'
  readonly offset: number
  readonly along: number
}

/** Beside the card where there is room, else below what it says. */
function placeBesideCard(button: Element): Placement {
  const layer = button.closest('.orvek-sd-layer')?.getBoundingClientRect()
  const from = button.getBoundingClientRect()
  if (!layer) return { side: 'bottom', offset: 4, along: 0 }
  // Room is measured from the layer, but the offset from the button. In a window 1280 wide with
  // the layer's right at 900, 380 is free; a button whose right is at 860 then gives 900 - 860 +
  // 12 = 52.
  if (window.innerWidth - layer.right >= BESIDE_PX) {
    return { side: 'right', offset: Math.round(layer.right - from.right + 12), along: 0 }
  }
  // Takes the children of the words block instead of the block itself, so height it has beyond its
  // content does not push the panel down.
  const content = button
    .closest('.orvek-sd-card')
    ?.querySelectorAll('.orvek-sd-words > *, :scope > :not(.orvek-sd-words)')
  // Elements without height are skipped. If nothing is left, the button's own bottom counts as the
  // lowest point.
  const bottoms = [...(content ?? [])]
    .map((element) => element.getBoundingClientRect())
    .flatMap(({ height, bottom }) => (height > 0 ? bottom : []))
  const lowest = Math.max(from.bottom, ...bottoms)
  // The panel's left edge goes 12 px inside the layer: with the layer's left at 100 and the
  // button's at 400, along is -288.
  return {
    side: 'bottom',
    offset: Math.max(4, Math.round(lowest - from.bottom + 12)),
    along: Math.round(layer.left + 12 - from.left),
  }
}

/**
 * Placing takes two passes. The layout effect picks a spot from the button and the card, then the
 * next frame measures the drawn panel and corrects the spot or its size. Answering goes through
 * the caller, which owns the open state.
 */
export function DetailsPanel(props: DetailsPanelProps) {
  const { item, section, tools, clean, open, onOpenChange } = props
  const trigger = useRef<HTMLButtonElement>(null)
  const panel = useRef<HTMLDivElement>(null)
  const [place, setPlace] = useState<Placement>({ side: 'bottom', offset: 4, along: 0 })
  const [fit, setFit] = useState<{ offsetBy?: number; maxHeight?: number }>({})

  useLayoutEffect(() => {
    if (!open || !trigger.current) return
    const button = trigger.current
    const placed = clean ? placeBesideCard(button) : { side: 'bottom' as const, offset: 4, along: 0 }
    setPlace(placed)
    // Clears what the last opening has measured, so that an old shift or height limit does not
    // distort the new measurement.
    setFit({})
    // The panel's box depends on the placement just set, so it is read a frame later, once that
    // has been rendered. If the panel is not there by then, nothing is corrected.
    const frame = requestAnimationFrame(() => {
      const box = panel.current?.getBoundingClientRect()
      if (!box) return
      // The largest offset that still leaves 16 px under the panel. A window of 800, a panel of
      // 400 and a button bottom at 200 give 184; an offset of 250 would run off the window, so it
      // goes back to 4.
      const room = Math.round(window.innerHeight - 16 - box.height - button.getBoundingClientRect().bottom)
      if (clean && placed.side === 'bottom' && placed.offset > room) setPlace({ ...placed, offset: 4 })
      // Searches only the deck this button belongs to, and leaves out matches within the panel,
      // which would otherwise count as covered by it.
      const controls = [...(button.closest('.orvek-sd')?.querySelectorAll(DECK_CONTROLS) ?? [])]
        .filter((control) => !panel.current?.contains(control))
        .map((control) => control.getBoundingClientRect())
      setFit(placeDetailsPanel(box, controls, { width: innerWidth, height: innerHeight }, placed.side) ?? {})
    })
    // Closing or unmounting before the frame runs must not set state from an outdated measurement.
    return () => cancelAnimationFrame(frame)
  }, [open, clean])

  // One that stands on two edges is one answer.
  const choices = [...edgeAnswers(item.answers), ...item.more].filter(
    ({ hidden, id }, at, all) => !hidden && all.findIndex((other) => other.id === id) === at,
  )
  // Looked up among the shown choices, so a hidden suggestion counts as none, and its label is
  // then not drawn even if the item has a suggestedLabel.
  const suggested = choices.find(({ id }) => id === item.suggested)
  const suggestedLabel = item.suggestedLabel ?? suggested?.label

  // Called once for an answer without options, else once for each option. All options of the
  // suggested answer carry the suggested mark.
  const answerButton = (answer: CardChoice, option: AnswerOption | null) => {
    // The list of choices no longer knows the edges, so the edge is looked up again by id.
    const direction = edgeOfAnswer(item.answers, answer.id) ?? null
    return (
      <Button
        key={option?.id ?? answer.id}
        variant={answer === suggested && !clean ? 'primary' : 'outline'}
        data-sd-tone={clean ? answer.tone : undefined}
        data-sd-suggested={answer === suggested ? '' : undefined}
        icon={<AnswerGlyph answer={answer} dir={direction} meaning={clean} />}
        onClick={() => {
          onOpenChange(false)
          props.onAnswer(answer, direction, option)
        }}
      >
        {option?.label ?? answer.label}
      </Button>
    )
  }

  // The shift from the second pass is added to the offset of the first. Without a height limit,
  // maxHeight is undefined and sets nothing inline.
  return (
    <Popover open={open} onOpenChange={onOpenChange}>
      <PopoverTrigger asChild>
        <Button
          ref={trigger}
          variant="quiet"
          icon={<InfoGlyph />}
          className="orvek-sd-hit"
          data-testid="swipe-deck-details"
          data-sd-noswipe=""
          aria-label={props.label}
          pressed={open}
        />
      </PopoverTrigger>
      <PopoverContent
        ref={panel}
        align="start"
        side={place.side}
        sideOffset={place.offset + (fit.offsetBy ?? 0)}
        alignOffset={place.along}
        width="md"
        data-testid="swipe-deck-details-panel"
        className={clean ? 'orvek-sd-details' : undefined}
        style={{ maxHeight: fit.maxHeight, overflowY: 'auto' }}
        aria-label={props.label}
        onOpenAutoFocus={(event) => {
          // Focus starts on the first button marked as suggested. Without one, the event is left
          // alone and the popover's own focus handling applies.
          const button = panel.current?.querySelector<HTMLElement>('[data-sd-suggested]')
          if (!button) return
          event.preventDefault()
          // Without preventScroll, a long panel could open scrolled down to its answers, past the
          // text above them.
          button.focus({ preventScroll: true })
        }}
      >
        <div className="orvek-sd-details-content">
          {!clean && (item.kicker || item.tag) && (
            <p className="orvek-sd-details-kicker">{[item.kicker, item.tag].filter(Boolean).join(' · ')}</p>
          )}
          {!clean && <p className="orvek-sd-details-text">{item.text}</p>}
          {clean && suggested && <DetailRows rows={[{ label: props.suggestionLabel, value: suggestedLabel }]} />}
          {!clean && suggested && (
            <p>
              {props.suggestionLabel}: {suggestedLabel}
            </p>
          )}
          {!clean && item.reason && (
            <p>
              {props.reasonLabel}: {item.reason}
            </p>
          )}
          {!clean && item.fields && <DetailRows rows={item.fields} />}
          {section && <div data-testid="swipe-deck-details-section">{section}</div>}
          {choices.length > 0 ? (
            // biome-ignore lint/a11y/useSemanticElements: a fieldset would bring its own frame and layout.
            <div
              role="group"
              aria-label="Answers"
              className={clean ? 'orvek-sd-details-answers' : 'orvek-sd-details-row'}
            >
              {choices.map((answer) =>
                answer.options ? (
                  // biome-ignore lint/a11y/useSemanticElements: see above.
                  <div key={answer.id} role="group" aria-label={answer.label} data-testid="swipe-deck-details-options">
                    <span className="orvek-sd-label">{answer.label}</span>
                    <div className="orvek-sd-details-row">
                      {answer.options.map((option) => answerButton(answer, option))}
                    </div>
                  </div>
                ) : (
                  answerButton(answer, null)
                ),
              )}
              {tools}
            </div>
          ) : (
            tools && <div className="orvek-sd-details-row">{tools}</div>
          )}
        </div>
      </PopoverContent>
    </Popover>
  )
}
