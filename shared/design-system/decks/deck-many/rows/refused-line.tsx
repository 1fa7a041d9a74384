// Says at a row why its answer did not count.
import type { Refusal } from '@quendal/design-system/deck-answers/refusals'
import { DECK_TEXTS } from '@quendal/design-system/deck-rules/texts'
import { ErrorActions } from '@quendal/design-system/errors'

/**
 * A state of 'guidance' wins over the error, which is then withheld from ErrorActions: the text is
 * advice to the person, not a failure with a cause.
 */
export function RefusedLine({ text, state, error }: { text: string; state?: 'guidance'; error?: unknown }) {
  return (
    <p className="orvek-sd-rows-refused" role="alert">
      {text}
      <ErrorActions
        message={text}
        operation="Save an answer"
        origin="design-system/ProposalRows"
        state={state}
        error={state ? undefined : error}
      />
    </p>
  )
}

/**
 * A refusal that carries guidance offers no retry, just the button to dismiss it; without guidance
 * both are offered. ProposalRow decides whether to draw it at all and leaves out dismissed ones.
 */
export function RowRefusal({ refusal, onRetry, onDismiss }: { refusal: Refusal; onRetry(): void; onDismiss(): void }) {
  const { sentence, guidance, cause } = refusal
  return (
    <div>
      <RefusedLine text={sentence} state={guidance ? 'guidance' : undefined} error={cause} />
      <div className="orvek-sd-rows-refused-actions">
        {!guidance && (
          <button type="button" className="orvek-sd-rows-undo" data-testid="proposal-rows-retry" onClick={onRetry}>
            {DECK_TEXTS.tryAgain}
          </button>
        )}
        <button type="button" className="orvek-sd-rows-undo" onClick={onDismiss}>
          {DECK_TEXTS.dismiss}
        </button>
      </div>
    </div>
  )
}
