// Gives an answer: asks for what it still needs, lets the card fly, and writes it.

import type { Refusal } from '@quendal/design-system/deck-answers/refusals'
import { buzz, flyCardOut } from '@quendal/design-system/deck-hand'
import { passesCard } from '@quendal/design-system/deck-rules/answers'
import type { Direction } from '@quendal/design-system/deck-rules/directions'
import { stepOfAnswer } from '@quendal/design-system/deck-rules/operations'
import type { AnswerDetail, CardChoice, DeckItem } from '@quendal/design-system/deck-rules/records'
import { cardStepId } from '@quendal/design-system/deck-rules/steps'
import { givenAnswer } from '@quendal/design-system/deck-rules/summary'
import { fillIn } from '@quendal/design-system/deck-rules/texts'
import { flushSync } from 'react-dom'
import { type AnswerHow, type AnswerNeed, answerNeeds } from './answer-needs'
import type { RunArrivals } from './arrivals'
import type { RunBoxes } from './boxes'
import { hasRightAnswer } from './card-in-front'
import type { RunDrafts } from './drafts'
import { givenLabel, keptDetail } from './given-answer'
import type { Asked } from './run-state'
import type { SharedRun } from './shared-run'
import type { RunSigns } from './signs'
import type { RunWalking } from './walking'

/**
 * Used for taps and keys; a swipe passes its own speed and no duration.
 */
const PRESSED_FLIGHT_MS = 140
const ANSWER_BUZZ_MS = 8
const PRESS_HINT_MS = 1400

/**
 * Hands back the same set when the id is not in it, so nothing that compares by reference sees a
 * change.
 */
const without = (set: ReadonlySet<string>, id: string): ReadonlySet<string> =>
  set.has(id) ? new Set([...set].filter((other) => other !== id)) : set

interface Around {
  readonly signs: RunSigns
  readonly drafts: RunDrafts
  readonly boxes: RunBoxes
  readonly arrivals: RunArrivals
  readonly walking: RunWalking
}

/**
 * The deck's one way of giving an answer: `answer` checks the moment and the needs, `take` shows
 * the flight, and `finish` commits and moves on. They work on the shared `parts` and `latest`,
 * read anew at each step because the deck may have changed in between.
 */
