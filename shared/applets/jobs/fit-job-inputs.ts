import { capitalize } from '@quendal/kit/capitalize'
import { fieldLabel } from '@quendal/kit/format'
import { jsonOf, textOf } from '@quendal/kit/unknown-value'
import { type AppletResult, appletRefusal, type JobDescription } from '../contract'

type Variables = Readonly<Record<string, unknown>>

/** What is sent with a run. */
interface JobInputs {
  readonly variables?: Variables
  readonly userInput?: string
}

const sent = (data: JobInputs): AppletResult<JobInputs> => ({ ok: true, data })

/** A variable as somebody would write it; empty when it holds nothing. */
function writtenValue(value: unknown): string {
  if (value === null || value === undefined) return ''
  if (Array.isArray(value)) return value.map(writtenValue).filter(Boolean).join(', ')
  return typeof value === 'object' ? (jsonOf(value) ?? '') : textOf(value).trim()
}

const nameInWords = (name: string) => fieldLabel(name).toLowerCase() || name

const listed = (names: readonly string[]) => names.map(nameInWords).join(', ')

/**
 * Fits what an applet fills to what the job takes. The applet and the job may have been written by different people, at
 * different times: what the job has no input for is handed over as words, where the job reads words.
 */
export function fitJobInputs(
  variables: Variables | undefined,
  userInput: string | undefined,
  description: Pick<JobDescription, 'inputs' | 'holder'> | null | undefined,
): AppletResult<JobInputs> {
  const base = sent({ ...(variables && { variables }), ...(userInput !== undefined && { userInput }) })
  if (!description || !variables) return base
  const names = description.inputs.map(({ name }) => name)
  const filled = Object.entries(variables).flatMap(([name, value]) => {
    const text = writtenValue(value)
    return text ? [{ name, text }] : []
  })
  const extras = filled.filter(({ name }) => !names.includes(name))
  if (extras.length === 0) return base

  const typed = userInput?.trim() ?? ''
  const lineOf = ({ name, text }: (typeof extras)[number]) => `${capitalize(nameInWords(name))}: ${text}`
  if (names.length === 0 && description.holder?.type === 'agent') {
    const [only, ...others] = extras
    if (typed) {
      const missing = extras.filter(({ text }) => !typed.includes(text))
      return sent({ userInput: [typed, ...missing.map(lineOf)].join('\n') })
    }
    return sent({ userInput: only && others.length === 0 ? only.text : extras.map(lineOf).join('\n\n') })
  }
  if (filled.length > extras.length) {
    return sent({
      variables: Object.fromEntries(Object.entries(variables).filter(([name]) => names.includes(name))),
      userInput: [typed, ...extras.map(lineOf)].filter(Boolean).join('\n'),
    })
  }
  const takes = names.length > 0 ? listed(names) : 'no named inputs'
  const fills = listed(extras.map(({ name }) => name))
  return appletRefusal(
    'job_inputs_mismatch',
    `Nothing was sent: this Applet fills ${fills}, but its job takes ${takes}.`,
  )
}
