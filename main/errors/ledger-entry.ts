import { fieldsOf } from '../outside-values'
import type { DueRow } from './error-delivery'
import type { ErrorRecord } from './record'

/** All occurrences of one failure. */
export interface LedgerEntry {
  readonly signature: string
  readonly what: string
  /** Of the latest occurrence. */
  readonly message: string
  readonly code: string | null
  /** The latest that was given. */
  readonly route: string | null
  /** Of the first occurrence. */
  readonly stack: string | null
  readonly profile: string | null
  readonly context: Readonly<Record<string, unknown>>
  readonly appVersion?: string
  readonly count: number
  /** The occurrences that no delivered row covers yet. */
  readonly unsent: number
  readonly firstSeen: number
  readonly lastSeen: number
  readonly sentAt: number | null
  readonly serverId: string | null
}

/** Failures whose messages differ only in ids, counts or times share a signature. */
export function signatureOf({ what, code, profile, message }: ErrorRecord): string {
  const normalized = message
    .replace(/[0-9a-f]{8}-[0-9a-f-]{27,}/gi, '<id>')
    .replace(/\d+/g, '<n>')
    .slice(0, 300)
  return [what, code ?? '', profile ?? '', normalized].join('|')
}

/** The signature's entry after this occurrence. */
export function counted(
  earlier: LedgerEntry | undefined,
  input: ErrorRecord,
  appVersion: string,
  now: number,
): LedgerEntry {
  return {
    signature: signatureOf(input),
    what: input.what,
    message: input.message,
    code: input.code ?? null,
    route: input.route ?? earlier?.route ?? null,
    stack: earlier ? earlier.stack : (input.stack ?? null),
    profile: input.profile ?? null,
    // Copied through JSON now: a context that cannot be written would otherwise fail every later save.
    context: { ...earlier?.context, ...JSON.parse(JSON.stringify(input.context ?? {})) },
    appVersion,
    count: (earlier?.count ?? 0) + 1,
    unsent: (earlier?.unsent ?? 0) + 1,
    firstSeen: earlier?.firstSeen ?? now,
    lastSeen: now,
    sentAt: earlier?.sentAt ?? null,
    serverId: earlier?.serverId ?? null,
  }
}

export function dueRowOf(entry: LedgerEntry, runningVersion: string): DueRow {
  const { signature, what, code, message, stack, context, count, unsent, profile } = entry
  return {
    signature,
    process: what,
    kind: what,
    source: entry.route ?? '',
    code,
    message,
    stack,
    context,
    appVersion: entry.appVersion ?? runningVersion,
    firstSeenMs: entry.firstSeen,
    lastSeenMs: entry.lastSeen,
    count,
    unsent,
    profile,
  }
}

/** Whether a stored value has all that counting and delivering rely on. */
export function isLedgerEntry(value: unknown): value is LedgerEntry {
  const entry = fieldsOf(value)
  return (
    [entry.signature, entry.what, entry.message].every((field) => typeof field === 'string') &&
    [entry.count, entry.unsent, entry.firstSeen, entry.lastSeen].every(Number.isFinite)
  )
}
