/*
 * Checks the answer of a run against the keys that its job promised, and rewrites the outcome when
 * they are missing. `warnedResolutionOf` turns the raw resolution into a typed value;
 * `applyWarnedOutput` hands it with the outcome to `judgeWarnedOutput` and builds a new outcome
 * from the verdict. A verdict passes the answer, replaces its data with what was recovered from
 * the full response, or declares it unusable. Without a warning or without required keys the
 * outcome goes through as it came.
 */
import { listOf } from '@quendal/data/stored-values'
import { isPlainRecord, isRecord, textFieldOf } from '@quendal/kit/unknown-value'
import type { ServerRecord } from '../turn/state'
import { looksLikeBrokenJson, missingRequiredKeys, recoverByRequiredKeys } from './required-keys'
import type { OutcomeProblem, ResultOptions, RunOutcome } from './run-outcome'

/**
 * Serves both as the type of a rung and as the list that incoming values are matched with. A
 * warning with another rung is dropped as a whole.
 */
const RUNGS = ['system', 'org', 'user'] as const

/** The service's warning that the agent or workflow chosen for a job doesn't declare what the job promises. */
interface OutputWarning {
  readonly rung: (typeof RUNGS)[number]
  readonly holderType: string
  readonly holderId: string | null
}

/** What a mandate promises of its answer. */
export interface WarnedResolution {
  readonly agentId: string | null
  readonly requiredOutputKeys: readonly string[]
  readonly outputWarnings: readonly OutputWarning[]
}

const textOrNull = (value: unknown) => (typeof value === 'string' ? value : null)

/** Reads a mandate's resolution as the service sends it. */
export function warnedResolutionOf(resolution: unknown): WarnedResolution | null {
  if (!isRecord(resolution)) return null
  // A contract that isn't a record is read as an empty one, so the agent and the warnings are
  // still kept.
  const contract = isRecord(resolution.contract) ? resolution.contract : {}
  return {
    agentId: textOrNull(resolution.agent_id),
    requiredOutputKeys: listOf(contract.required_output_keys).filter(
      (key): key is string => typeof key === 'string' && key !== '',
    ),
    outputWarnings: listOf(resolution.output_warnings).flatMap((warning) => {
      const rung = RUNGS.find((one) => one === textFieldOf(warning, 'rung'))
      if (!rung || !isRecord(warning)) return []
      const { holder_type: type, holder_id: id } = warning
      // A holder type that isn't text becomes 'agent'. A missing id stays null, which lets
      // `judgeWarnedOutput` fall back to the resolution's agent.
      return [{ rung, holderType: textOrNull(type) ?? 'agent', holderId: textOrNull(id) }]
    }),
  }
}

interface JudgedAnswer {
  readonly mandateKey: string | null
  readonly format?: ResultOptions['format']
  readonly answer: {
    readonly success: boolean
    readonly noResult?: boolean
    readonly data: unknown
    readonly fullResponse: string
  }
  readonly resolution: WarnedResolution | null
}

type Unusable = Extract<OutcomeProblem, { kind: 'output_unusable' }>

type OutputVerdict =
  | { readonly kind: 'pass' }
  | { readonly kind: 'recovered'; readonly data: ServerRecord; readonly firstReadMissing: readonly string[] }
  | ({ readonly kind: 'unusable'; readonly rung: OutputWarning['rung']; readonly errorDetail: string } & Omit<
      Unusable,
      'kind'
    >)

const PASS: OutputVerdict = { kind: 'pass' }

