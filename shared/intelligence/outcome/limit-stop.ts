/*
 * Turns loosely typed facts about a request's end into one limit stop, or null. The sources are
 * asked in a fixed order: statuses that rule a limit out, the stop status, the warnings, and for a
 * paused request the error type or finish reason. The first that answers decides the kind, and the
 * error or a warning supplies the detail.
 */
import { CUT_OFF_NOTE } from '@quendal/content-ir/text-surfaces/cut-off-note'
import { parseJson } from '@quendal/kit/parse-json'
import { isRecord, textFieldOf } from '@quendal/kit/unknown-value'

/** What a person sends to a run that stopped at a limit. */
export const CONTINUE_AFTER_LIMIT_TEXT = 'Continue where you left off.'

const LABELS = {
  loop_guard: 'Stopped: repeated tool errors',
  step_limit: 'Stopped at the step limit',
  length_limit: CUT_OFF_NOTE,
  provider_busy: 'Provider busy',
  limit_stop: 'Stopped before finishing',
} as const

type LimitStopKind = keyof typeof LABELS

/** A run ended before it was done, though nothing failed. It can be continued. */
export interface LimitStop {
  readonly kind: LimitStopKind
  readonly label: string
  readonly detail: string | null
}

export interface LimitStopFacts {
  readonly requestStatus?: string | null
  readonly stopStatus?: string | null
  readonly errorType?: string | null
  /**
   * May be a record, plain text or JSON text; anything else yields neither type nor message.
   */
  readonly error?: unknown
  readonly warnings?: readonly { readonly code?: unknown; readonly user_message?: unknown }[]
  readonly finishReason?: string | null
}

/**
 * These lookups are Maps, so a code such as "constructor" finds nothing instead of an inherited
 * member.
 */
const BY_STOP_STATUS = new Map<unknown, LimitStopKind>([
  ['paused_loop_guard', 'loop_guard'],
  ['max_iterations_exceeded', 'step_limit'],
  ['truncated', 'length_limit'],
  ['suspended_provider_overload', 'provider_busy'],
])

const BY_WARNING = new Map<unknown, LimitStopKind>([
  ['loop_guard_paused', 'loop_guard'],
  ['max_iterations_exceeded', 'step_limit'],
  ['truncated_response', 'length_limit'],
  ['provider_overload_suspended', 'provider_busy'],
])

const BY_ERROR_TYPE = new Map<unknown, LimitStopKind>([
  ['truncated_response', 'length_limit'],
  ['provider_overloaded', 'provider_busy'],
  ['rate_limit', 'provider_busy'],
])

const CUT_OFF_REASONS: readonly unknown[] = ['max_tokens', 'length', 'max_output_tokens']
/**
 * Both lists are checked first, so a cancelled request gives null even when its stop status is
 * `truncated`.
 */
const NO_LIMIT_REQUESTS: readonly unknown[] = ['failed', 'error', 'cancelled']
const NO_LIMIT_STOPS: readonly unknown[] = ['suspended_awaiting_client', 'suspended_awaiting_human_browser']

interface ReadError {
  readonly type: string | null
  readonly message: string | null
}

/**
 * Text that starts with a brace is parsed and read again as a record: '{"type":"x","message":"Said
 * so"}' gives type "x" and message "Said so". Text that doesn't parse is itself the message, and
 * blank text gives null.
 */
function readErrorValue(error: unknown): ReadError {
  if (typeof error === 'string') {
    const text = error.trim()
    const parsed = text.startsWith('{') ? parseJson(text) : undefined
    return parsed === undefined ? { type: null, message: text || null } : readErrorValue(parsed)
  }
  if (!isRecord(error)) return { type: null, message: null }
  const { error_type: errorType, type } = error
  return {
    type: typeof errorType === 'string' ? errorType : typeof type === 'string' ? type : null,
    message: textFieldOf(error, 'user_message') || textFieldOf(error, 'message') || null,
  }
}

/**
 * An unknown error type still counts as a stop, of the general kind. The finish reason is asked
 * only when the type is null or empty.
 */
function pausedKind(errorType: string | null, finishReason: unknown): LimitStopKind | undefined {
  if (errorType) return BY_ERROR_TYPE.get(errorType) ?? 'limit_stop'
  return CUT_OFF_REASONS.includes(finishReason) ? 'length_limit' : undefined
}

/** Whether a request ended at a limit, and at which; null when it did not. */
export function readLimitStop(facts: LimitStopFacts): LimitStop | null {
  const { requestStatus, stopStatus, warnings = [], finishReason } = facts
  if (NO_LIMIT_REQUESTS.includes(requestStatus) || NO_LIMIT_STOPS.includes(stopStatus)) return null
  const error = readErrorValue(facts.error)
  const limitStop = (kind: LimitStopKind, detail: string | null): LimitStop => ({
    kind,
    label: LABELS[kind],
    detail: detail?.trim() || null,
  })

  const stopped = BY_STOP_STATUS.get(stopStatus)
  if (stopped) {
    // Only a warning of the same kind may explain this stop; one about another limit would give a
    // misleading detail.
    const warning = warnings.find(({ code }) => BY_WARNING.get(code) === stopped)
    return limitStop(stopped, error.message ?? textFieldOf(warning, 'user_message'))
  }
  const warning = warnings.find(({ code }) => BY_WARNING.has(code))
  const warned = BY_WARNING.get(warning?.code)
  // The warning decided the kind here, so its message goes before that of the error, the reverse
  // of the branch above.
  if (warned) return limitStop(warned, textFieldOf(warning, 'user_message') || error.message)
  // An empty `errorType` isn't nullish, so the error's own type is not consulted and the finish
  // reason decides: '' with `length` gives `length_limit`.
  const paused = requestStatus === 'paused' ? pausedKind(facts.errorType ?? error.type, finishReason) : undefined
  return paused ? limitStop(paused, error.message) : null
}
