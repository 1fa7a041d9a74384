// What an answer still needs before it stands. It knows no page: the deck asks for what is missing.
import type { AnswerDetail, CardChoice, ConfirmStep } from '@quendal/design-system/deck-rules/records'

export interface AnswerHow {
  readonly via?: 'tap' | 'swipe' | 'key'
  readonly angle?: number
  /** In px/ms, of a swipe. */
  readonly speed?: number
  /** A button of the deck was pressed, as some answers ask for. */
  readonly direct?: boolean
  readonly throughDegree?: boolean
  readonly hasWords?: boolean
  readonly confirmed?: boolean
  /** Its time has run out: nobody has pressed anything. */
  readonly byItself?: boolean
}

export interface AskedAnswer {
  readonly answer: CardChoice
  readonly detail: AnswerDetail | null
  readonly how: AnswerHow
  /** The card's back has to be seen first. */
  readonly mustTurn: boolean
  /** The answer of a quiz that was tried already, and is kept. */
  readonly attempt: string | undefined
  /** What the host still wants, in its words. */
  problemWith(detail: AnswerDetail): string | null
}

export type AnswerNeed =
  | { readonly needs: 'turn' }
  | { readonly needs: 'its-first-attempt' }
  | { readonly needs: 'an-option' }
  /** A swipe or a key is not enough. */
  | { readonly needs: 'a-button'; readonly text: string | undefined }
  | { readonly needs: 'words'; readonly start: string | undefined }
  | { readonly needs: 'something-else'; readonly text: string }
  | { readonly needs: 'a-confirmation'; readonly steps: readonly ConfirmStep[]; readonly detail: AnswerDetail }
  | { readonly needs: 'nothing'; readonly detail: AnswerDetail }

export function answerNeeds({ answer, detail, how, mustTurn, attempt, problemWith }: AskedAnswer): AnswerNeed {
  if (mustTurn) return { needs: 'turn' }
  if (attempt !== undefined && attempt !== answer.id && !answer.requeue) return { needs: 'its-first-attempt' }
  if (answer.pressOnly && !how.direct) {
    return { needs: 'a-button', text: typeof answer.pressOnly === 'string' ? answer.pressOnly : undefined }
  }
  // The last question before a confirmation may ask for them.
  const lastAsksWords = !how.confirmed && answer.confirm?.at(-1)?.words === true
  if (answer.words && !how.hasWords && !lastAsksWords) {
    return { needs: 'words', start: typeof detail?.words === 'string' ? detail.words : answer.wordsStart }
  }

  const isOption = (id: unknown) => answer.options?.some((option) => option.id === id) === true
  const option = isOption(detail?.option) ? detail?.option : answer.optionChosen
  if (answer.options && !isOption(option)) return { needs: 'an-option' }
  const full: AnswerDetail = {
    ...detail,
    ...(answer.options && { option }),
    ...(detail?.via === undefined && {
      via: how.via ?? 'tap',
      ...(how.angle !== undefined && { angle: how.angle }),
    }),
  }

  const problem = problemWith(full)
  if (problem) return { needs: 'something-else', text: problem }
  if (answer.confirm && !how.confirmed) return { needs: 'a-confirmation', steps: answer.confirm, detail: full }
  return { needs: 'nothing', detail: full }
}
