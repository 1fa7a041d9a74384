/*
 * Turns the way a run ended into a problem for the page, a sentence for people and a code for
 * programs. The checks run in a fixed order: a clean finish gives null, then a timeout and a limit
 * stop are looked at, and only then the stored problem and the phase. For these last, usage gates
 * are told apart from refusals, stops and broken streams.
 */
import { fieldOf, isFiniteNumber, isPlainRecord, stringOrEmpty, textFieldOf } from '@quendal/kit/unknown-value'
import type { RunProblem } from '../run/state'
import type { OutcomeProblem, RunOutcomeInput, UsageGate } from './run-outcome'

export interface Classified {
  readonly problem: OutcomeProblem
  /** For people. */
  readonly error: string
  /** For programs. */
  readonly errorKind: string
}

/**
 * The guard below vouches for these strings as `UsageGate['code']`, and the compiler doesn't
 * compare the two lists, so they must be changed together.
 */
const GATE_CODES: readonly string[] = ['usage_limit_reached', 'guest_ai_allowance_used', 'out_of_credits']

const isGateCode = (code: string): code is UsageGate['code'] => GATE_CODES.includes(code)

function readUsageGate(code: string, message: string | null, details: unknown): UsageGate | null {
  if (!isGateCode(code)) return null
  // A field may stand in the details themselves or one level down under `detail`; the outer one
  // wins unless it is null or missing.
  const field = (name: string) => fieldOf(details, name) ?? fieldOf(fieldOf(details, 'detail'), name)
  const text = (name: string) => stringOrEmpty(field(name)) || null
  const number = (name: string) => {
    const value = field(name)
    return isFiniteNumber(value) ? value : null
  }
  return {
    code,
    message: message?.trim() || null,
    fixAction: text('fix_action') ?? (code === 'guest_ai_allowance_used' ? 'sign_up' : null),
    requiredTier: text('required_tier'),
    limit: number('limit'),
    used: number('used'),
    resetsAt: text('resets_at'),
  }
}

/**
 * The order decides: an abort hides everything else, and a run refused with `out_of_credits`
 * becomes a usage gate, not a refusal.
 */
function problemOf(phase: string, code: string, stored: RunProblem | null, aborted: boolean): OutcomeProblem {
  const message = textFieldOf(stored, 'message') || null
  const details = stored?.details
  if (aborted || code === 'reader_aborted') return { kind: 'aborted' }
  const gate = readUsageGate(code, message, details)
  if (gate) return { kind: 'usage_gate', gate }
  if (phase === 'refused') {
    const fixAction = textFieldOf(details, 'fix_action') || null
    return { kind: 'refused', code, userMessage: message, fixAction, details: isPlainRecord(details) ? details : null }
  }
  return phase === 'stopped' ? { kind: 'stopped' } : { kind: 'stream_error', code, detail: message }
}

/** Why a run did not finish cleanly; null when it did. */
export function classifyRunProblem(input: RunOutcomeInput): Classified | null {
  const { phase, timedOut = false, limitStop = null, problem: stored = null, aborted = false } = input
  // A run that is complete but timed out or hit a limit still counts as a problem.
  if (phase === 'complete' && !timedOut && !limitStop) return null
  if (timedOut) {
    const error = 'The run did not finish in time and was stopped.'
    return { problem: { kind: 'timeout' }, error, errorKind: 'timed_out' }
  }
  if (limitStop) {
    const error = limitStop.detail || limitStop.label
    return { problem: { kind: 'limit_stop', stop: limitStop }, error, errorKind: 'limit_stop' }
  }
  // The stored kind goes before the phase. An aborted run keeps this code as its `errorKind`:
  // aborted in the phase `stopped` with nothing stored, it has the problem `aborted` but the kind
  // `stopped`.
  const code = textFieldOf(stored, 'kind') || phase
  const ending =
    phase === 'stopped' ? 'The run was stopped before it finished.' : `The run ended without finishing (${phase}).`
  return {
    problem: problemOf(phase, code, stored, aborted),
    error: textFieldOf(stored, 'message') || ending,
    errorKind: code,
  }
}
