// How a card is answered, turned and taken back. All that the pointer, the keys and the buttons do goes through here.
import type { Refusal } from '@quendal/design-system/deck-answers/deck-controller'
import type { WashHandle } from '@quendal/design-system/deck-card/wash'
import {
  buzz,
  catchCard,
  type EdgeButtons,
  enterCard,
  flyCardOut,
  isSecondClick,
  lightEdge,
  restCard,
  returnCard,
} from '@quendal/design-system/deck-hand'
import { answerRecordOf, edgeOfAnswer, passesCard } from '@quendal/design-system/deck-rules/answers'
import {
  answerForValue,
  bandAt,
  bandOf,
  degreeAnswer,
  degreeText,
  edgeValues,
} from '@quendal/design-system/deck-rules/degrees'
import type { Direction } from '@quendal/design-system/deck-rules/directions'
import { marksOf } from '@quendal/design-system/deck-rules/marks'
import { normalDetail, stepOfOps } from '@quendal/design-system/deck-rules/operations'
import type {
  AnswerDetail,
  CardChoice,
  ConfirmStep,
  DeckItem,
  DeckOp,
  DeckRules,
  DeckStep,
  PartMark,
} from '@quendal/design-system/deck-rules/records'
import { cardStepId } from '@quendal/design-system/deck-rules/steps'
import { givenAnswer } from '@quendal/design-system/deck-rules/summary'
import { fillIn } from '@quendal/design-system/deck-rules/texts'
import { focusedElement, focusInPlace } from '@quendal/design-system/focus/focus-moves'
import { prefersReducedMotion } from '@quendal/design-system/reduced-motion'
import { useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { type AnswerHow, answerNeeds } from './answer-needs'
import { type ChooserRow, chooserRows } from './chooser'
import { nextOpen, placeIn, walkOf } from './deck-position'
import { holdsAnother } from './hand'
import type { EnterFrom, SwipeDeckProps } from './props'

/**
 * Flight time for answers that were not swiped. A swipe gets no duration from here, only its own
 * speed, so its flight is timed by flyCardOut.
 */
const PRESSED_FLIGHT_MS = 140
const ANSWER_BUZZ_MS = 8
/**
 * How long the wash stays up after a press that did not count as an answer.
 */
const PRESS_HINT_MS = 1400
/** The second click of a double click comes sooner, and has read nothing. */
const UNREAD_MS = 300

/**
 * One attempt at an answer with everything needed to give it again. A words or confirm box carries
 * it along, so that sendWords and confirmStep can call answer() with the same choice, edge and
 * manner once the box has been filled in.
 */
interface Asked {
  readonly item: DeckItem
  readonly answer: CardChoice
  readonly direction: Direction | null
  readonly detail: AnswerDetail | null
  readonly how: AnswerHow
}

/**
 * Since the state holds one box, opening another replaces it. An open box of any kind stops
 * dragging, turning and stepping; answer() and openChooser() are stopped by the part box alone,
 * because the other kinds lead on to an answer themselves.
 */
export type OpenBox =
  | ({ readonly kind: 'words'; readonly error?: string } & Asked)
  | ({ readonly kind: 'confirm'; readonly steps: readonly ConfirmStep[]; readonly at: number } & Asked)
  | {
      readonly kind: 'chooser'
      readonly title: string
      readonly rows: readonly ChooserRow[]
      readonly start: number
    }
  | { readonly kind: 'part'; readonly item: DeckItem; readonly start: number; readonly end: number }
  | { readonly kind: 'jump' | 'help' }

/**
 * What the deck is drawn from. Timers, elements and flags that must change without a new drawing
 * live in parts instead.
 */
interface RunState {
  /** The card of which the back was asked for. */
  readonly turned: { readonly id: string; readonly back: boolean; readonly revealMs?: number } | null
  /** What was chosen and typed before the answer, by card. */
  readonly details: Readonly<Record<string, AnswerDetail | undefined>>
  /**
   * The raw text as typed, apart from details. It is trimmed and moved into an answer's detail
   * when a box is sent, and an empty string counts as typed, unlike undefined.
   */
  readonly words: Readonly<Record<string, string | undefined>>
  readonly box: OpenBox | null
  /**
   * Bound to a card by its id, so that a hint can be told apart from one for another card.
   */
  readonly hint: { readonly id: string; readonly text: string } | null
  readonly last: { readonly id: string; readonly label: string; readonly text: string } | null
  /**
   * Ids of answered cards that are being asked anew. walkOf takes them into account, the stored
   * detail is not shown for them, and finish() removes the id once the card has its new answer.
   */
  readonly again: ReadonlySet<string>
  /** Looking through the cards: they are only read. */
  readonly looksThrough: boolean
  /**
   * Set when looking through runs past the last card. The place in the walk does not change, so
   * going back from here only clears this flag.
   */
  readonly endOfSet: boolean
  /**
   * While this is set, answers, drags and steps are all turned down.
   */
  readonly reviews: boolean
  /** The step whose card the person has in hand: no other one may take its place. */
  readonly touched: string | null
  /**
   * Written into an answer's detail when above 0, so a first round leaves no trace there.
   */
  readonly round: number
  /** Rises with each answer, so that the same card comes in anew. */
  readonly serial: number
  /**
   * Where the next card comes in from. The value 'stay' makes cardCame skip the entrance
   * altogether.
   */
  readonly enterFrom: EnterFrom
  readonly detailsOpen: boolean
  /**
   * Holds off dragging, stepping and opening a part, but not answer() itself. An answer or an undo
   * lifts it.
   */
  readonly locked: boolean
  readonly demo: boolean
}

const AT_START: RunState = {
  turned: null,
  details: {},
  words: {},
  box: null,
  hint: null,
  last: null,
  again: new Set(),
  looksThrough: false,
  endOfSet: false,
  reviews: false,
  touched: null,
  round: 0,
  serial: 0,
  enterFrom: null,
  detailsOpen: false,
  locked: false,
  demo: false,
}

/**
 * Hands back the same set when the id is not in it. The walk is memoised on this set, so a fresh
 * copy on every answer would have it worked out again for nothing.
 */
const without = (set: ReadonlySet<string>, id: string): ReadonlySet<string> =>
  set.has(id) ? new Set([...set].filter((other) => other !== id)) : set

export function useDeckRun(props: SwipeDeckProps) {
  const { controller, view, labels, browse } = props
  const [state, setState] = useState(AT_START)
  // One mutable object for the life of the component: the setter is not taken, so it keeps its
  // identity and can stand in effect dependencies. Writing to it draws nothing; a change that must
  // show needs a state change after it.
  const [parts] = useState(() => ({
    layer: { current: null as HTMLDivElement | null },
    root: { current: null as HTMLDivElement | null },
    wash: { current: null as WashHandle | null },
    live: { current: null as HTMLDivElement | null },
    edges: {} as EdgeButtons,
    seenBacks: new Set<string>(),
    attempts: new Map<string, string>(),
    laterCounts: new Map<string, number>(),
    /** Refused cards that wait until the one in hand is answered or left. */
    comeNext: [] as string[],
    seenRefusals: new WeakSet<object>(),
    busy: false,
    shownAt: 0,
    /** The next card to show was not called by the person. */
    comesUnasked: false,
    /** Until then nobody can have seen the card that came unasked. */
    unseenUntil: 0,
    firstShownAt: new Map<string, number>(),
    hadKeyboard: false,
    finishFlight: undefined as (() => void) | undefined,
    pressHint: undefined as ReturnType<typeof setTimeout> | undefined,
    /** A click on a word, which may become a double click. */
    wordTap: undefined as ReturnType<typeof setTimeout> | undefined,
    stopDemo: undefined as (() => void) | undefined,
  }))

  const { pickOne } = props
  const rules = useMemo((): DeckRules => ({ ...view.rules, pickOne }), [view.rules, pickOne])
  // Worked out again when the view, the rules or the set of cards asked again changes. Handlers
  // that have just committed something cannot wait for that and build their own walk, as goOn()
  // does.
  const walk = useMemo(
    () => walkOf(view, rules, { laterReturns: props.laterReturns, again: state.again }),
    [view, rules, props.laterReturns, state.again],
  )
  // The touched step goes in beside the browsed one, so that the card in hand can hold its place
  // while the walk changes around it.
  const index = placeIn(walk, view.browseAt, state.touched)
  const entry = walk.steps[index]
  const item = entry?.kind === 'card' ? entry.item : null
  const answered = item ? view.state.answers[item.id] : undefined
  const isAskedAgain = item !== null && state.again.has(item.id)
  // Undefined for a card without a back, which is how turn() knows that there is nothing to turn.
  // A card whose id is not the one in turned shows its front, so moving to another card needs no
  // reset.
  const side: 'front' | 'back' | undefined = item?.back
    ? state.turned?.id === item.id && state.turned.back
      ? 'back'
      : 'front'
    : undefined
  const grades = item && !isReadOnly(item) ? item.degree : undefined
  // Holds only for an unanswered card whose back has not been seen. seenBacks is not state, so
  // turn() adds to it before it patches, and the drawing which follows finds the card free to
  // answer.
  const mustTurn =
    item !== null &&
    side === 'front' &&
    props.reveal === 'required' &&
    answered === undefined &&
    !parts.seenBacks.has(item.id)
  // What was chosen in this run comes first. Failing that, the stored detail is shown, except for
  // a card asked again, which starts with nothing but what answerAgain() kept for it.
  const detail = item ? (state.details[item.id] ?? (isAskedAgain ? null : (view.state.details[item.id] ?? null))) : null
  const predict = (side === 'front' && item?.predict) || undefined
  // The front asks for a guess until there is either a predicted value or a predicted band; one of
  // the two is enough.
  const asksPredict = Boolean(predict) && detail?.predicted === undefined && detail?.predictedBand === undefined
  const isAttempt = item?.correct !== undefined || item?.correctDegree !== undefined
  // The given answer of a quiz card whose solution is on show. While it is defined, the card takes
  // no further answer and cannot be dragged; next() leads on from it.
  const revealed =
    props.revealAttempt && item && isAttempt && answered !== undefined && !isAskedAgain ? answered : undefined
  const canDrag =
    item !== null && !isReadOnly(item) && !state.box && !state.locked && revealed === undefined && !state.reviews

  const now = {
    props,
    state,
    rules,
    walk,
    index,
    entry,
    item,
    side,
    grades,
    mustTurn,
    detail,
    predict,
    asksPredict,
    revealed,
    canDrag,
  }
  // The handlers below are made once and read the current values through this ref. The layout
  // effect refills it after each drawing and before the browser paints, so an event handler finds
  // the values that belong to what is on the screen.
  const latest = useRef(now)
  useLayoutEffect(() => {
    latest.current = now
  })

  // Made in the state initialiser, so each handler keeps its identity. The controller and parts
  // are those of the first render; everything else that can change has to be read from
  // latest.current, or a handler would go on using its first value.
  const [does] = useState(() => {
    // The updater form lets several patches in one event add up, where spreading a captured state
    // would lose the earlier ones.
    const patch = (change: Partial<RunState>) => setState((before) => ({ ...before, ...change }))

    function say(text: string): void {
      // Written straight into the element, so that an announcement costs no drawing and can be
      // made in the middle of a handler.
      const { live } = parts
      if (live.current) live.current.textContent = text
    }

    // With no card in front and no id given, the text is spoken but not shown.
    function hint(text: string, id = latest.current.item?.id): void {
      if (id !== undefined) patch({ hint: { id, text } })
      say(text)
    }

    /** Ends what a drag or an answer shows of itself. */
    function clearSigns(): void {
      parts.wash.current?.hide()
      lightEdge(parts.edges)
      lightChoice(parts.root.current, null)
    }

    function putBack(): void {
      returnCard(parts.layer.current)
      clearSigns()
    }

    // Looks at this run's choices alone. Unlike detail above, it does not fall back on the stored
    // detail of an answered card.
    const detailsOf = (id: string) => latest.current.state.details[id] ?? null

    // Null is stored as undefined, which brings the stored detail back into view for an answered
    // card. Choosing something also marks the card as in hand, so a refused card cannot take its
    // place.
    function setDetail(id: string, detail: AnswerDetail | null): void {
      setState((before) => ({
        ...before,
        touched: cardStepId(id),
        details: { ...before.details, [id]: detail ?? undefined },
      }))
    }

    function setWords(id: string, words: string): void {
      setState((before) => ({ ...before, touched: cardStepId(id), words: { ...before.words, [id]: words } }))
      latest.current.props.onWordsChange?.(id, words)
    }

    /** Keeps the card in front until it is answered or left. */
    function touch(): void {
      const { entry, state } = latest.current
      if (entry?.kind === 'card' && state.touched !== entry.id) patch({ touched: entry.id })
    }

    /** Shows what comes next, and answers its text when it is a card. */
    function goOn(after: number): string | undefined {
      // Reads the controller afresh, because it is called right after a commit, when the view of
      // the last drawing does not yet hold the new answer. A refused card that waits in comeNext
      // goes before the next open one, provided it is still in the walk and not done.
      const { props } = latest.current
      const view = controller.read()
      const walk = walkOf(view, latest.current.rules, {
        laterReturns: props.laterReturns,
        again: latest.current.state.again,
      })
      const waiting = parts.comeNext.find((id) =>
        walk.steps.some((step) => step.id === cardStepId(id) && !walk.isDone(step)),
      )
      // Takes out the one card that is shown now. The other waiting ones stay in their order for
      // later calls, and nothing is removed when none was found.
      parts.comeNext = parts.comeNext.filter((id) => id !== waiting)
      const next = waiting ? walk.steps.find(({ id }) => id === cardStepId(waiting)) : nextOpen(walk, after)
      // Without browsing, null leaves the place to the walk. A waiting card has to be named even
      // then, since it may not be the next one in order.
      controller.browse(props.browse || waiting ? (next?.id ?? null) : null)
      return next?.kind === 'card' ? next.item.text : undefined
    }

    // An empty string from the caller counts as no problem, just like undefined.
    const problemWith = (item: DeckItem, answer: CardChoice, detail: AnswerDetail | null): string | null =>
      latest.current.props.answerNeeds?.(item, answer.id, detail) || null

    // The gate for every answer. It first drops what cannot count now, then asks answerNeeds what
    // is missing: with nothing missing, take() gives the answer; otherwise the card goes back and
    // a hint or box asks for the rest. The boxes call this again with flags in how that say what
    // has been settled.
    function answer(
      answer: CardChoice,
      direction: Direction | null,
      how: AnswerHow,
      given: AnswerDetail | null = null,
    ): void {
      const { item, props, state, mustTurn, revealed } = latest.current
      const { labels } = props
      // Has to come before isFree is worked out, as a demo that still runs makes it false. An
      // answer that is not direct leaves the demo alone and is dropped.
      if (how.direct) parts.stopDemo?.()
      const isFree = !parts.busy && !parts.stopDemo && state.box?.kind !== 'part'
      if (!item || isReadOnly(item) || !isFree || revealed !== undefined || state.reviews) return
      // The card came by itself a moment ago, so this press was aimed at the one before it. A drag
      // may have moved the card already, hence the putBack.
      if (isUnseen() && !how.byItself) {
        putBack()
        return
      }
      // In study mode a choice that passes the card is let through without turning it. The detail
      // and the earlier attempt go in too, so that the need is judged on exactly what would be
      // recorded.
      const still = answerNeeds({
        answer,
        detail: given,
        how,
        mustTurn: mustTurn && !(props.study && passesCard(answer)),
        attempt: parts.attempts.get(item.id),
        problemWith: (detail) => problemWith(item, answer, detail),
      })
      if (still.needs === 'turn') {
        hint(labels.turnFirst)
        return
      }
      if (state.looksThrough) return
      // Stands before the putBack below, so that a swiped card flies on from where the hand let it
      // go instead of jumping to the middle first.
      if (still.needs === 'nothing') {
        void take({ item, answer, direction, detail: still.detail, how })
        return
      }

      putBack()
      const asked: Asked = { item, answer, direction, detail: given, how }
      switch (still.needs) {
        case 'its-first-attempt':
          hint(labels.attemptKept)
          return
        // The putBack above has hidden the wash, so it is shown afresh at full strength. Clearing
        // the old timer keeps an earlier press from hiding it too soon: presses at 0 and 1000 ms
        // keep it up until 2400 ms, not 1400.
        case 'a-button':
          buzz(ANSWER_BUZZ_MS)
          parts.wash.current?.show(answer, direction, 1)
          clearTimeout(parts.pressHint)
          parts.pressHint = setTimeout(() => parts.wash.current?.hide(), PRESS_HINT_MS)
          hint(still.text ?? fillIn(labels.pressOnly, { label: answer.stamp ?? answer.label }))
          return
        case 'words':
          // The suggested text is filled in only where nothing was ever typed. Text that the
          // person has emptied is an empty string, not undefined, and stays empty.
          if (state.words[item.id] === undefined && still.start) setWords(item.id, still.start)
          patch({ box: { kind: 'words', ...asked } })
          return
        case 'an-option':
          openChooser(answer, direction)
          return
        case 'something-else':
          hint(still.text)
          return
        case 'a-confirmation':
          // The detail stands after the spread so that the one worked out by answerNeeds replaces
          // the one first given.
          patch({ box: { kind: 'confirm', steps: still.steps, at: 0, ...asked, detail: still.detail } })
          return
        default:
          // Fails to compile when answerNeeds gains a need that no case above handles.
          still satisfies never
      }
    }

    /** The answer stands. Closing the deck now only cuts the flight short. */
    async function take(asked: Asked): Promise<void> {
      const { item, answer, direction, how } = asked
      const { props } = latest.current
      // Blocks further answers, turns, steps and undos until finish() clears it, so one card
      // cannot be answered twice in mid-flight.
      parts.busy = true
      parts.wash.current?.show(answer, direction, 1)
      lightEdge(parts.edges, direction)
      lightChoice(parts.root.current, direction)
      buzz(ANSWER_BUZZ_MS)
      // Set before the flight is awaited, so that the deck can call it when it closes. It clears
      // itself first: whichever comes first, the landing or the closing, finishes the answer, and
      // the later call finds nothing to do.
      parts.finishFlight = () => {
        parts.finishFlight = undefined
        finish(asked)
      }
      // A quiz card that now shows its solution stays where it is, so there is no flight. An
      // answer that puts the card off reveals nothing and does fly.
      const isRevealed =
        props.revealAttempt && !answer.requeue && (item.correct !== undefined || item.correctDegree !== undefined)
      if (!isRevealed) {
        const duration = how.via === 'swipe' ? undefined : PRESSED_FLIGHT_MS
        // An answer without an edge, such as one picked from a list, leaves downwards.
        await flyCardOut(parts.layer.current, direction ?? 'down', how.speed, duration)
      }
      // One drawing for the answer and for the card that follows it.
      flushSync(() => parts.finishFlight?.())
    }

    // Records the answer and moves on. The order matters: the step is built from the state before
    // the commit, the commit comes before goOn(), and the run's own state is cleared in between so
    // that the next card starts empty.
    function finish({ item, answer, direction, detail, how }: Asked): void {
      const { props, state, side, index } = latest.current
      const { labels } = props
      // A degree and its band are kept only when the answer was given on the scale or is the
      // scale's own. With a detail of degree 3 and words 'ok', a plain answer records just the
      // words.
      const isScaled = how.throughDegree || (item.degree && degreeAnswer(item.degree).id === answer.id)
      const { degree, band, ...others } = detail ?? {}
      // A turned card also records that its back was seen and after how long.
      const full = normalDetail(item, {
        ...others,
        ...(isScaled && { degree, band }),
        ...(side === 'back' && { revealed: true, revealMs: state.turned?.revealMs }),
        ...(state.round > 0 && { round: state.round }),
      })
      const before = controller.read().state
      // One op makes one step, which undo() later takes back as a whole. The direction is stored
      // with it, so that the card can return from the edge it left by.
      const op: DeckOp = { kind: 'answer', itemId: item.id, answer: answer.id, detail: full }
      const step: DeckStep = {
        ...stepOfOps(before, [op], () => item, direction),
        ...(answer.requeue && { requeue: true }),
        ...((answer.requeue || answer.transient) && { transient: true }),
        ...(answer.final && { final: true }),
      }
      if (answer.requeue) parts.laterCounts.set(item.id, (parts.laterCounts.get(item.id) ?? 0) + 1)
      const isReveal =
        props.revealAttempt && !answer.requeue && (item.correct !== undefined || item.correctDegree !== undefined)
      // Remembered so that answerNeeds can hold the card to its first attempt if the save is
      // refused and the card is answered again.
      if (isReveal) parts.attempts.set(item.id, answer.id)

      // The result is not awaited here: the deck moves on at once, and a refusal comes back later
      // through view.refusals. The state handed to onAnswer is read after the commit, so that it
      // is not the one from before.
      const outcome = controller.commit(step)
      props.onAnswer?.(item, answer, controller.read().state)
      parts.busy = false
      // Read by cardCame when the next card arrives. After an answer that gave itself, that card
      // is guarded against a press meant for this one.
      parts.comesUnasked = how.byItself === true
      clearTimeout(parts.pressHint)
      clearSigns()

      const option = answer.options?.find(({ id }) => id === full?.option)?.label
      // Secret words are kept out of the label of the last answer. Otherwise typed words stand in
      // for the label: 'Other' with the option 'Late' reads 'Other · Late', but with the words 'on
      // Monday' it reads just 'on Monday'.
      const words = answer.wordsKind === 'secret' ? undefined : full?.words
      const label = words || [answer.label, option].filter(Boolean).join(' · ')
      // The serial stays put for a revealed attempt, because the same card remains in front and
      // must not come in anew. Other answers raise it, even when the same card follows.
      setState((now) => ({
        ...now,
        details: { ...now.details, [item.id]: undefined },
        words: { ...now.words, [item.id]: undefined },
        again: without(now.again, item.id),
        hint: null,
        last: { id: item.id, label, text: item.text },
        touched: null,
        locked: false,
        enterFrom: null,
        serial: isReveal ? now.serial : now.serial + 1,
      }))
      // goOn() below reads the set from latest.current before React has drawn again. Without this,
      // the card just answered would still count as asked again and stay open in its walk.
      latest.current = { ...latest.current, state: { ...state, again: without(state.again, item.id) } }
      // The first attempt is forgotten once the answer has settled without a refusal. After a
      // refusal it stays, and so does its hold on the next try.
      void outcome.then(() => {
        if (controller.refusalOf(item.id)) return
        parts.attempts.delete(item.id)
      })

      if (isReveal) {
        controller.browse(cardStepId(item.id))
        // The solution may be one id or a list of them; flat() makes a list of both.
        const isRight = [item.correct].flat().includes(answer.id)
        say(`${isRight ? labels.revealRight : labels.revealWrong}. ${labels.revealNext}`)
        return
      }
      // A passing answer that does not put the card off keeps the deck on this card.
      const staysHere = answer.transient && !answer.requeue
      if (staysHere) controller.browse(cardStepId(item.id))
      // A card that is put off leaves its place to the next one.
      const nextText = staysHere ? undefined : goOn(answer.requeue ? index - 1 : index)
      say(nextText === undefined ? `${answer.label}.` : `${answer.label}. ${labels.next}: ${nextText}`)
    }

    /** Gives a refused answer once more, as it was given. */
    function retry(refusal: Refusal): void {
      const { op, itemId, isUndo, step } = refusal
      // It was pressed on the panel that tells of the refusal, which no other card has.
      parts.unseenUntil = 0
      const { item, rules } = latest.current
      // Undos, withdrawn answers, other kinds of ops and cards that are not in front go straight
      // back to the controller. Only an answer to the card in front is played through answer(),
      // with its flight.
      if (op.kind !== 'answer' || op.answer === null || isUndo || item?.id !== itemId) {
        void controller.retryRefusal(refusal)
        return
      }
      // Should the rules no longer know the answer, its id serves as the label, so that it can
      // still be sent.
      const record = givenAnswer(rules, item, op.answer) ?? { id: op.answer, label: op.answer }
      const isScaled = item?.degree !== undefined && op.detail?.degree !== undefined
      // Words and confirmation are marked as settled, since they were given the first time. The
      // degree is kept only if the card has a scale and the refused answer had a value on it.
      const how = { direct: true, hasWords: true, confirmed: true, throughDegree: isScaled }
      answer(record, step.from, how, op.detail ?? null)
    }

    // Turns a place on the scale into an ordinary answer. A band given by the caller wins over the
    // one that the value falls in, and a band without a value is allowed.
    function answerValue(
      value: number | undefined,
      direction: Direction | null,
      how: AnswerHow,
      givenBand?: number,
    ): void {
      const { item, grades: degree } = latest.current
      if (!item || !degree) return
      const band = givenBand ?? (value === undefined ? undefined : bandAt(degree, value))
      // The old degree and band are taken out first. Were they spread in with the rest, choosing a
      // band without a value would keep the value chosen before.
      const { degree: _, band: __, ...others } = detailsOf(item.id) ?? {}
      const detail: AnswerDetail = {
        ...others,
        ...(value !== undefined && { degree: value }),
        ...(band !== undefined && { band }),
      }
      const bandRecord = bandOf(degree, band)
      // A band may name one of the card's answers; then that one is recorded. If it names none,
      // the scale's own answer is used.
      const named = answerRecordOf(latest.current.rules, item, bandRecord?.answer)
      const own = named ?? degreeAnswer(degree)
      // A band's own word says more than the answer behind it.
      const label =
        bandRecord?.label ??
        (named || value === undefined
          ? [own.label, degreeText(degree, detail)].filter(Boolean).join(' ')
          : answerForValue(degree, value).label)
      // throughDegree tells finish() to keep the degree and band even when the band stands for
      // another answer.
      answer({ ...own, label, tone: bandRecord?.tone ?? own.tone }, direction, { ...how, throughDegree: true }, detail)
    }

    // Decides what an edge means at this moment, in this order: looking through, a card that must
    // be turned first, the scale, the card's own choice, and last the list of further answers. A
    // drag that leads to none of these is put back.
    function answerDirection(direction: Direction, how: AnswerHow): void {
      const { item, props, state, mustTurn, grades } = latest.current
      if (!item) return
      if (state.looksThrough) {
        // A card moved to the left makes room for the next one, so left goes on and right goes
        // back.
        if (direction === 'left' || direction === 'right') step(direction === 'left' ? 1 : -1)
        else putBack()
        return
      }
      const choice = item.answers[direction]
      // In study mode a sideways move turns the card, as the person plainly wants to go on. Up and
      // down, and other modes, get the hint. Passing a card in study mode needs no turn.
      if (mustTurn && !(props.study && choice && passesCard(choice))) {
        putBack()
        if (props.study && (direction === 'left' || direction === 'right')) turn()
        else hint(props.labels.turnFirst)
        return
      }
      const value = grades && edgeValues(grades)[direction]
      // The scale takes the edge when the card has no visible choice of its own there, when that
      // choice is the scale's answer, or throughout study mode. A choice that passes the card
      // keeps its edge all the same.
      const isScaleEdge = !choice || choice.id === (grades && degreeAnswer(grades).id) || choice.hidden || props.study
      if (value !== undefined && isScaleEdge && !(choice && passesCard(choice))) {
        answerValue(value, direction, how)
        return
      }
      // Nothing lies on the edge beyond this point. An upward swipe then opens the further answers
      // if one is visible; the card is put back first, as it was being dragged.
      if (choice) answer(choice, direction, how, detailsOf(item.id))
      else if (direction === 'up' && item.more.some(({ hidden }) => !hidden) && how.via === 'swipe') {
        putBack()
        openChooser()
      } else putBack()
    }

    // With an answer it lists that answer's rows; without one, the visible further answers
    // followed by those edge choices that have options. If no rows result, no box opens.
    function openChooser(answer?: CardChoice, direction: Direction | null = null): void {
      const { item, state, props } = latest.current
      if (!item || parts.busy || parts.stopDemo || state.box?.kind === 'part') return
      const rows = answer
        ? chooserRows(answer, direction)
        : [
            ...item.more.filter(({ hidden }) => !hidden).flatMap((more) => chooserRows(more, null)),
            ...(['up', 'left', 'right', 'down'] as const).flatMap((edge) => {
              const choice = item.answers[edge]
              return choice?.options && !choice.hidden ? chooserRows(choice, edge) : []
            }),
          ]
      if (rows.length === 0) return
      // findIndex gives -1 when no row holds the suggested answer; the maximum turns that into the
      // first row, 0.
      const start = Math.max(
        0,
        rows.findIndex((row) => row.answer.id === item.suggested),
      )
      patch({ box: { kind: 'chooser', title: answer?.label ?? props.labels.more, rows, start } })
    }

    function pickRow({ answer: choice, option, dir }: ChooserRow): void {
      const { item } = latest.current
      // The card may have changed its details while the list was open, so they are read now and
      // the picked option is laid over them.
      closeBox()
      const detail = item ? detailsOf(item.id) : null
      answer(choice, dir, { direct: true }, option ? { ...detail, option: option.id } : detail)
    }

    function closeBox(): void {
      patch({ box: null })
      // Also written to the ref, so that a handler called right after this, before the next
      // drawing, no longer sees the box.
      latest.current = { ...latest.current, state: { ...latest.current.state, box: null } }
    }

    // Spaces alone count as no words: '  ' trims to '' and the words are left out of the detail.
    // Where they are required, or the caller objects, the box stays open with the error and the
    // typed text is kept.
    function sendWords(): void {
      const { state, props } = latest.current
      const { box } = state
      if (box?.kind !== 'words') return
      const words = (state.words[box.item.id] ?? '').trim()
      const { words: _, ...others } = box.detail ?? {}
      const detail = words ? { ...others, words } : others
      const problem =
        box.answer.words === 'required' && !words ? props.labels.needsWords : problemWith(box.item, box.answer, detail)
      if (problem) {
        patch({ box: { ...box, error: problem } })
        return
      }
      closeBox()
      // The speed of the swipe that opened the box no longer applies, so it is set to 0. hasWords
      // is true even when optional words were left empty, since the question has been put.
      answer(box.answer, box.direction, { ...box.how, speed: 0, hasWords: true, direct: true }, detail)
    }

    // Goes through the steps one press at a time. With two steps, the first press finds 0 + 1
    // below 2 and moves to step 1; the second finds 2 not below 2 and gives the answer.
    function confirmStep(): void {
      const { state } = latest.current
      const { box } = state
      if (box?.kind !== 'confirm') return
      if (box.at + 1 < box.steps.length) {
        patch({ box: { ...box, at: box.at + 1 } })
        return
      }
      closeBox()
      let { detail } = box
      // Only the step at which the box ends is looked at for words. If it asks for them, the typed
      // text replaces any words in the detail, and empty text removes them.
      const asksWords = box.steps[box.at]?.words === true
      if (asksWords) {
        const { words: _, ...others } = detail ?? {}
        const words = (state.words[box.item.id] ?? '').trim()
        detail = words ? { ...others, words } : others
      }
      const how = { ...box.how, speed: 0, confirmed: true, direct: true, hasWords: box.how.hasWords || asksWords }
      answer(box.answer, box.direction, how, detail)
    }

    function turn(): void {
      const { item, side, state, props } = latest.current
      if (!item || !side || parts.busy || parts.stopDemo || state.box) return
      const back = side === 'front'
      // The time to the first reveal is kept through later turns of the same card. Turned after
      // 2400 ms, then to the front and over again, it still says 2400.
      const kept = state.turned?.id === item.id ? state.turned.revealMs : undefined
      const since = performance.now() - (parts.firstShownAt.get(item.id) ?? performance.now())
      // Runs while the card is edge-on, or at once without motion. The back is noted as seen
      // before the patch, because the drawing that follows reads seenBacks.
      const show = () => {
        if (back) parts.seenBacks.add(item.id)
        patch({
          turned: { id: item.id, back, revealMs: kept ?? (back ? Math.round(since) : undefined) },
          touched: cardStepId(item.id),
          hint: null,
        })
        say(back ? props.labels.revealed : props.labels.frontShown)
      }
      const layer = parts.layer.current
      if (!layer?.animate || prefersReducedMotion()) {
        show()
        return
      }
      // Any movement still running is caught and the card set to rest, so that the turn does not
      // start from a shifted place.
      catchCard(layer)
      restCard(layer)
      layer.setAttribute('data-sd-turning', '')
      parts.busy = true
      // The old side leaves to one edge and the new one enters from the other: towards the back, 0
      // to -90 degrees, then 90 to 0. At 90 degrees the card is seen from its edge, which hides
      // the change of content.
      const away = back ? -90 : 90
      const at = (degrees: number, z: number, scale: number, offset?: number) => ({
        transform: `perspective(1400px) rotateY(${degrees}deg) translateZ(${z}px) scale(${scale})`,
        ...(offset !== undefined && { offset }),
      })
      // The finished promise of an animation rejects when it is cancelled. Catching that lets the
      // next stage run regardless, or busy would stay set and block the deck.
      const half = (frames: Keyframe[], duration: number, easing: string) =>
        layer.animate(frames, { duration, easing }).finished.catch(() => undefined)
      void half([at(0, 0, 1), at(away, 60, 1.04)], 230, 'cubic-bezier(0.45, 0, 0.75, 0.3)').then(() => {
        show()
        // Waits a frame so that the other side can be drawn before it swings in. Busy ends here,
        // so the card can be answered while it is still settling.
        requestAnimationFrame(() => {
          parts.busy = false
          // The swing goes 6 degrees too far at 72 percent, about 274 of the 380 ms, and then
          // comes to rest at 0.
          const frames = [at(-away, 60, 1.04), at(back ? -6 : 6, 8, 1.005, 0.72), at(0, 0, 1)]
          void half(frames, 380, 'cubic-bezier(0.2, 0.7, 0.3, 1)').then(() => layer.removeAttribute('data-sd-turning'))
        })
      })
    }

    /** Asks an answered card once more. */
    function answerAgain({ id, text }: DeckItem): void {
      // The guess and the reveal are taken out, as they belong to the earlier try. The rest of the
      // old detail is offered again as a starting point.
      const { predicted, predictedBand, revealed, revealMs, ...kept } = controller.read().state.details[id] ?? {}
      parts.seenBacks.delete(id)
      parts.attempts.delete(id)
      setState((before) => ({
        ...before,
        again: new Set([...before.again, id]),
        turned: { id, back: false },
        details: { ...before.details, [id]: Object.keys(kept).length > 0 ? kept : undefined },
        enterFrom: null,
        reviews: false,
        detailsOpen: false,
        touched: cardStepId(id),
      }))
      controller.browse(cardStepId(id))
      say(`${latest.current.props.labels.answerAgain}: ${text}`)
    }

    function undo(): void {
      const { props, item } = latest.current
      if (parts.busy || parts.stopDemo || props.undo === false) return
      const step = controller.undo()
      if (!step) return
      // The first op names the card to return to, while the detail comes from the first answer op
      // that has one. A step made of a pick has no card.
      const [first] = step.ops
      const cardId = first?.kind === 'answer' || first?.kind === 'parts' ? first.itemId : undefined
      const withDetail = step.ops.find((op) => op.kind === 'answer' && op.detail)
      const detail = withDetail?.kind === 'answer' ? (withDetail.detail ?? undefined) : undefined
      if (cardId) parts.attempts.delete(cardId)
      // Puts the card back as it was when answered: its detail and words fill the fields again,
      // and it comes in from the edge it left by. Without a known edge it simply stands there.
      setState((before) => ({
        ...before,
        box: before.box?.kind === 'part' ? null : before.box,
        turned: null,
        last: null,
        locked: false,
        reviews: false,
        hint: null,
        touched: cardId ? cardStepId(cardId) : null,
        enterFrom: step.from ?? 'stay',
        serial: before.serial + 1,
        ...(cardId && {
          details: { ...before.details, [cardId]: detail },
          words: { ...before.words, [cardId]: detail?.words },
        }),
      }))
      // Must match the step ids of the walk, where a pick goes by its group.
      const stepId = cardId ? cardStepId(cardId) : first?.kind === 'pick' ? `pick:${first.group}` : null
      controller.browse(props.browse ? stepId : null)
      const back = cardId ? controller.read().items.find(({ id }) => id === cardId) : item
      say(back ? `${props.labels.undone}. ${back.text}` : `${props.labels.undone}.`)
    }

    // Leaving a card lets go of it: the touched step is cleared before browsing, since it also has
    // a say in which step placeIn shows.
    function browseTo(stepId: string | null): void {
      patch({
        touched: null,
        hint: null,
        enterFrom: null,
        reviews: false,
        endOfSet: false,
        box: null,
        detailsOpen: false,
      })
      controller.browse(stepId)
    }

    /** Goes one card on or back, and answers whether it did. */
    function step(by: 1 | -1): boolean {
      const { props, state, walk, index, item, mustTurn, grades } = latest.current
      const { labels } = props
      const blocked = parts.busy || parts.stopDemo || state.box || state.detailsOpen || state.locked || state.reviews
      if (!props.browse || blocked) return false
      const answered = item ? controller.read().state.answers[item.id] : undefined
      // In study mode without free browsing, going on is held back until the card has its grade. A
      // card that must be turned is turned instead, which is the step the person lacks.
      if (by === 1 && props.study && !props.browse.free && !state.looksThrough && grades && answered === undefined) {
        if (mustTurn) turn()
        else hint(labels.gradeFirst)
        return false
      }
      if (state.endOfSet) {
        if (by === 1) return false
        patch({ endOfSet: false })
        say(`${labels.browseBack}: ${item?.text ?? ''}`)
        return true
      }
      // The end can be reached only when each step before it is done. The last element is left out
      // of that check, being the end itself.
      const isStop = (at: number) => {
        const step = walk.steps[at]
        return step !== undefined && (step.kind !== 'end' || walk.steps.slice(0, -1).every(walk.isDone))
      }
      const next = isStop(index + by) ? walk.steps[index + by] : undefined
      // With no step to go to, looking through stops at the end of the set on the way forward; in
      // other cases nothing happens.
      if (!next || (state.looksThrough && next.kind === 'end')) {
        if (!state.looksThrough || by === -1) return false
        patch({ endOfSet: true })
        say(labels.endOfSet)
        return false
      }
      browseTo(next.id)
      const text = next.kind === 'card' ? next.item.text : labels.pick
      say(`${by === 1 ? labels.browseForward : labels.browseBack}: ${text}`)
      return true
    }

    /** On from a quiz's revealed attempt. */
    function next(): void {
      const { index } = latest.current
      patch({ touched: null, hint: null, enterFrom: null, serial: latest.current.state.serial + 1 })
      // The browsed place still names the revealed card from finish(), so it is let go before
      // goOn() looks for the next one.
      controller.browse(null)
      const text = goOn(index)
      if (text !== undefined) say(text)
    }

    // Gives a function, or undefined where there is no earlier card, so that the caller can tell
    // both from one value. The maximum matters at an index of -1: slice(0, -1) would take nearly
    // the whole walk instead of nothing.
    function previous(): (() => void) | undefined {
      const { walk, index, props } = latest.current
      if (!props.revealAttempt) return undefined
      const before = walk.steps.slice(0, Math.max(0, index)).findLast((step) => step.kind === 'card')
      return before && (() => browseTo(before.id))
    }

    // Committed first, because goOn() reads the controller and must find the group settled.
    function pick(group: string, itemId: string): void {
      const { index } = latest.current
      const op: DeckOp = { kind: 'pick', group, itemId }
      void controller.commit(stepOfOps(controller.read().state, [op], () => undefined))
      patch({ touched: null, serial: latest.current.state.serial + 1, enterFrom: null })
      goOn(index)
    }

    function openPart(word: number): void {
      const { item, props, state } = latest.current
      // A double click opens the part, so the pending single click on the word is called off
      // before anything else.
      clearTimeout(parts.wordTap)
      if (!item || props.editParts === false || parts.busy || parts.stopDemo || state.locked || state.box) return
      putBack()
      // The selection starts as the one word, with start and end equal. Touching the card keeps
      // others from replacing it while the box is open.
      patch({ box: { kind: 'part', item, start: word, end: word }, touched: cardStepId(item.id) })
    }

    /** The first word of the card's first mark, else its first word. */
    const firstMark = (item: DeckItem) => marksOf(controller.read().state, item)[0]?.start ?? 0

    // Changes the marks alone: the box and the place in the deck are left as they are.
    function changeParts(item: DeckItem, marks: readonly PartMark[]): void {
      const op: DeckOp = { kind: 'parts', itemId: item.id, parts: marks }
      void controller.commit(stepOfOps(controller.read().state, [op], () => item))
    }

    const isUnread = () => performance.now() - parts.shownAt < UNREAD_MS
    /** A press that comes now was meant for the card before. */
    const isUnseen = () => performance.now() < parts.unseenUntil

    return {
      say,
      hint,
      patch,
      putBack,
      clearSigns,
      touch,
      setDetail,
      setWords,
      detailsOf,
      answer,
      retry,
      answerValue,
      answerDirection,
      openChooser,
      pickRow,
      closeBox,
      sendWords,
      confirmStep,
      turn,
      answerAgain,
      undo,
      step,
      browseTo,
      next,
      previous,
      pick,
      openPart,
      firstMark,
      changeParts,
      isUnseen,
      /** Whether a click is the second of a double click, on a card that the first one has only brought. */
      isSecondClick: (click: { readonly detail: number }) => isSecondClick(click) && isUnread(),
      cardCame(layer: HTMLDivElement, id: string): void {
        const { enterFrom } = latest.current.state
        // With a card that comes unasked at 5000 ms, presses up to 5300 are put back. The flag is
        // used up here, so it holds for one card.
        parts.shownAt = performance.now()
        parts.unseenUntil = parts.comesUnasked ? parts.shownAt + UNREAD_MS : 0
        parts.comesUnasked = false
        // Set once per card, so the time to the reveal counts from the first sight, even if the
        // person leaves and comes back.
        if (!parts.firstShownAt.has(id)) parts.firstShownAt.set(id, parts.shownAt)
        if (enterFrom !== 'stay') enterCard(layer, enterFrom)
      },
    }
  })

  // A refused card comes back with what was chosen and typed, but never under a hand that is on another card.
  useEffect(() => {
    for (const refusal of view.refusals.values()) {
      const { op, itemId } = refusal
      // The effect also runs when items or labels change. The weak set makes sure that each
      // refusal is told once, without keeping it in memory.
      if (parts.seenRefusals.has(refusal) || refusal.dismissed) continue
      parts.seenRefusals.add(refusal)
      const text = view.items.find(({ id }) => id === itemId)?.text
      if (!refusal.guidance && text) does.say(`${labels.refusedCard}: ${text}`)
      // A refused undo, or an op that is not an answer, has nothing to put back into the fields.
      if (itemId === null || op.kind !== 'answer' || refusal.isUndo) continue
      // How the answer was given, by via and angle, is not something to fill in again; the new try
      // brings its own.
      const { words, via: _, angle: __, ...detail } = op.detail ?? {}
      // What has been chosen or typed since then wins over what came back with the refusal.
      setState((before) => ({
        ...before,
        last: before.last?.id === itemId ? null : before.last,
        details: { ...before.details, [itemId]: before.details[itemId] ?? (op.detail ? detail : undefined) },
        words: { ...before.words, [itemId]: before.words[itemId] ?? words },
      }))
      const { entry, state: run } = latest.current
      const hand = { touched: run.touched, front: entry?.id, isBusy: parts.busy || run.box !== null }
      // If the hand is on another card, or an answer or box is under way, the refused card waits
      // in comeNext for goOn(). Otherwise it comes to the front now and is guarded against a stray
      // press, unless it was there already.
      if (holdsAnother(hand, cardStepId(itemId))) parts.comeNext.push(itemId)
      else {
        parts.comesUnasked = entry?.id !== cardStepId(itemId)
        controller.browse(cardStepId(itemId))
      }
    }
  }, [view.refusals, view.items, labels, controller, parts, does])

  // The control that was pressed went with its card, or with its screen.
  // biome-ignore lint/correctness/useExhaustiveDependencies: whatever these draw anew may have had the keyboard.
  useLayoutEffect(() => {
    // Focus moves only if the keyboard was in use and nothing holds it any more, so it is not
    // pulled away from another control.
    if (parts.hadKeyboard && !focusedElement()) focusInPlace(parts.layer.current)
  }, [entry?.id, state.serial, state.reviews, state.looksThrough, parts])

  // An answer whose card still flies is given all the same when the deck closes.
  useEffect(
    () => () => {
      // Since parts keeps its identity, this cleanup runs when the deck is unmounted and not
      // between drawings.
      parts.finishFlight?.()
      clearTimeout(parts.pressHint)
      clearTimeout(parts.wordTap)
    },
    [parts],
  )

  const edge = item && edgeOfAnswer(item.answers, item.suggested)
  // The values of this render together with the lasting handlers. A missing suggested edge is
  // given as undefined, not null.
  return { ...now, ...does, labels, browse, view, controller, parts, suggestedEdge: edge ?? undefined }
}

export type DeckRun = ReturnType<typeof useDeckRun>

/**
 * Defined below the hook that uses it, which works because the hook is called after the module has
 * loaded.
 */
const isReadOnly = (item: DeckItem): boolean => item.readOnly === true

/** Lights the choice on the card that a drag in this direction would give. */
export function lightChoice(root: HTMLElement | null, direction: Direction | null | undefined): void {
  // A null or undefined direction matches no data-dir, so it puts out all the choices. Without a
  // root there is nothing to go through.
  for (const choice of root?.querySelectorAll('.orvek-sd-choice[data-dir]') ?? []) {
    choice.toggleAttribute('data-hot', choice.getAttribute('data-dir') === direction)
  }
}
