// What a run shows and says of itself: hints, the lit answers of a drag, and the card back in its place.
import { lightEdge, returnCard } from '@quendal/design-system/deck-hand'
import type { Direction } from '@quendal/design-system/deck-rules/directions'
import type { SharedRun } from './shared-run'

export function runSigns({ parts, latest, patch }: SharedRun) {
  function say(text: string): void {
    const { live } = parts
    if (live.current) live.current.textContent = text
  }

  function hint(text: string, id = latest.current.item?.id): void {
    if (id !== undefined) patch({ hint: { id, text } })
    say(text)
  }

  /** Lights what an answer in this direction stands for, on the deck's edge and on the card. */
  function light(direction: Direction | null): void {
    lightEdge(parts.edges, direction)
    for (const choice of parts.root.current?.querySelectorAll('.orvek-sd-choice[data-dir]') ?? []) {
      choice.toggleAttribute('data-hot', choice.getAttribute('data-dir') === direction)
    }
  }

  /** Ends what a drag or an answer shows of itself. */
  function clearSigns(): void {
    parts.wash.current?.hide()
    light(null)
  }

  function putBack(): void {
    returnCard(parts.layer.current)
    clearSigns()
  }

  return { say, hint, light, clearSigns, putBack }
}

export type RunSigns = ReturnType<typeof runSigns>
