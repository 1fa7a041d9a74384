// What a deck shows when its cards are done, and when it has none.
import { flag } from '@quendal/design-system/attributes'
import type { LateReceipt } from '@quendal/design-system/deck-answers/late-receipts'
import { MediaElement } from '@quendal/design-system/deck-card/media'
import { enterCard } from '@quendal/design-system/deck-hand'
import { answerRecordOf } from '@quendal/design-system/deck-rules/answers'
import { warnOfDeck } from '@quendal/design-system/deck-rules/deck-warnings'
import type { Direction } from '@quendal/design-system/deck-rules/directions'
import type { DeckItem, DeckRules } from '@quendal/design-system/deck-rules/records'
import type { DeckSummary, SummaryEntry } from '@quendal/design-system/deck-rules/summary'
import { type DeckLabels, fillIn } from '@quendal/design-system/deck-rules/texts'
import { TouchBoxScopeContext } from '@quendal/design-system/touch-box'
import { CheckGlyph, PencilGlyph, RotateCcwGlyph, XGlyph } from '@quendal/icons/glyphs'
import { type ReactNode, type RefObject, useLayoutEffect, useRef, useState } from 'react'
import { reviewedAnswer, verdictGroups, verdictKey } from './answer-words'

/**
 * A legend label of 19 characters or more is marked `data-long`; one of exactly 18 is not.
 */
const LONG_LABEL = 18

/**
 * The answer that a review row offers as a direct swap: `id` is handed to `onSwitch`, and `label`
 * is the text of the button.
 */
export interface ReviewSwitch {
  readonly id: string
  readonly label: string
}

/**
 * Serves both the closing screen and the look back, and the presence of `review` decides which.
 * Optional callbacks also shape the rows: without `onAgain` a final answer cannot be pressed, and
 * without `onSwitch` no swap is offered.
 */
interface EndScreenProps {
  result: DeckSummary
  rules: DeckRules
  labels: DeckLabels
  groupLabels?: Readonly<Record<string, string>>
  layerRef: RefObject<HTMLDivElement | null>
  enterFrom: Direction | 'stay' | null
  actions?: ReactNode
  hostActions?: ReactNode
  onChange(item: DeckItem): void
  onAgain?(item: DeckItem): void
  reviewSwitch?(item: DeckItem, answerId: string): ReviewSwitch | null | undefined
  onSwitch?(item: DeckItem, answerId: string): void
  body?: ReactNode
  /** Looks back over the answers. */
  review?: { onBack(): void }
  lateReceipts: ReadonlyMap<string, LateReceipt>
  later: number
  saving: ReadonlySet<string>
}

/** Hands the layer to the deck, and lets it come in. */
function useLayer(layerRef: RefObject<HTMLDivElement | null>, enterFrom: Direction | 'stay' | null) {
  const layer = useRef<HTMLDivElement>(null)
  // Keeps the value of the first render, so a later change of `enterFrom` does not play the
  // entrance again.
  const from = useRef(enterFrom)
  // A layout effect runs before the browser paints, so the deck has its layer and the entrance has
  // begun before the screen is first seen. With 'stay' the layer is handed over but does not move.
  useLayoutEffect(() => {
    layerRef.current = layer.current
    if (from.current !== 'stay') enterCard(layer.current, from.current)
  }, [layerRef])
  return layer
}

/**
 * The ring's `pathLength` of 100 lets the dash be written as a percentage: 3 right of 4 gives "75
 * 100". The check stands only for a full score or a deck without one, and the warning tone needs a
 * score below one half.
 */
function ScoreMark({ ratio, isScored }: { ratio: number; isScored: boolean }) {
  return (
    <svg
      className="orvek-sd-mark"
      viewBox="0 0 72 72"
      aria-hidden="true"
      data-tone={isScored && ratio < 0.5 ? 'warning' : 'success'}
    >
      <circle className="orvek-sd-mark-track" cx="36" cy="36" r="32" />
      <circle
        className="orvek-sd-mark-ring"
        cx="36"
        cy="36"
        r="32"
        pathLength="100"
        strokeDasharray={`${Math.round(ratio * 100)} 100`}
      />
      {(!isScored || ratio === 1) && <path className="orvek-sd-mark-check" d="M23 37.5l9 9 17-19" pathLength="100" />}
    </svg>
  )
}

