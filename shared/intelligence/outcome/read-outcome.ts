import { messageOf } from '@quendal/kit/message-of'
import { parseJson } from '@quendal/kit/parse-json'
import { fieldOf, isPlainRecord, textFieldOf } from '@quendal/kit/unknown-value'
import { type Classified, classifyRunProblem } from './classify'
import type { OutcomeProblem, ResultOptions, RunIds, RunOutcome, RunOutcomeInput } from './run-outcome'

interface Found {
  readonly data: unknown
  readonly via?: string
}

const NOTHING: Found = { data: null }

/** A value of a named kind, also when it comes as JSON; null for anything else. */
export function typedResult(value: unknown): Readonly<Record<string, unknown>> | null {
  const read = typeof value === 'string' && value.trim().startsWith('{') ? parseJson(value) : value
  return isPlainRecord(read) && typeof read.__kind === 'string' ? read : null
}

const isFailed = (output: unknown) => fieldOf(output, 'success') === false

/** The data of the run's structured outputs that went well. */
const structuredData = ({ structured = [] }: RunOutcomeInput) =>
  structured
    .filter((output) => !isFailed(output))
    .map((output) => fieldOf(output, 'data') ?? null)
    .filter((data) => data !== null)

function findJson(input: RunOutcomeInput): Found {
  const outputs = structuredData(input)
  const data = outputs.findLast(typedResult) ?? outputs.at(-1)
  if (data !== undefined) return { data, via: 'structured-output' }
  const { answerValue, fullResponse } = input
  if (typeof answerValue === 'object' && answerValue !== null) return { data: answerValue, via: 'answer-value' }
  const whole = parseJson(typeof answerValue === 'string' ? answerValue : fullResponse)
  return isPlainRecord(whole) ? { data: whole, via: 'extracted-object' } : NOTHING
}

function find(input: RunOutcomeInput, { format = 'json' }: ResultOptions): Found {
  const { fullResponse, media = [] } = input
  if (format === 'text') return fullResponse.trim() ? { data: fullResponse, via: 'text' } : NOTHING
  if (format === 'media') return media.length > 0 ? { data: [...media], via: 'media' } : NOTHING
  return findJson(input)
}

/** What a caller gets who asked for nothing in particular: a value of a named kind, if there is one. */
function findTyped(input: RunOutcomeInput): unknown {
  const { answerValue, fullResponse } = input
  const whole = isPlainRecord(answerValue) ? answerValue : null
  return structuredData(input).findLast(typedResult) ?? typedResult(answerValue) ?? whole ?? typedResult(fullResponse)
}

function withoutData(input: RunOutcomeInput, { format = 'json' }: ResultOptions) {
  const failed = format === 'json' ? input.structured?.findLast(isFailed) : undefined
  if (failed !== undefined) {
    const reason = textFieldOf(failed, 'reason') || null
    const problem: OutcomeProblem = { kind: 'structured_output_failed', reason }
    const error = reason ?? 'The result did not match its schema.'
    const told = { error, errorKind: problem.kind, problem, finishedWithoutStructuredResult: true }
    return { ...told, ...(reason && { errorDetail: reason }) }
  }
  const problem: OutcomeProblem = { kind: input.awaitingPerson ? 'awaiting_person' : 'no_result' }
  const error = input.awaitingPerson
    ? "The run is waiting on the person's answer."
    : 'The run finished without a usable result.'
  return { error, errorKind: problem.kind, problem, finishedWithoutStructuredResult: !input.awaitingPerson }
}

const toldOf = ({ problem, error, errorKind }: Classified) => ({ problem, error, errorKind, errorDetail: error })

/**
 * Makes one record of how a run ended: its data, or why there is none. It never throws.
 *
 * JSON is only found where it stands alone; it isn't searched for in prose yet.
 */
export function readRunOutcome(input: RunOutcomeInput, options: ResultOptions | undefined, ids: RunIds): RunOutcome {
  const classified = classifyRunProblem(input)
  const common = {
    fullResponse: input.fullResponse,
    ...ids,
    usage: input.usage ?? null,
    ...(input.awaitingPerson && { awaitingPerson: true as const }),
    data: null,
    error: null,
    errorKind: null,
    finishedWithoutStructuredResult: false,
    ...(classified && toldOf(classified)),
  }
  if (!options) {
    const mayHaveData = !classified || classified.problem.kind === 'limit_stop'
    return { ...common, data: mayHaveData ? findTyped(input) : null }
  }

  let found = find(input, options)
  if (found.data !== null && options.finalize) {
    try {
      found = { ...found, data: options.finalize(found.data) ?? null }
    } catch (thrown) {
      const reason = messageOf(thrown)
      const problem: OutcomeProblem = { kind: 'output_refused', reason }
      const refused = { error: reason, errorKind: problem.kind, errorDetail: reason, problem }
      return classified ? common : { ...common, ...refused }
    }
  }
  const { data, via } = found
  if (data !== null) return { ...common, data, ...(via && { via }) }
  return classified ? common : { ...common, ...withoutData(input, options) }
}
