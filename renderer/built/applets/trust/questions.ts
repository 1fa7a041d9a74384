// What a person is asked before an applet does something in their name. No word of it is the applet's author's.
import type { FlatSurfaceAction } from '@quendal/kit/actions'
import { RUN_BUTTON_LABELS, runSpendQuestion } from '@quendal/kit/run-button'
import { stringOrEmpty } from '@quendal/kit/unknown-value'
import { fillTarget } from '../actions/fill-target'

interface Question {
  readonly question: string
  readonly label: string
}

/** Names the organization that pays for what the person runs. */
export type PayerName = () => string | undefined

const payerOf = (payerName: PayerName | undefined) => payerName?.() || 'Your organization'

export const jobQuestion = (payerName: PayerName | undefined): Question => ({
  question: `${runSpendQuestion(['ai'])} ${payerOf(payerName)} pays for it.`,
  label: RUN_BUTTON_LABELS.confirm,
})

export function actionQuestion(
  { name, runs, target }: FlatSurfaceAction,
  input: unknown,
  payerName: PayerName | undefined,
): Question {
  if (runs === 'mandate') return jobQuestion(payerName)
  // The action's own name is its author's, and may say anything. The platform knows what it does by this one.
  const filled = fillTarget(stringOrEmpty(target) || name, input)
  const done = 'text' in filled ? filled.text : name
  const question = `This page asks to do "${done}" in your name. ${payerOf(payerName)} pays for what it costs.`
  return { question, label: 'Allow' }
}

/** Whether an action runs by leading the person to another place. */
export const isLeading = (runs: unknown): boolean => runs === 'navigate' || runs === 'client'
