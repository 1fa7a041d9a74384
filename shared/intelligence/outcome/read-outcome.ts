/*
 * Builds the record of a run's end in layers. The run's problem is classified first and fills the
 * common fields; then data is looked for in the form the caller asked for, offered to `finalize`,
 * and laid over them. Without data, an earlier problem stands, else one is made up from what was
 * missing. A last step may add a warning that a shape was asked for as text.
 */
import { messageOf } from '@quendal/kit/message-of'
import { isPlainRecord, textFieldOf } from '@quendal/kit/unknown-value'
import { type Classified, classifyRunProblem } from './classify'
import { judgeDeclaredFlattening, judgeHarvestedFlattening } from './flattening'
import {
  answerTextOf,
  type FoundData,
  isFailedOutput,
  pickStructuredData,
  structuredData,
  typedResult,
} from './found-data'
import { recoverByRequiredKeys } from './required-keys'
import type { Flattening, OutcomeProblem, ResultOptions, RunIds, RunOutcome, RunOutcomeInput } from './run-outcome'

const NOTHING: FoundData = { data: null, via: 'none' }

function findJson(input: RunOutcomeInput, { fuzzy = true, requiredKeys = [] }: ResultOptions): FoundData {
  const picked = pickStructuredData(input, fuzzy)
  const { data } = picked
  // With no required keys `every` is true, so any plain record is whole. A list isn't, but the
  // recovery returns null for an empty key list and the picked value stays.
  const isWhole = isPlainRecord(data) && requiredKeys.every((key) => Object.hasOwn(data, key))
  const recovered = isWhole ? null : recoverByRequiredKeys(input.fullResponse, requiredKeys)
  // For '{"a":1} or {"a":1,"b":2}' with the keys a and b, the first record lacks b and the second
  // replaces it. If no record has all the keys, the picked data is returned as it is, without an
  // error.
  return recovered ? { data: recovered, via: 'required-keys' } : picked
}

function find(input: RunOutcomeInput, options: ResultOptions): FoundData {
  const { media = [] } = input
  const text = answerTextOf(input)
  // Blank text counts as nothing, but text that is returned keeps its outer white space.
  if (options.format === 'text') return text.trim() ? { data: text, via: 'text' } : NOTHING
  if (options.format === 'media') return media.length > 0 ? { data: [...media], via: 'media' } : NOTHING
  return findJson(input, options)
}

/** What a caller gets who asked for nothing in particular: a value of a named kind, if there is one. */
function findTyped(input: RunOutcomeInput): unknown {
  const { answerValue, fullResponse } = input
  const whole = isPlainRecord(answerValue) ? answerValue : null
  // The order is the precedence: the last structured value of a named kind, the answer value if it
  // has one, the answer value as any plain record, and the text at the very end.
  return structuredData(input).findLast(typedResult) ?? typedResult(answerValue) ?? whole ?? typedResult(fullResponse)
}

function withoutData(input: RunOutcomeInput, { format = 'json' }: ResultOptions) {
  // A failed schema explains missing data only when JSON was asked for; for text or media it says
  // nothing.
  const failed = format === 'json' ? input.structured?.findLast(isFailedOutput) : undefined
  if (failed !== undefined) {
    // An empty reason becomes null, so that the general sentence is used and no `errorDetail` is
    // added.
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
  // A run that waits for a person hasn't finished, so it isn't counted as finished without a
  // result.
  return { error, errorKind: problem.kind, problem, finishedWithoutStructuredResult: !input.awaitingPerson }
}

const toldOf = ({ problem, error, errorKind }: Classified) => ({ problem, error, errorKind, errorDetail: error })

/** Whether a job that answers with a shape was asked for text. */
function flatteningOf(input: RunOutcomeInput, options: ResultOptions, outcome: RunOutcome): Flattening | null {
  const { format: expect, outputKind, surfaceKey = 'runToResult' } = options
  if (expect !== 'text') return null
  const { mandateKey, data } = outcome
  const declared = judgeDeclaredFlattening({ expect, mandateKey, outputKind, surfaceKey })
  // What the caller declared is judged first and needs no data. The text itself is searched for a
  // shape only if there was an answer.
  if (declared || data === null) return declared
  const { data: harvested } = pickStructuredData(input, false)
  const agentRef = mandateKey ?? 'an agent'
  return judgeHarvestedFlattening({ expect, harvested, agentRef, surfaceKey, answerText: answerTextOf(input) })
}

/** Makes one record of how a run ended: its data, or why there is none. It never throws. */
export function readRunOutcome(input: RunOutcomeInput, options: ResultOptions | undefined, ids: RunIds): RunOutcome {
  const classified = classifyRunProblem(input)
  // The classified problem is spread last, since it has to replace the nulls above it.
  const common: RunOutcome = {
    fullResponse: input.fullResponse,
    ...ids,
    usage: input.usage ?? null,
    ...(input.awaitingPerson && { awaitingPerson: true }),
    data: null,
    error: null,
    errorKind: null,
    finishedWithoutStructuredResult: false,
    ...(classified && toldOf(classified)),
  }
  if (!options) {
    // A run that stopped at a limit may still have written something useful; after other problems
    // a caller without options gets null.
    const mayHaveData = !classified || classified.problem.kind === 'limit_stop'
    return { ...common, data: mayHaveData ? findTyped(input) : null }
  }
  const outcome = withFoundData(input, options, common)
  const flattening = flatteningOf(input, options, outcome)
  return flattening ? { ...outcome, flattening } : outcome
}

function withFoundData(input: RunOutcomeInput, options: ResultOptions, common: RunOutcome): RunOutcome {
  let { data, via } = find(input, options)
  if (data !== null && options.finalize) {
    try {
      // A `finalize` that returns undefined drops the data just as null does.
      data = options.finalize(data) ?? null
    } catch (thrown) {
      // The run's own problem outranks the refusal: at a limit, refused data is the consequence
      // and the limit the cause.
      if (common.problem) return common
      const reason = messageOf(thrown)
      const problem: OutcomeProblem = { kind: 'output_refused', reason }
      return { ...common, error: reason, errorKind: problem.kind, errorDetail: reason, problem }
    }
  }
  // `common` may already hold an error, so data and a limit's problem can stand side by side in
  // one outcome.
  if (data !== null) return { ...common, data, via }
  return common.problem ? common : { ...common, ...withoutData(input, options) }
}
