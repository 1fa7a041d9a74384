/*
 * Draws what follows a quiz attempt: the verdict, the explanation if there is one, and the buttons
 * that lead back and on. Until a reveal is given, only the way back is drawn, and without
 * onPrevious nothing at all. It keeps no state, so the reveal it is handed decides the form.
 */
import type { DeckLabels } from '@quendal/design-system/deck-rules/texts'
import type { MouseEvent, ReactNode } from 'react'
import type { QuizReveal } from './choices-row'

export interface AttemptReveal extends QuizReveal {
  readonly explanation: ReactNode
  onNext(event: MouseEvent): void
}

interface AttemptResultProps {
  /** Nothing until the card is answered. */
  reveal: AttemptReveal | undefined
  labels: DeckLabels
  onPrevious?(): void
}

/** What came of a quiz's attempt, and the ways on and back. */
export function AttemptResult({ reveal, labels, onPrevious }: AttemptResultProps) {
  // Before the reveal only K is announced, since ArrowLeft is the key that the left edge's answer
  // announces.
  const back = onPrevious && (
    <button
      type="button"
      className="orvek-sd-reveal-previous"
      data-testid="swipe-deck-reveal-previous"
      aria-keyshortcuts={reveal ? 'ArrowLeft K' : 'K'}
      onClick={onPrevious}
    >
      {labels.revealPrevious}
    </button>
  )
  if (!reveal) return back && <div className="orvek-sd-reveal-nav">{back}</div>
  // Choosing one of several correct answers is enough: with a and c correct, c is right and b is
  // wrong.
  const isRight = reveal.correct.includes(reveal.chosen)
  return (
    <div className="orvek-sd-reveal" role="status" data-testid="swipe-deck-reveal">
      <p className="orvek-sd-reveal-verdict" data-verdict={isRight ? 'right' : 'wrong'}>
        {isRight ? labels.revealRight : labels.revealWrong}
      </p>
      {reveal.explanation && <div className="orvek-sd-reveal-why">{reveal.explanation}</div>}
      <div className="orvek-sd-reveal-actions">
        {back}
        <button
          type="button"
          className="orvek-sd-reveal-next"
          data-testid="swipe-deck-reveal-next"
          aria-keyshortcuts="Enter ArrowRight"
          onClick={reveal.onNext}
        >
          {labels.revealNext}
        </button>
      </div>
    </div>
  )
}
