import { globalSlot } from '../../values/global-slot'
import { QUIET_CODE, QUIET_HEADER, QUIET_LINE, QUIET_STATUS } from '../quiet-answer'

/** What makes the application quiet: while it is, no request to the platform may leave the computer. */
export interface QuietSource {
  quiet(): boolean
  /** The hosts to hold back, in lower case. Without it, every host but this computer. */
  readonly hosts?: readonly string[]
}

export interface QuietGateState {
  source: QuietSource | null
  /** How many quiet answers each reader was given. */
  readonly answers: Map<string, number>
  readonly logged: Set<string>
  /** This and `detach` are kept for whoever installs a source. */
  readonly listeners: Set<() => void>
  detach: (() => void) | null
}

export const LOOPBACK: readonly string[] = ['localhost', '127.0.0.1', '[::1]', '::1']
const GATED_SCHEMES = ['http:', 'https:', 'ws:', 'wss:']
const ANSWERS_OF_A_LOOP = 25

export const quietGateState = () =>
  globalSlot<QuietGateState>('quendal.kit.quiet-gate', () => ({
    source: null,
    answers: new Map(),
    logged: new Set(),
    listeners: new Set(),
    detach: null,
  }))

/** Whether the gate answers a request to this address now, so that it must not be sent. */
export function quietGates(target: string): boolean {
  const { source } = quietGateState()
  if (source?.quiet() !== true) return false
  const address = URL.parse(target)
  if (!address || !GATED_SCHEMES.includes(address.protocol)) return false
  return source.hosts ? source.hosts.includes(address.hostname) : !LOOPBACK.includes(address.hostname)
}

/** The answer in place of a request. Nothing retries its status, and its body reads as a database error. */
export function quietAnswer(reader: string): Response {
  const { answers, logged } = quietGateState()
  const count = (answers.get(reader) ?? 0) + 1
  answers.set(reader, count)
  if (!logged.has(reader)) {
    logged.add(reader)
    console.info(`[quiet] ${reader}: answered by the quiet gate, no request made`)
  }
  if (count === ANSWERS_OF_A_LOOP) {
    console.warn(
      `[quiet] ${reader} asked ${count} times while quiet — a reader is looping`,
      new Error('quiet loop').stack,
    )
  }
  const error = { code: QUIET_CODE, message: `${QUIET_LINE} (${reader})` }
  return new Response(JSON.stringify({ ...error, details: reader, hint: '', error }), {
    status: QUIET_STATUS,
    headers: { 'content-type': 'application/json', [QUIET_HEADER]: reader },
  })
}
