// What a person is asked before an applet does something in their name. No word of it is the applet's author's.
import type { AppletRecord } from '@quendal/applets/contract'
import type { FlatSurfaceAction } from '@quendal/kit/actions'
import { RUN_BUTTON_LABELS, runSpendQuestion } from '@quendal/kit/run-button'
import { fieldOf, stringOrEmpty } from '@quendal/kit/unknown-value'
import { fillTarget } from '../actions/fill-target'
import { plainId } from '../host/record/sources'

interface Question {
  readonly question: string
  readonly label: string
}

/** Names the organization that pays for what the person runs, or the given one. */
export type PayerName = (organizationId?: string) => string | undefined

const payerOf = (payerName: PayerName | undefined) => payerName?.() || 'Your organization'

export const jobQuestion = (payerName: PayerName | undefined): Question => ({
  // The agent may know what the person's organization knows.
  question: `${runSpendQuestion(['ai'])} ${payerOf(payerName)} pays for it, and this page's author could get the answer.`,
  label: RUN_BUTTON_LABELS.confirm,
})

/** The organization in which an action happens, where its input names another one than the applet's. */
export function homeOfAction(input: unknown, { organizationId }: Pick<AppletRecord, 'organizationId'>) {
  const named = plainId(fieldOf(input, 'organization_id'))
  return named === organizationId ? undefined : named
}

export function actionQuestion(
  { name, runs, target }: FlatSurfaceAction,
  input: unknown,
  payerName: PayerName | undefined,
  home: string | undefined,
): Question {
  if (runs === 'mandate') return jobQuestion(payerName)
  // The action's own name is its author's, and may say anything. The platform knows what it does by this one.
  const filled = fillTarget(stringOrEmpty(target) || name, input)
  const done = 'text' in filled ? filled.text : name
  const place = home === undefined ? '' : `, in ${payerName?.(home) || 'another organization'}`
  const question = `This page asks to do "${done}" in your name${place}. ${payerOf(payerName)} pays for what it costs.`
  return { question, label: 'Allow' }
}

/** Whether an action runs by leading the person to another place. */
export const isLeading = (runs: unknown): boolean => runs === 'navigate' || runs === 'client'
