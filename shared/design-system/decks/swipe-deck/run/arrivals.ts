// How a card comes in, and whether the person can have seen it yet.
import { enterCard, isSecondClick } from '@quendal/design-system/deck-hand'
import { type RunNow, type SharedRun, walkNow } from './shared-run'

/** The second click of a double click comes sooner, and has read nothing. */
const UNREAD_MS = 300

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
    const { enterFrom } = latest.current.state
    parts.shownAt = performance.now()
    parts.unseenUntil = comesUnasked ? Number.POSITIVE_INFINITY : 0
    // Drawing it may take a busy computer longer than reading takes a person.
    requestAnimationFrame(() => {
      if (parts.unseenUntil === Number.POSITIVE_INFINITY) parts.unseenUntil = performance.now() + UNREAD_MS
    })
    parts.comesUnasked = false
    if (!parts.firstShownAt.has(id)) parts.firstShownAt.set(id, parts.shownAt)
    if (enterFrom !== 'stay') enterCard(layer, enterFrom)
  }

  return {
    cardCame,
    /** A press that comes now was meant for the card before. */
    isUnseen: () => performance.now() < parts.unseenUntil,
    /** Whether a click is the second of a double click, on a card that the first one has only brought. */
    isSecondClick: (click: { readonly detail: number }) =>
      isSecondClick(click) && performance.now() - parts.shownAt < UNREAD_MS,
  }
}

export type RunArrivals = ReturnType<typeof runArrivals>