export function runAnswering(run: SharedRun, { signs, drafts, boxes, arrivals, walking }: Around) {
  const { controller, parts, latest, patch, changeAtOnce } = run
  const { say, hint, light, clearSigns, putBack } = signs

  /** What the host still wants, in its words. */
  const problemWith = (item: DeckItem, answer: CardChoice, detail: AnswerDetail | null): string | null =>
    latest.current.props.answerNeeds?.(item, answer.id, detail) || null

  // Can be called several times for one answer: a need opens a box or shows a hint and ends the
  // call, and a later call comes with more in `how` or `given`.
  function answer(
    answer: CardChoice,
    direction: Direction | null,
    how: AnswerHow,
    given: AnswerDetail | null = null,
  ): void {
    const { item, props, state, mustTurn, revealed } = latest.current
    // Comes before the next line, which turns down any answer while a demo is still registered.
    if (how.direct) parts.stopDemo?.()
    const isFree = !parts.busy && !parts.stopDemo && state.box?.kind !== 'part'
    if (!item || item.readOnly || !isFree || revealed !== undefined || state.reviews) return
    // A press on a card that can't have been seen yet is dropped and the card put back. An answer
    // given by itself passes, since no press was meant for another card.
    if (arrivals.isUnseen() && !how.byItself) {
      putBack()
      return
    }
    // In study, an answer that passes the card may be given without turning it first.
    const still = answerNeeds({
      answer,
      detail: given,
      how,
      mustTurn: mustTurn && !(props.study && passesCard(answer)),
      attempt: parts.attempts.get(item.id),
      problemWith: (detail) => problemWith(item, answer, detail),
    })
    // The order matters: the hint to turn comes even while looking through, whereas every other
    // outcome is dropped there.
    if (still.needs === 'turn') hint(props.labels.turnFirst)
    else if (state.looksThrough) return
    else if (still.needs === 'nothing') void take({ item, answer, direction, detail: still.detail, how })
    else {
      // The card may have been dragged aside, so it returns before anything is asked.
      putBack()
      askFor(still, { item, answer, direction, detail: given, how })
    }
  }

  // The boxes for words and confirmation carry the whole request along, so the answer can be
  // resumed with its card, direction and manner.
  function askFor(still: Exclude<AnswerNeed, { needs: 'turn' | 'nothing' }>, asked: Asked): void {
    const { item, answer, direction } = asked
    const { labels } = latest.current.props
    switch (still.needs) {
      case 'its-first-attempt':
        hint(labels.attemptKept)
        return
      case 'a-button':
        buzz(ANSWER_BUZZ_MS)
        parts.wash.current?.show(answer, direction, 1)
        // A second swipe within the 1400 ms restarts the time, or the first timer would hide the
        // wash too early.
        clearTimeout(parts.pressHint)
        parts.pressHint = setTimeout(() => parts.wash.current?.hide(), PRESS_HINT_MS)
        hint(still.text ?? fillIn(labels.pressOnly, { label: answer.stamp ?? answer.label }))
        return
      case 'words':
        // Seeds the draft only when there is none, so words already typed for this card are not
        // overwritten.
        if (latest.current.state.words[item.id] === undefined && still.start) drafts.setWords(item.id, still.start)
        patch({ box: { kind: 'words', ...asked } })
        return
      case 'an-option':
        boxes.openChooser(answer, direction)
        return
      case 'something-else':
        hint(still.text)
        return
      case 'a-confirmation':
        // `detail` follows the spread on purpose: the completed detail, with its option and `via`,
        // replaces the one first given.
        patch({ box: { kind: 'confirm', steps: still.steps, at: 0, ...asked, detail: still.detail } })
        return
      default:
        // Fails to compile when a new kind of need has no case here.
        still satisfies never
    }
  }

  /** A quiz shows what came of the attempt before it goes on. */
  const isRevealed = (item: DeckItem, answer: CardChoice) =>
    Boolean(latest.current.props.revealAttempt) && !answer.requeue && hasRightAnswer(item)

  /** The answer stands. Closing the deck now only cuts the flight short. */
  async function take(asked: Asked): Promise<void> {
    const { item, answer, direction, how } = asked
    // Set before the wait, so that a second press or the chooser is turned away until `finish`
    // clears it.
    parts.busy = true
    parts.wash.current?.show(answer, direction, 1)
    light(direction)
    buzz(ANSWER_BUZZ_MS)
    // Clears itself before it runs. If it is called early to cut the flight short, the call after
    // the flight finds nothing, and the answer is committed once.
    parts.finishFlight = () => {
      parts.finishFlight = undefined
      finish(asked)
    }
    // A revealed attempt stays in place to show its outcome, so it has no flight.
    if (!isRevealed(item, answer)) {
      const duration = how.via === 'swipe' ? undefined : PRESSED_FLIGHT_MS
      await flyCardOut(parts.layer.current, direction ?? 'down', how.speed, duration)
    }
    // One drawing for the answer and for the card that follows it.
    flushSync(() => parts.finishFlight?.())
  }

  function finish(asked: Asked): void {
    const { item, answer, direction, how } = asked
    // Taken before the commit, so the detail and `index` belong to the card that was answered, and
    // the drafts are read before they are cleared below.
    const now = latest.current
    const { props, index } = now
    const { labels } = props
    const detail = keptDetail(asked, now, now.state)
    const isReveal = isRevealed(item, answer)
    // Kept until the commit settles without a refusal. If 'no' is refused, a later 'yes' meets the
    // hint that the first attempt is kept, while 'no' can be given again.
    if (isReveal) parts.attempts.set(item.id, answer.id)

    const outcome = controller.commit(stepOfAnswer(controller.read().state, item, answer, detail, direction))
    props.onAnswer?.(item, answer, controller.read().state)
    parts.busy = false
    // Read when the next card arrives: after an answer that nobody pressed, that card ignores
    // presses until it has been drawn for a while.
    parts.comesUnasked = how.byItself === true
    clearTimeout(parts.pressHint)
    clearSigns()

    // At once, since `again` decides which card comes next.
    changeAtOnce((before) => ({
      ...before,
      details: { ...before.details, [item.id]: undefined },
      words: { ...before.words, [item.id]: undefined },
      again: without(before.again, item.id),
      hint: null,
      last: { id: item.id, label: givenLabel(answer, detail), text: item.text },
      touched: null,
      locked: false,
      enterFrom: null,
      serial: isReveal ? before.serial : before.serial + 1,
    }))
    // Not awaited: the deck goes on at once, and a refusal shows up later.
    void outcome.then(() => {
      if (!controller.refusalOf(item.id)) parts.attempts.delete(item.id)
    })

    if (isReveal) {
      // Keeps the answered card in front, as the walk would otherwise be free to leave it.
      controller.browse(cardStepId(item.id))
      // `correct` may be one id, a list or absent. Flattening makes 'yes' and ['yes'] alike, and
      // an absent one matches no answer.
      const isRight = [item.correct].flat().includes(answer.id)
      say(`${isRight ? labels.revealRight : labels.revealWrong}. ${labels.revealNext}`)
      return
    }
    // A transient answer keeps its card in front unless it also puts the card off. When card 3 is
    // put off, `goOn` gets 2.
    const staysHere = answer.transient && !answer.requeue
    if (staysHere) controller.browse(cardStepId(item.id))
    // A card that is put off leaves its place to the next one.
    const nextText = staysHere ? undefined : walking.goOn(answer.requeue ? index - 1 : index)
    say(nextText === undefined ? `${answer.label}.` : `${answer.label}. ${labels.next}: ${nextText}`)
  }

  /** Gives a refused answer once more, as it was given. */
  function retry(refusal: Refusal): void {
    const { op, itemId, isUndo, step } = refusal
    // It was pressed on the panel that tells of the refusal, which no other card has.
    parts.unseenUntil = 0
    const { item, rules } = latest.current
    // Only an answer to the card in front can be replayed with its flight. Undos, withdrawn
    // answers and cards elsewhere go straight to the controller.
    if (op.kind !== 'answer' || op.answer === null || isUndo || item?.id !== itemId) {
      void controller.retryRefusal(refusal)
      return
    }
    // If the rules no longer yield the answer, a bare record with its id still lets it be sent,
    // and that record asks for no words, option or confirmation.
    const record = givenAnswer(rules, item, op.answer) ?? { id: op.answer, label: op.answer }
    const isScaled = item?.degree !== undefined && op.detail?.degree !== undefined
    // These were settled when the answer was first given, so they are not asked for again. What
    // the host wants is still checked.
    const how = { direct: true, hasWords: true, confirmed: true, throughDegree: isScaled }
    answer(record, step.from, how, op.detail ?? null)
  }

  return { answer, retry, problemWith }
}

export type RunAnswering = ReturnType<typeof runAnswering>
