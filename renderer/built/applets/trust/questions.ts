// What a person is asked before an applet does something in their name. No word of it is the applet's author's, but for what is
// given to an action: that is set apart.
import type { AppletRecord } from '@quendal/applets/contract'
import { strangersSpendQuestion } from '@quendal/applets/kit/jobs/spending'
import type { FlatSurfaceAction } from '@quendal/kit/actions'
import { RUN_BUTTON_LABELS } from '@quendal/kit/run-button'
import { fieldOf, isRecord, stringOrEmpty } from '@quendal/kit/unknown-value'
import { KIND_KEY } from '@quendal/rich-content/kind-key'
import { fillTarget } from '../actions/fill-target'
import { plainId } from '../host/record/sources'
import type { AppletPageData } from '../pages/page'
import { asList, valuesInWords } from './given-in-words'

interface Question {
  readonly question: string
  readonly label: string
  readonly given?: string
}

type Asking = Pick<AppletPageData, 'record' | 'organizationName'>

/** Where the person works pays for what an applet of somebody else does. */
const payerOf = ({ record, organizationName }: Asking) =>
  organizationName?.(record.organizationId) || organizationName?.() || 'Your organization'

export const jobQuestion = (asking: Asking): Question => ({
  question: strangersSpendQuestion(payerOf(asking)),
  label: RUN_BUTTON_LABELS.confirm,
})

/** They may belong to the organization, be its client, or see nothing of it. */
export const recordsQuestion = (organizationName: string | undefined): Question => ({
  question: `This page asks for records of ${organizationName || 'another organization'}. Its author could get all that you may see there, and change or delete it.`,
  label: 'Allow',
})

/** The organization in which an action happens, where its input names another one than the applet's. */
export function homeOfAction(input: unknown, { organizationId }: Pick<AppletRecord, 'organizationId'>) {
  const named = plainId(fieldOf(input, 'organization_id'))
  return named === organizationId ? undefined : named
}

/** What the lines of a record leave out, as they name it. */
const OF_ITSELF = { id: 'ID', [KIND_KEY]: 'Kind' }

/** What would be sent, written or deleted. The name of an action says nothing of that. */
function givenTo(input: unknown): string {
  const values = isRecord(input) ? input : { ...(input != null && { input }) }
  const ofItself = Object.entries(OF_ITSELF).filter(([name]) => values[name] !== undefined)
  return asList([
    ...ofItself.flatMap(([name, label]) => valuesInWords({ [label]: values[name] })),
    ...valuesInWords(values),
  ]).join('\n')
}

export function actionQuestion(
  { name, runs, target }: FlatSurfaceAction,
  input: unknown,
  home: string | undefined,
  asking: Asking,
): Question {
  if (runs === 'mandate') return jobQuestion(asking)
  // The action's own name is its author's, and may say anything. The platform knows what it does by this one.
  const filled = fillTarget(stringOrEmpty(target) || name, input)
  const done = 'text' in filled ? filled.text : name
  const place = home === undefined ? '' : `, in ${asking.organizationName?.(home) || 'another organization'}`
  const question = `This page asks to do "${done}" in your name${place}. ${payerOf(asking)} pays for what it costs, and the page's author could get the result.`
  const given = givenTo(input)
  return { question, label: 'Allow', ...(given && { given }) }
}

/** Whether an action runs by leading the person to another place. */
export const isLeading = (runs: unknown): boolean => runs === 'navigate' || runs === 'client'
