import { textOf } from '@quendal/kit/unknown-value'

/** What went wrong. The platform groups its rows by these words, so one that is in use is never renamed. */
export type ErrorWord =
  | 'uncaught'
  | 'unhandled-rejection'
  | 'process-gone'
  | 'installed-apps-unreadable'
  | 'forced'
  | 'brand-unreadable'
  | 'error-ledger-unreadable'
  | 'icon-unreadable'
  | 'entry-not-written'
  | 'place-not-https'
  | 'could-not-open'
  | 'answer-challenged-kept-last'
  | 'answer-unread-kept-last'
  | 'load-failed'
  | 'page-gone'
  | 'page-unresponsive'
  | 'page-refused'
  | 'refused-scheme'
  | 'refused-frame'
  | 'sign-out-failed'
  | 'sign-out-not-ended'
  | 'cookies-not-written'
  | 'sign-in-not-started'
  | 'session-unreadable'
  | 'sign-in-not-carried'
  | 'sign-in-code-unasked'
  | 'sign-in-not-landed'
  | 'sign-in-failed'
  | 'person-not-read'
  | 'password-sign-in-failed'
  | 'create-account-failed'
  | 'code-sign-in-failed'
  | 'code-mail-failed'
  | 'suggestion-not-opened'
  | 'built-applet-not-added'
  | 'unknown-section'
  | 'link-not-checked'
  | 'remove-failed'
  | 'face-not-drawn'
  | 'launcher-not-made'
  | 'launcher-not-removed'
  | 'keep-in-dock-failed'
  | 'chat-organization-not-set'
  | 'switch-held'
  | 'switch-forget-failed'
  | 'switch-remove-failed'
  | 'switch-retry-failed'

export interface ErrorRecord {
  readonly what: ErrorWord
  readonly message: string
  /** An error's class name, an exit code, a load error's number or an HTTP status. */
  readonly code?: string | null
  /** The address that it happened on. */
  readonly route?: string | null
  readonly stack?: string | null
  /** An installed app's key, or "account". The row is delivered only as the person signed in there. */
  readonly profile?: string | null
  readonly context?: Readonly<Record<string, unknown>>
}

/** Never throws and never waits. */
export type RecordError = (input: ErrorRecord) => void

/** Runs a step whose failure nobody can act on. It goes into the ledger as text, and the caller goes on. */
export async function recording(
  record: RecordError,
  as: Pick<ErrorRecord, 'what' | 'profile'>,
  step: () => unknown,
): Promise<void> {
  try {
    await step()
  } catch (error) {
    record({ ...as, message: textOf(error) })
  }
}