/**
 * Builds one line of the review from a summary entry. Whether the answer is final, and whether
 * `onAgain` exists, settles its prefix, its icon and whether it can be pressed at all.
 */
function ReviewRow({ entry, ...props }: { entry: SummaryEntry } & EndScreenProps) {
  const { labels, rules, onChange, onAgain, lateReceipts } = props
  const { item, answer, detail, right } = entry
  // A text given with the answer takes the place of the card's own, unless it is blank or not a
  // string.
  const text = typeof detail?.value === 'string' && detail.value.trim() ? detail.value : item.text
  const given = reviewedAnswer(entry, labels)
  // `correct` may be one id, a list or missing, and `flat` makes a list of each. Ids without a
  // record or a label drop out, so the result may be an empty string, which also hides the line
  // below.
  const rightAnswers = [item.correct ?? []]
    .flat()
    .map((id) => answerRecordOf(rules, item, id)?.label)
    .filter(Boolean)
    .join(', ')
  // Compared with `false` itself, because `right` is null for an answer that is not judged, and
  // such a row must not show a correction.
  const showsRight = right === false && rightAnswers
  const isFinal = Boolean(answer?.final)
  const canAgain = isFinal && onAgain !== undefined
  // A final answer is never offered a swap. The host may also return nothing for a card, and then
  // the row has no second button.
  const changed = !isFinal && props.onSwitch && answer ? props.reviewSwitch?.(item, answer.id) : undefined
  const receipt = lateReceipts.get(item.id)
  // A failed receipt shows nothing here. Otherwise its own text wins, and the words for "not saved
  // yet" stand in only when it is slow and has no text.
  const receiptText =
    receipt && receipt.status !== 'failed' && (receipt.text ?? (receipt.slow ? labels.notSavedYet : undefined))
  // Colour and icon alone would not reach a screen reader, so the verdict is also put in words,
  // but only for a judged answer.
  const verdict = right === null ? undefined : right ? labels.right : labels.wrong
  // Tells a screen reader what pressing the row does. A final answer that cannot be given again
  // has no prefix, as its row is no button.
  const prefix = canAgain ? labels.answerAgain : isFinal ? undefined : labels.change

  // What only a screen reader needs stands between the visible words, so that both tell the same.
  const content = (
    <>
      {prefix && <span className="orvek-sd-sr">{prefix}: </span>}
      {!text.trim() && item.media !== undefined && <MediaElement media={item.media} size="small" />}
      <span className="orvek-sd-review-text">
        {item.kicker && <span className="orvek-sd-label">{item.kicker}</span>}
        {text.trim() && <span className="orvek-sd-review-item">{text}</span>}
      </span>
      <span className="orvek-sd-sr">. </span>
      <span
        className="orvek-sd-review-answer"
        data-tone={right === null ? answer?.tone : right ? 'success' : 'destructive'}
      >
        {right === true && <CheckGlyph aria-hidden />}
        {right === false && <XGlyph aria-hidden />}
        {given}
        {verdict && <span className="orvek-sd-sr">, {verdict}</span>}
      </span>
      {showsRight && (
        <span className="orvek-sd-review-right">
          <span className="orvek-sd-sr">. </span>
          {labels.rightAnswer}: {rightAnswers}
        </span>
      )}
      {receiptText && (
        <span className="orvek-sd-review-receipt" data-testid="swipe-deck-review-receipt">
          {receiptText}
        </span>
      )}
      {canAgain && (
        <span className="orvek-sd-review-again" data-testid="swipe-deck-review-again" aria-hidden>
          <RotateCcwGlyph />
          {labels.answerAgain}
        </span>
      )}
      {!isFinal && <PencilGlyph className="orvek-sd-review-change" aria-hidden />}
    </>
  )
  // A row that cannot be pressed is a plain `div`, so it takes no place in the tab order. The swap
  // button stands beside the row and not within it, because HTML does not allow a button inside a
  // button.
  return (
    <li data-switch={flag(changed)}>
      {isFinal && !canAgain ? (
        <div className="orvek-sd-review-row" data-final="">
          {content}
        </div>
      ) : (
        <button
          type="button"
          className="orvek-sd-review-row"
          data-final={flag(isFinal)}
          onClick={() => (canAgain ? onAgain?.(item) : onChange(item))}
        >
          {content}
        </button>
      )}
      {changed && (
        <button
          type="button"
          className="orvek-sd-review-switch"
          data-testid="swipe-deck-review-switch"
          onClick={() => props.onSwitch?.(item, changed.id)}
        >
          {changed.label}
        </button>
      )}
    </li>
  )
}

