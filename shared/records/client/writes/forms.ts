// The ways in which records reach a table from people who do not work in it.

import { failure, mapData, success } from '@quendal/data/results'
import { listOf, recordOf, type Stored } from '@quendal/data/stored-values'
import type { RecordsResult } from '@quendal/data/types'
import { isRecord } from '@quendal/kit/unknown-value'
import type { ClientCore } from '../core'
import type { OfTable } from '../inputs'
import { fieldDeclarationOf } from '../tables/declare'
import { argumentsWithDefaults, REQUIRED } from './door-arguments'

interface FormDeclaration extends OfTable {
  readonly title: string
  readonly questions: readonly Stored[]
  readonly presentation?: Stored
  readonly submission_cap?: number | null
  readonly quarantine_rule_id?: string | null
  readonly notify_rule_id?: string | null
  /** The form to change. Without it, a new form is made. */
  readonly form_id?: string | null
  readonly slug?: string | null
}

/**
 * The keys here decide what is sent: `argumentsWithDefaults` walks over them, so a member added to
 * `FormDeclaration` alone would never reach the door. Null counts as not given, so `presentation:
 * null` is sent as `{}`.
 */
const FORM_DEFAULTS = {
  table_id: REQUIRED,
  title: REQUIRED,
  questions: REQUIRED,
  presentation: {},
  submission_cap: null,
  quarantine_rule_id: null,
  notify_rule_id: null,
  form_id: null,
  slug: null,
}

export const formDeclare = (core: ClientCore, form: FormDeclaration) =>
  core.ask<{ form_id: string }>('form_declare', argumentsWithDefaults(form, FORM_DEFAULTS), 'formDeclare')

export function bookingDeclare(
  core: ClientCore,
  booking: FormDeclaration & { readonly availability?: Stored; readonly home_id?: string | null },
) {
  // A booking takes everything that a form takes, plus two members of its own. Adding them to the
  // shared defaults is what gets them sent.
  const args = argumentsWithDefaults(booking, { ...FORM_DEFAULTS, availability: {}, home_id: null })
  return core.ask('booking_declare', args, 'bookingDeclare')
}

export interface Capture {
  readonly sheet_id: string
  /** A capture that is sent twice with the same key is written once. */
  readonly client_key: string
  readonly answers?: Stored
  readonly files?: readonly unknown[]
  readonly device?: unknown
  readonly captured_at?: string | null
  readonly location?: unknown
}

/**
 * `answers` is taken out of the capture because its argument is called `p_payload`, which the
 * naming by member would not produce.
 */
export async function captureSubmit(core: ClientCore, { answers = {}, ...capture }: Capture) {
  const defaults = {
    sheet_id: REQUIRED,
    client_key: REQUIRED,
    files: [],
    device: null,
    captured_at: null,
    location: null,
  }
  const args = { ...argumentsWithDefaults(capture, defaults), p_payload: answers }
  return mapData(await core.ask('capture_submit', args, 'captureSubmit'), (data): Stored | null => {
    // The door may answer with a list or a single row. An empty list gives `undefined` here, and
    // so a successful null.
    const row: unknown = Array.isArray(data) ? data[0] : data
    return isRecord(row) ? row : null
  })
}

interface ApprovalRequest {
  readonly subject_id: string
  readonly change: Stored
  readonly note?: string | null
  readonly approver_id?: string | null
  readonly origin?: string
  readonly conversation_id?: string | null
}

export function workApprovalRequest(core: ClientCore, request: ApprovalRequest) {
  const { change: given } = request
  // Only a proposed new field is rewritten, into the form that declaring a field uses. Other kinds
  // of change go through as given.
  const change = given.kind === 'field_add' ? { ...given, field: fieldDeclarationOf(recordOf(given.field)) } : given
  const defaults = {
    subject_id: REQUIRED,
    change,
    note: null,
    approver_id: null,
    origin: 'person',
    conversation_id: null,
  }
  // The rewritten change must come after the spread, or the one from the request would be sent in
  // its place.
  const args = argumentsWithDefaults({ ...request, change }, defaults)
  return core.ask('work_approval_request', args, 'workApprovalRequest')
}

/** These doors always return a row, or refuse. So a response without one is a fault, not "no such token". */
function firstRowOf(result: RecordsResult<unknown>, message: string, hint: string): RecordsResult<Stored> {
  // A refusal keeps its own code and message. Only a successful answer without a row becomes
  // 'internal', so callers can tell the two apart.
  if (!result.ok) return result
  const [row] = listOf(result.data)
  return isRecord(row) ? success(row) : failure({ code: 'internal', message, hint })
}

interface TokenWish {
  readonly mode: string
  readonly allowedOrigins?: readonly string[]
  readonly formId?: string
  readonly savedViewId?: string
  readonly recordId?: string
  readonly expiresAt?: string
}

export async function anonTokenIssue(core: ClientCore, wish: TokenWish) {
  // Written out by hand because these members are in camel case: `argumentsWithDefaults` would
  // name the second one `p_allowedOrigins`. What is left out is sent as null.
  const args = {
    p_mode: wish.mode,
    p_allowed_origins: wish.allowedOrigins ?? null,
    p_form_id: wish.formId ?? null,
    p_saved_view_id: wish.savedViewId ?? null,
    p_record_id: wish.recordId ?? null,
    p_expires_at: wish.expiresAt ?? null,
  }
  return firstRowOf(
    await core.ask('anon_token_issue', args, 'anonTokenIssue'),
    'custom.anon_token_issue returned no token, which it cannot do — it either mints one or raises.',
    "Nothing was issued. Do not retry blindly: something between this client and the store changed the answer's shape.",
  )
}

/**
 * A successful result holds the binding that the store found. A caller must treat every failure as
 * unverified, including the 'internal' one for an answer without a row.
 */
export async function anonTokenVerify(
  core: ClientCore,
  token: { readonly secret: string; readonly origin: string; readonly requiredMode?: string },
) {
  const args = { p_secret: token.secret, p_origin: token.origin, p_required_mode: token.requiredMode ?? null }
  return firstRowOf(
    await core.call('anon_token_verify', args, 'anonTokenVerify'),
    'custom.anon_token_verify returned no binding, which it cannot do — it either answers or raises.',
    "Treat this as unverified. It is reported rather than read as 'not valid', because those are different sentences.",
  )
}
