import { fieldOf, isRecord, textFieldOf } from '@quendal/kit/unknown-value'
import { DEMO_JOBS, type DemoJob } from '../demo'
import { answerTo, spoken } from './answers'
import type { Run } from './run'
import type { Step } from './script'

/** A run of a job, as lists of past runs have it. */
interface JobRun {
  readonly run: Run
  readonly person: string
  readonly key: string
  readonly appletId: string | null
  readonly organizationId: string | null
  readonly startedAt: string
  readonly userInput: string | null
  /** The run that went on once its question was answered. */
  continuedBy?: Run
}

type Body = Readonly<Record<string, unknown>>

/** Nobody types the “’” of a suggestion, and few its question mark. */
const wordsOf = (text: string) =>
  text
    .toLowerCase()
    .match(/[\p{L}\p{N}]+/gu)
    ?.join(' ')

const filled = (text: string, values: Body) =>
  spoken(text.replace(/\{(\w+)\}/g, (_, name) => String(values[name] ?? '…')))

function replyTo(said: string, { knows = {}, replies }: DemoJob): readonly Step[] {
  const known = Object.keys(knows)
  const meant = known.find((one) => wordsOf(one) === wordsOf(said))
  if (meant !== undefined) return answerTo(knows[meant] ?? '')
  if (replies) return filled(replies, { message: said })
  return spoken(`This demonstration knows only these answers:\n\n${known.map((one) => `- ${one}`).join('\n')}`)
}

/** The jobs that there are, and all their runs. */
export class Jobs {
  readonly #soft = new Map<string, DemoJob>()
  readonly #runs: JobRun[] = []

  find(key: string): DemoJob | undefined {
    return this.#soft.get(key) ?? (Object.hasOwn(DEMO_JOBS, key) ? DEMO_JOBS[key] : undefined)
  }

  /** A job that somebody has only described. False when the key is another's. */
  create(key: string, job: DemoJob): boolean {
    if (Object.hasOwn(DEMO_JOBS, key)) return false
    this.#soft.set(key, job)
    return true
  }

  /** What a job says to this; nothing for a key without a job, which is a plain agent. */
  answerOf(key: string, { user_input: said, variables }: Body): readonly Step[] | undefined {
    const job = this.find(key)
    if (!job) return undefined
    if (job.answer !== undefined) return answerTo(job.answer)
    if ((job.knows || job.replies) && typeof said === 'string' && said) return replyTo(said, job)
    const values = isRecord(variables) ? variables : {}
    if (job.says && !said) return filled(job.says, values)
    const given = Object.entries(values).map(([name, value]) => `${name}: ${value}`)
    return spoken([typeof said === 'string' ? said : '', ...given].filter(Boolean).join('\n') || 'Done.')
  }

  note(key: string, person: string, run: Run, body: Body): void {
    if (this.#runs.some((one) => one.run === run)) return
    this.#runs.push({
      run,
      person,
      key,
      appletId: textFieldOf(body, 'applet_id') || null,
      organizationId: textFieldOf(body, 'organization_id') || null,
      startedAt: new Date().toISOString(),
      userInput: textFieldOf(body, 'user_input') || null,
    })
  }

  runOf(requestId: string, person: string): JobRun | undefined {
    return this.#runs.find((one) => one.person === person && one.run.facts.requestId === requestId)
  }

  /** The newest first. */
  runsOf(key: string, person: string, appletId: string | undefined): JobRun[] {
    const isMeant = (one: JobRun) => one.key === key && one.person === person
    return this.#runs.filter((one) => isMeant(one) && (!appletId || one.appletId === appletId)).reverse()
  }
}

const lastData = (run: Run, isMeant: (event: string | undefined, data: unknown) => boolean) =>
  run.log.entries.findLast(({ event, data }) => isMeant(event, data))?.data

/** The typed answer that the run has given. */
export const envelopeOf = (run: Run): unknown =>
  fieldOf(
    lastData(run, (event) => event === 'structured_output'),
    'data',
  ) ?? null

const asked = (run: Run) => lastData(run, (_event, data) => fieldOf(data, 'type') === 'mandate_input_required')

export const questionOf = (run: Run): unknown => fieldOf(asked(run), 'inputs') ?? null

/** What the run's job says to the answer that its question was given. */
export function replyToAnswer(run: Run, values: Body): readonly Step[] {
  const { says = 'Thank you.' } = DEMO_JOBS[textFieldOf(asked(run), 'mandate_key')] ?? {}
  return filled(says, values)
}
