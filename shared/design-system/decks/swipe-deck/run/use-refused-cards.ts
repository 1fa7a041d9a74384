/*
 * Goes through the view's refusals and announces those not yet handled, unless they carry guidance
 * or their card is not in the list. For a refused answer it also puts the details and words back
 * into the run's state, then either browses to the card at once or queues its id in
 * parts.comeNext, which goOn in walking.ts takes from. The effect runs again whenever the view
 * changes, so parts.seenRefusals keeps a refusal from being handled twice.
 */
import { cardStepId } from '@quendal/design-system/deck-rules/steps'
import { useEffect } from 'react'
import { holdsAnother } from '../hand'
import type { SwipeDeckProps } from '../props'
import type { SharedRun } from './shared-run'
import type { RunSigns } from './signs'

/** A refused card comes back with what was chosen and typed, but never under a hand that is on another card. */
export function useRefusedCards(
  { view, labels, controller }: SwipeDeckProps,
  run: SharedRun,
  say: RunSigns['say'],
): void {
  const { parts, latest, change } = run
  const { refusals, items } = view
  useEffect(() => {
    for (const refusal of refusals.values()) {
      const { op, itemId } = refusal
      if (parts.seenRefusals.has(refusal) || refusal.dismissed) continue
      parts.seenRefusals.add(refusal)
      const text = items.find(({ id }) => id === itemId)?.text
      if (!refusal.guidance && text) say(`${labels.refusedCard}: ${text}`)
      // Refused picks and refused undos end here, after the announcement: they have no answer to
      // put back.
      if (itemId === null || op.kind !== 'answer' || refusal.isUndo) continue
      const { words, via: _, angle: __, ...detail } = op.detail ?? {}
      // What the state already holds for the card wins over what the refused answer carried, so
      // newer input is not overwritten.
      change((before) => ({
        ...before,
        last: before.last?.id === itemId ? null : before.last,
        details: { ...before.details, [itemId]: before.details[itemId] ?? (op.detail ? detail : undefined) },
        words: { ...before.words, [itemId]: before.words[itemId] ?? words },
      }))
      const { entry, state } = latest.current
      const hand = { touched: state.touched, front: entry?.id, isBusy: parts.busy || state.box !== null }
      if (holdsAnother(hand, cardStepId(itemId))) parts.comeNext.push(itemId)
      else {
        // Worked out before browsing: a card already in front has not come unasked.
        parts.comesUnasked = entry?.id !== cardStepId(itemId)
        controller.browse(cardStepId(itemId))
      }
    }
  }, [refusals, items, labels, controller, parts, latest, change, say])
}
