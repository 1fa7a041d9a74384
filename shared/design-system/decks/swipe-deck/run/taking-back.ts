// Takes the last answer back, and asks an answered card once more.
import type { DeckItem } from '@quendal/design-system/deck-rules/records'
import { cardStepId } from '@quendal/design-system/deck-rules/steps'
import type { SharedRun } from './shared-run'
import type { RunSigns } from './signs'

/**
 * Builds two ways back to a card, undo and answerAgain; both reset the state that the card's view
 * is drawn from, then move the controller to it and announce it.
 */
export function runTakingBack({ controller, parts, latest, change }: SharedRun, { say }: RunSigns) {
  function undo(): void {
    const { props, item } = latest.current
    // Only an explicit false forbids undo; a deck that leaves the prop out allows it.
    if (parts.busy || parts.stopDemo || props.undo === false) return
    const step = controller.undo()
    if (!step) return
    const [first] = step.ops
    // The first op tells which card the step was about. A step that begins with a pick has no
    // card, so the details and words below stay as they are.
    const cardId = first?.kind === 'answer' || first?.kind === 'parts' ? first.itemId : undefined
    const withDetail = step.ops.find((op) => op.kind === 'answer' && op.detail)
    const detail = withDetail?.kind === 'answer' ? (withDetail.detail ?? undefined) : undefined
    if (cardId) parts.attempts.delete(cardId)
    change((before) => ({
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
    const stepId = cardId ? cardStepId(cardId) : first?.kind === 'pick' ? `pick:${first.group}` : null
    controller.browse(props.browse ? stepId : null)
    // Read from the controller after the undo, because latest is refreshed only once React has
    // rendered.
    const back = cardId ? controller.read().items.find(({ id }) => id === cardId) : item
    say(back ? `${props.labels.undone}. ${back.text}` : `${props.labels.undone}.`)
  }

  /** Asks an answered card once more. */
  function answerAgain({ id, text }: DeckItem): void {
    // Takes out the prediction and the reveal time and keeps the other details; a card left with
    // none gets undefined, not an empty object.
    const { predicted, predictedBand, revealed, revealMs, ...kept } = controller.read().state.details[id] ?? {}
    parts.seenBacks.delete(id)
    parts.attempts.delete(id)
    change((before) => ({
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

  return { undo, answerAgain }
}
