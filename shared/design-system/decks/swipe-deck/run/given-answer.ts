// What is kept of an answer once it stands, and what it is called.
import { degreeAnswer } from '@quendal/design-system/deck-rules/degrees'
import { normalDetail } from '@quendal/design-system/deck-rules/operations'
import type { AnswerDetail, CardChoice } from '@quendal/design-system/deck-rules/records'
import type { Front } from './card-in-front'
import type { Asked, RunState } from './run-state'

/** With how the card was seen, and with a value only where the answer comes from the scale. */
export function keptDetail(
  { item, answer, detail, how }: Asked,
  { side }: Pick<Front, 'side'>,
  { turned, round }: Pick<RunState, 'turned' | 'round'>,
): AnswerDetail | null {
  const isScaled = how.throughDegree || (item.degree && degreeAnswer(item.degree).id === answer.id)
  const { degree, band, ...others } = detail ?? {}
  return normalDetail(item, {
    ...others,
    ...(isScaled && { degree, band }),
    ...(side === 'back' && { revealed: true, revealMs: turned?.revealMs }),
    ...(round > 0 && { round }),
  })
}

/** The typed words, else the answer with its option. What was typed hidden is never shown. */
export function givenLabel(answer: CardChoice, detail: AnswerDetail | null): string {
  const option = answer.options?.find(({ id }) => id === detail?.option)?.label
  const words = answer.wordsKind === 'secret' ? undefined : detail?.words
  return words || [answer.label, option].filter(Boolean).join(' · ')
}
