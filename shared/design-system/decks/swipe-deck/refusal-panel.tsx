import { flag } from '@quendal/design-system/attributes'
import { Button } from '@quendal/design-system/control-button'
import type { DeckController } from '@quendal/design-system/deck-answers/deck-controller'
import type { Refusal } from '@quendal/design-system/deck-answers/refusals'
import { type DeckLabels, quotedCard } from '@quendal/design-system/deck-rules/texts'
import { ErrorBox } from '@quendal/design-system/errors'
import { useEscapeLayer } from '@quendal/design-system/layers'
import { TouchBoxScopeContext } from '@quendal/design-system/touch-box'

/** The texts of the cards that it is about, unless that is the one in front. An undo is about those that it was to bring back. */
export function cardsElsewhere(
  refusal: Refusal,
  controller: DeckController,
  front = refusal.itemId,
): readonly string[] {
  const { isUndo, step, itemId } = refusal
  if (!isUndo && itemId === front) return []
  const ofUndo = [...controller.read().refusals.values()].filter((other) => other.isUndo && other.step === step)
  const ids = new Set(isUndo ? ofUndo.map(cardIdOf) : [itemId])
  return [...ids].flatMap((id) => (id !== null && controller.textOf(id)) || [])
}

const cardIdOf = ({ itemId }: Refusal) => itemId

interface RefusalPanelProps {
  refusal: Refusal
  /** What it is about, when that is no card in front. */
  cards?: readonly string[]
  labels: DeckLabels
  place?: 'card' | 'band'
  onRetry(): void
  onDismiss(): void
}

/** An answer that the host did not take, with the way to give it again. */
export function RefusalPanel({ refusal, cards = [], labels, place, onRetry, onDismiss }: RefusalPanelProps) {
  const { sentence, cause, guidance } = refusal
  useEscapeLayer(true, (event) => {
    event.preventDefault()
    onDismiss()
  })
  return (
    <div
      className="orvek-sd-refusal"
      data-testid="swipe-deck-refusal"
      data-guidance={flag(guidance)}
      data-place={place}
      data-sd-noswipe=""
    >
      <div className="orvek-sd-refusal-panel">
        <ErrorBox
          className="orvek-sd-error"
          message={[cards.map(quotedCard).join(', '), sentence].filter(Boolean).join(': ')}
          error={cause}
          operation="Save an answer"
          origin="design-system/SwipeDeck"
          state={guidance ? 'guidance' : undefined}
        />
        <TouchBoxScopeContext value>
          <div className="orvek-sd-refusal-actions">
            {!guidance && (
              // Without its promise, which would lock the button while the card is already on its way.
              <Button variant="primary" onClick={() => onRetry()}>
                {labels.tryAgain}
              </Button>
            )}
            <Button data-testid="swipe-deck-refusal-dismiss" onClick={() => onDismiss()}>
              {labels.dismiss}
            </Button>
          </div>
        </TouchBoxScopeContext>
      </div>
    </div>
  )
}