/** Whether the answer of a job has the keys that the job promises. Only a holder that was warned about is checked. */
export function judgeWarnedOutput({ mandateKey, format = 'json', answer, resolution }: JudgedAnswer): OutputVerdict {
  const { success, noResult = false, data, fullResponse } = answer
  // When there are several warnings, the first one alone supplies the rung and the holder.
  const [warning] = resolution?.outputWarnings ?? []
  const keys = resolution?.requiredOutputKeys ?? []
  // A run that ended without a result is still judged, since its text may hold the keys. One that
  // failed otherwise passes, with both `success` and `noResult` false.
  if (!mandateKey || format !== 'json' || !(success || noResult) || !warning || keys.length === 0) return PASS
  // Without a plain record to look in, all keys count as missing: for the keys a and b, null data
  // gives a and b.
  const record = success && isPlainRecord(data) ? data : undefined
  const missingKeys = record ? missingRequiredKeys(record, keys) : keys
  if (missingKeys.length === 0) return PASS
  // The full text gets a second try before the answer is given up.
  const recovered = recoverByRequiredKeys(fullResponse, keys)
  if (recovered) return { kind: 'recovered', data: recovered, firstReadMissing: missingKeys }
  // A record that was read but lacks keys is reported as 'missing_keys', whatever the text looks
  // like; broken JSON is considered just when there was no record.
  return {
    kind: 'unusable',
    reason: !record && looksLikeBrokenJson(fullResponse) ? 'broken_json' : 'missing_keys',
    missingKeys,
    holderId: warning.holderId ?? resolution?.agentId ?? null,
    holderType: warning.holderType === 'workflow' ? 'workflow' : 'agent',
    rung: warning.rung,
    errorDetail: `mandate_output_unusable: missing ${missingKeys.join(', ')}`,
  }
}

function sentenceOf({ holderType, reason, missingKeys }: Unusable): string {
  const ran = `The chosen ${holderType} ran, but its answer`
  return reason === 'broken_json'
    ? `${ran} came back as broken JSON, so it couldn't be read and nothing was saved. Run it again.`
    : `${ran} is missing ${missingKeys.join(', ')} this job needs, so nothing was saved. It was chosen although it ` +
        'does not declare those keys — pick one that does.'
}

/** The outcome of a run, after checking that its answer has the keys that the job promises. */
export function applyWarnedOutput(outcome: RunOutcome, resolution: WarnedResolution | null): RunOutcome {
  // The old problem, error detail and `via` stay out of `rest`, so that a rewritten outcome can't
  // carry them along from the first reading.
  const { problem, errorDetail: _detail, via: _via, ...rest } = outcome
  // Another problem, such as a refusal, already explains the run and must not be overwritten.
  if (problem && problem.kind !== 'no_result') return outcome
  const { mandateKey, data, fullResponse } = outcome
  // Null data stands for "no result" here, so one of the two flags is true and the judge goes on
  // to the warning and the keys.
  const answer = { success: data !== null, noResult: data === null, data, fullResponse }
  const verdict = judgeWarnedOutput({ mandateKey, answer, resolution })
  if (verdict.kind === 'pass') return outcome
  if (verdict.kind === 'recovered') {
    const found = { data: verdict.data, via: 'required-keys', finishedWithoutStructuredResult: false }
    return { ...rest, ...found, error: null, errorKind: null }
  }
  const { reason, missingKeys, holderId, holderType, errorDetail } = verdict
  const unusable: Unusable = { kind: 'output_unusable', reason, missingKeys, holderId, holderType }
  // The last flag is true when there was no data and the text didn't look like broken JSON. Data
  // that lacks a key, such as { a: 1 } where b is required, gives false.
  return {
    ...rest,
    data: null,
    error: sentenceOf(unusable),
    errorKind: 'mandate_output_unusable',
    errorDetail,
    problem: unusable,
    finishedWithoutStructuredResult: reason === 'missing_keys' && data === null,
  }
}

/**
 * Other problems give null even if the outcome has an error text.
 */
export const outputUnusableSentence = ({ problem, error }: RunOutcome): string | null =>
  problem?.kind === 'output_unusable' ? error : null

/** Refusals with these codes wait for a person's approval. */
export const RUN_HOLD_CODES: ReadonlySet<string> = new Set(['automation_guardrail', 'run_approval_required'])

export const isRunHold = ({ problem }: RunOutcome): boolean =>
  problem?.kind === 'refused' && RUN_HOLD_CODES.has(problem.code)