/** How many cards were answered with "later". */
const laterAnswers = ({ entries }: DeckSummary): number =>
  entries.filter(({ shown, answer }) => shown && answer?.id === 'later').length

/**
 * Answers still being saved and those put off do not count as answered. With 10 cards, 7 answers,
 * 1 other answer saving and 2 put off, the line says 4 of 10, 2 for later, 6 still waiting and 1
 * saving. Parts that do not apply are false and get filtered out before the joining.
 */
function subLine({ result, labels, later, saving }: EndScreenProps): string {
  const savingCount = result.entries.filter(({ answer, item }) => answer && saving.has(item.id)).length
  const answered = result.answered - savingCount - laterAnswers(result)
  // The larger of the two counts and not their sum, as the same card may be in both.
  const lateCount = Math.max(later, laterAnswers(result))
  return [
    fillIn(labels.answeredOf, { answered, total: result.total }),
    lateCount > 0 && fillIn(labels.forLater, { n: lateCount }),
    lateCount > 0 && labels.stillWaiting && fillIn(labels.stillWaiting, { n: result.total - answered }),
    savingCount > 0 && fillIn(labels.stillSaving, { n: savingCount }),
  ]
    .filter(Boolean)
    .join(' · ')
}

/** High actions scroll with the rest, so that the answers keep their room. They only go back at another width. */
function useActionsPlace(layer: RefObject<HTMLElement | null>, hasHostActions: boolean) {
  // `hostOut` takes the host's actions out of the row and into the scrolling part. `inFlow` does
  // the same with the whole block of actions.
  const [place, setPlace] = useState({ inFlow: false, hostOut: false })
  useLayoutEffect(() => {
    const element = layer.current
    if (!element) return
    // No real width is -1, so the first measurement counts as a new width and starts from nothing
    // held over.
    let width = -1
    const measure = () => {
      const actions = element.querySelector<HTMLElement>('.orvek-sd-end-actions')
      // A layer without height, such as a hidden one, or one without actions tells nothing, so the
      // last place and width stay as they are.
      if (element.clientHeight === 0 || !actions) return
      // Actions may take up to a third of the layer: in one 600 px high, 200 px still fits and 201
      // px is too much.
      const limit = element.clientHeight / 3
      // Zero once the host's actions have left the row. While they are in it, their height is
      // taken off below to see whether the rest would fit alone.
      const host = actions.querySelector<HTMLElement>('.orvek-sd-end-host')?.offsetHeight ?? 0
      const isNewWidth = element.clientWidth !== width
      width = element.clientWidth
      // Moving something out shrinks the row, which would then seem to fit and call it back, to
      // and fro. So at an unchanged width a move out is kept. For example, with a limit of 200, a
      // row of 260 that holds 120 of the host's sends the host out; the remaining 140 fits and
      // stays fixed.
      setPlace((before) => {
        const hostOut = (hasHostActions && actions.offsetHeight > limit) || (!isNewWidth && before.hostOut)
        const inFlow = actions.offsetHeight - host > limit || (!isNewWidth && before.inFlow)
        // Handing back the same object lets React skip a render when nothing has moved.
        return hostOut === before.hostOut && inFlow === before.inFlow ? before : { inFlow, hostOut }
      })
    }
    measure()
    // Watches the layer and not the actions, so moving the actions does not by itself set off a
    // new measurement.
    const observer = new ResizeObserver(measure)
    observer.observe(element)
    return () => observer.disconnect()
  }, [layer, hasHostActions])
  return place
}

