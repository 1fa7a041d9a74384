/*
 * Defines the forms a session takes in the storage and towards callers, and converts between them.
 * Text from the storage passes through `parseStoredSession`, which checks it field by field and
 * gives null for what it can't use. A checked record then becomes a snapshot or a session without
 * its refresh token. The functions keep no state.
 */
import { parseJson } from '@quendal/kit/parse-json'
import { isRecord } from '@quendal/kit/unknown-value'

/**
 * Both the type and the parser draw on this list. Removing a reason makes stored guest records
 * that carry it unreadable.
 */
const GUEST_REASONS = ['user', 'session_ended', 'client_changed', 'person_changed', 'unreadable'] as const

/** Why nobody is signed in. */
export type GuestReason = (typeof GUEST_REASONS)[number]

export interface SessionFields {
  readonly clientId: string
  readonly personId: string
  readonly email: string | null
  readonly accessToken: string
  /** Sealed, where the host has given a seal. */
  readonly refreshToken: string
  readonly expiresAtMs: number
}

export interface AuthenticatedRecord extends SessionFields {
  readonly v: 2
  readonly kind: 'authenticated'
  /** New at every write, so that a reader can tell whether the record has changed under it. */
  readonly revision: string
}

export interface GuestRecord {
  readonly v: 2
  readonly kind: 'guest'
  readonly revision: string
  readonly reason: GuestReason
}

/** From before revisions. It is read once, and written back in today's form. */
interface LegacyRecord extends SessionFields {
  /**
   * There is no revision or kind here, so code that needs either must convert the record first.
   */
  readonly v: 1
}

export type StoredSession = AuthenticatedRecord | GuestRecord | LegacyRecord

/** What callers are shown of a session: never the refresh token. */
export type OAuthSession = Pick<AuthenticatedRecord, 'revision' | 'personId' | 'email' | 'accessToken' | 'expiresAtMs'>

export type SessionSnapshot =
  | { readonly kind: 'missing'; readonly revision: null }
  | { readonly kind: 'guest'; readonly revision: string; readonly reason: GuestReason }
  | { readonly kind: 'authenticated'; readonly revision: string; readonly session: OAuthSession }

export type OAuthEvent =
  | { readonly type: 'signed_in' | 'refreshed'; readonly session: OAuthSession }
  | { readonly type: 'signed_out'; readonly reason: GuestReason; readonly revision: string }

/** Null for a text that is no usable record. */
export function parseStoredSession(text: string): StoredSession | null {
  const stored = parseJson(text)
  if (!isRecord(stored)) return null
  const { v, kind, revision } = stored
  const fields = sessionFieldsOf(stored)
  // Version 1 is accepted on its fields alone. One bad field makes the whole result null.
  if (v === 1) return fields && { v, ...fields }
  if (v !== 2 || typeof revision !== 'string') return null
  if (kind === 'authenticated') return fields && { v, kind, revision, ...fields }
  // Searching the list turns an unknown value into a typed reason. A guest record with the reason
  // 'expired' matches nothing and gives null.
  const reason = GUEST_REASONS.find((known) => known === stored.reason)
  return kind === 'guest' && reason ? { v, kind, revision, reason } : null
}

function sessionFieldsOf(stored: Record<string, unknown>): SessionFields | null {
  const { clientId, personId, email, accessToken, refreshToken, expiresAtMs } = stored
  if (typeof clientId !== 'string' || typeof personId !== 'string') return null
  if (typeof accessToken !== 'string' || typeof refreshToken !== 'string') return null
  if (typeof expiresAtMs !== 'number') return null
  // The email is the one optional field: a missing or non-string one becomes null, while a fault
  // in another field rejects the record.
  return { clientId, personId, email: typeof email === 'string' ? email : null, accessToken, refreshToken, expiresAtMs }
}

export function authenticatedRecord(revision: string, fields: SessionFields): AuthenticatedRecord {
  // Fields are picked by name, because a wider object also fits `SessionFields` and its extra
  // properties would otherwise end up in the record.
  const { clientId, personId, email, accessToken, refreshToken, expiresAtMs } = fields
  return { v: 2, kind: 'authenticated', revision, clientId, personId, email, accessToken, refreshToken, expiresAtMs }
}

/**
 * `clientId` is left out along with the refresh token.
 */
export function sessionOf({ revision, personId, email, accessToken, expiresAtMs }: AuthenticatedRecord): OAuthSession {
  return { revision, personId, email, accessToken, expiresAtMs }
}

export function snapshotOf(record: AuthenticatedRecord | GuestRecord | null): SessionSnapshot {
  // No record at all is kept apart from a guest record, which has a revision and a reason.
  if (!record) return { kind: 'missing', revision: null }
  const { revision } = record
  if (record.kind === 'guest') return { kind: 'guest', revision, reason: record.reason }
  return { kind: 'authenticated', revision, session: sessionOf(record) }
}
