// How a card comes in, and whether the person can have seen it yet.
import { enterCard } from '@quendal/design-system/deck-hand'
import { outdatePresses } from '@quendal/kit/presses/outdated-presses'
import { SEEN_AFTER_MS } from '@quendal/kit/presses/times'
import { whenDrawn } from '@quendal/kit/when-drawn'
import { type RunNow, type SharedRun, walkNow } from './shared-run'

export function runArrivals(run: SharedRun) {
  const { parts, latest } = run

  /** Somebody else has answered the card that was drawn last, or taken it away. */
  function isTakenAway({ state, walk, entry }: RunNow): boolean {
    if (entry?.kind !== 'card' || walk.isDone(entry) || state.last?.id === entry.item.id) return false
    const now = walkNow(run)
    return !now.steps.some((step) => step.id === entry.id && !now.isDone(step))
  }

  function cardCame(layer: HTMLDivElement, id: string): void {
    // React's strict mode tells of each card twice.
    if (parts.cameAs === layer) return
    const comesUnasked = parts.comesUnasked || isTakenAway(latest.current)
    parts.cameAs = layer
    // The buttons stay, and answer whichever card is there.
    outdatePresses()
    const { enterFrom } = latest.current.state
    parts.unseenUntil = comesUnasked ? Number.POSITIVE_INFINITY : 0
    // Drawing it may take a busy computer longer than reading takes a person.
    whenDrawn((now) => {
      if (parts.unseenUntil === Number.POSITIVE_INFINITY) parts.unseenUntil = now + SEEN_AFTER_MS
    })
    parts.comesUnasked = false
    if (!parts.firstShownAt.has(id)) parts.firstShownAt.set(id, performance.now())
    if (enterFrom !== 'stay') enterCard(layer, enterFrom)
  }

  return {
    cardCame,
    /** A press that comes now was meant for the card before. */
    isUnseen: () => performance.now() < parts.unseenUntil,
  }
}

export type RunArrivals = ReturnType<typeof runArrivals>