/**
 * Draws the end of the deck and, with `review`, the look back over the answers. The look back
 * drops the score mark, picks, body and host actions, and keeps the legend, the filter and the
 * rows.
 */
export function DeckEndScreen(props: EndScreenProps) {
  const { result, labels, groupLabels, actions, hostActions, review, later, body } = props
  const layer = useLayer(props.layerRef, props.enterFrom)
  const [filter, setFilter] = useState<string>()
  const { inFlow, hostOut } = useActionsPlace(layer, Boolean(hostActions))

  const { score } = result
  // The first pick becomes the headline with its group above it, and the others follow as lines of
  // their own. Without picks `firstPick` is undefined.
  const [firstPick, ...picks] = Object.entries(result.picks)
  const groups = verdictGroups(result, labels)
  const isGraded = score !== null && groups.some(({ key }) => key === 'right' || key === 'wrong')
  // Without a score, or with no graded cards, the ring is full. The check on `graded` also keeps 0
  // / 0 from giving NaN.
  const ratio = score && score.graded > 0 ? score.right / score.graded : 1
  const scoreText = score && `${score.right} / ${score.graded}`
  const hasLater = later > 0 || laterAnswers(result) > 0
  const groupLabel = (group: string) => groupLabels?.[group] ?? group
  // The base for the list and for the "show all" count. Cards without an answer never get a row.
  const answered = result.entries.filter(({ answer }) => answer)
  // The filter holds the key of a legend group, and pressing that chip again sets it back to
  // undefined, which shows all.
  const listed =
    filter === undefined ? answered : answered.filter((entry) => verdictKey(result, entry, labels) === filter)

  const kicker = review ? undefined : firstPick ? groupLabel(firstPick[0]) : score ? labels.score : undefined
  // The first that exists wins: the review's title, the first pick, the score, then words for a
  // deck with or without cards left for later. When a pick takes the headline, the score moves to
  // a line below.
  const hero = review
    ? labels.answered
    : (firstPick?.[1].text ?? scoreText ?? (hasLater ? labels.doneForNow : labels.allDone))

  // One node with two possible places, the row of actions or the scrolling part. Both places test
  // `hostOut`, so it is never drawn twice.
  const host = hostActions && (
    <div className="orvek-sd-end-host" data-testid="swipe-deck-end-host" data-sd-in-row={flag(!hostOut)}>
      {hostActions}
    </div>
  )
  // Falsy when nothing would stand in it, which spares an empty bar. That includes the case where
  // the host's actions were the only ones and have moved out.
  const actionsBlock = (review || actions || (hostActions && !hostOut)) && (
    <div className="orvek-sd-end-actions" data-sd-flow={flag(inFlow)}>
      {review ? (
        // biome-ignore lint/a11y/noAutofocus: the person has just asked for this screen.
        <button type="button" className="orvek-sd-review-back" autoFocus onClick={review.onBack}>
          {labels.backToCards}
        </button>
      ) : (
        <TouchBoxScopeContext value>
          {actions}
          {!hostOut && host}
        </TouchBoxScopeContext>
      )}
    </div>
  )

  // The block of actions goes either at the end of the scrolling part or after it, by `inFlow`.
  // The layer's `tabIndex` of -1 lets code give it focus without adding a stop for the Tab key.
  return (
    <div ref={layer} className="orvek-sd-layer orvek-sd-endlayer" tabIndex={-1}>
      <div className="orvek-sd-end-scroll" data-testid="swipe-deck-end-scroll">
        <div className="orvek-sd-end" data-graded={flag(isGraded)} data-review={flag(review)}>
          <div className="orvek-sd-end-head">
            {!review && <ScoreMark ratio={ratio} isScored={score !== null} />}
            {kicker && <p className="orvek-sd-kicker">{kicker}</p>}
            <h2 className="orvek-sd-end-hero">{hero}</h2>
            <p className="orvek-sd-end-sub">{subLine(props)}</p>
          </div>
          {!review && score && firstPick && (
            <div className="orvek-sd-endline">
              <span className="orvek-sd-label">{labels.score}</span>
              <span className="orvek-sd-value">{scoreText}</span>
            </div>
          )}
          {!review &&
            picks.map(([group, item]) => (
              <div key={group} className="orvek-sd-endline">
                <span className="orvek-sd-label">{groupLabel(group)}</span>
                <span className="orvek-sd-value">{item.text}</span>
              </div>
            ))}
          {(groups.length > 0 || later > 0) && (
            <>
              <div className="orvek-sd-split" aria-hidden>
                {groups.map(({ key, tone, count }) => (
                  <span key={key} data-tone={tone} style={{ flexGrow: count }} />
                ))}
                {later > 0 && <span data-tone="warning" data-later="" style={{ flexGrow: later }} />}
              </div>
              {/* biome-ignore lint/a11y/useSemanticElements: a fieldset would bring its own frame and layout. */}
              <div className="orvek-sd-legend" role="group" aria-label={labels.filterAnswers}>
                {groups.length > 1 && (
                  <button
                    type="button"
                    className="orvek-sd-legend-chip"
                    aria-label={`${labels.showAll} ${answered.length}`}
                    aria-pressed={filter === undefined}
                    onClick={() => setFilter(undefined)}
                  >
                    {labels.showAll} <b>{answered.length}</b>
                  </button>
                )}
                {groups.map(({ key, label, tone, count }) => (
                  <button
                    key={key}
                    type="button"
                    className="orvek-sd-legend-chip"
                    data-tone={tone}
                    data-long={flag(label.length > LONG_LABEL)}
                    title={label}
                    aria-label={`${label} ${count}`}
                    aria-pressed={filter === key}
                    onClick={() => setFilter(filter === key ? undefined : key)}
                  >
                    <span>{label}</span> <b>{count}</b>
                  </button>
                ))}
                {later > 0 && (
                  <span className="orvek-sd-legend-chip" data-tone="warning" data-testid="swipe-deck-later-count">
                    {labels.leftForLater} <b>{later}</b>
                  </span>
                )}
              </div>
            </>
          )}
          {!review && body && (
            <div className="orvek-sd-end-body" data-testid="swipe-deck-end-body">
              {body}
            </div>
          )}
          {!review && hostOut && host}
          {listed.length > 0 && (
            <ul className="orvek-sd-review" aria-label={labels.yourAnswers}>
              {listed.map((entry) => (
                <ReviewRow key={entry.item.id} entry={entry} {...props} />
              ))}
            </ul>
          )}
          {inFlow && actionsBlock}
        </div>
      </div>
      {!inFlow && actionsBlock}
    </div>
  )
}

/**
 * What a caller may say about an empty deck. All of it is optional here, while the screen below
 * insists on a title, so that must be settled before it is drawn.
 */
export interface EmptyWords {
  readonly title?: string
  readonly line?: string
  readonly action?: ReactNode
}

interface EmptyScreenProps extends EmptyWords {
  title: string
  layerRef: RefObject<HTMLDivElement | null>
}

/**
 * Passes null as the direction, so the entrance still runs but has no side to come from.
 */
export function DeckEmptyScreen({ title, line, action, layerRef }: EmptyScreenProps) {
  const layer = useLayer(layerRef, null)
  // Counts words split at white space: "No routes" is two and passes, while a fourth word brings
  // the warning. The title is shown whole either way, and `line` becomes its tooltip and its
  // spoken addition.
  if (title.trim().split(/\s+/).length > 3) {
    warnOfDeck(
      `The empty screen's title "${title}" is a sentence; give it a word or two ("No routes") and put the rest in \`empty.line\` (its tooltip).`,
    )
  }
  return (
    <div ref={layer} className="orvek-sd-layer orvek-sd-endlayer" data-sd-empty="" tabIndex={-1}>
      <div className="orvek-sd-end orvek-sd-empty">
        <div className="orvek-sd-empty-stack" aria-hidden>
          <span />
          <span />
          <span />
        </div>
        <h2 className="orvek-sd-end-hero" title={line}>
          {title}
          {line && <span className="orvek-sd-sr">. {line}</span>}
        </h2>
        {action && <div className="orvek-sd-end-actions">{action}</div>}
      </div>
    </div>
  )
}
