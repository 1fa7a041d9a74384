/*
 * Turns whatever was thrown while annotations were read or written into a SidecarError with a
 * sentence for the person. sidecarErrorOf reduces the unknown value to a Failure, then explain
 * tries its cases from top to bottom, and the first that fits gives the sentence and the facts
 * about retrying or signing in. What fits nowhere gets a general sentence, with a brief reason if
 * there is one.
 */
import { capitalize } from '@quendal/kit/capitalize'
import { fieldOf, textFieldOf } from '@quendal/kit/unknown-value'
import { annotationsSessionAttached } from './annotation-access'
import { SidecarError, type SidecarErrorFacts } from './sidecar-error'

interface Failure {
  readonly code: unknown
  readonly status: unknown
  readonly text: string
  readonly name: string
  readonly signedOut: boolean
}

function read(raw: unknown): Failure {
  const code = fieldOf(raw, 'code')
  // A failure wrapped as 'internal' has the telling code one level down: { code: 'internal',
  // detail: { code: 'PT409' } } is read as PT409. Without an inner code, 'internal' stays.
  const inner = code === 'internal' ? textFieldOf(fieldOf(raw, 'detail'), 'code') : ''
  return {
    code: inner || code,
    status: fieldOf(raw, 'status'),
    text: typeof raw === 'string' ? raw : textFieldOf(raw, 'message'),
    name: textFieldOf(raw, 'name'),
    signedOut: fieldOf(raw, 'signedOut') === true,
  }
}

const NO_SESSION: readonly unknown[] = ['PGRST301', 'PGRST303', '28000']
const NO_FUNCTION: readonly unknown[] = ['PGRST202', '42883']
const UNKNOWN_LINK = /Unknown association type: (\S+) -> (\S+)/
const REFUSED = /permission|not allowed|forbidden|cannot comment|may not/i
const TEXT_MOVED = /invalid text_anchor|passage is invalid/i
const UNREGISTERED = /not a registered entity type|registered entity/i
const UNREACHABLE = /failed to fetch|network|load failed|timeout|timed out|aborted|\b50[234]\b/i

function isSignedOut({ code, status, text, signedOut }: Failure): boolean {
  if (signedOut || NO_SESSION.includes(code)) return true
  // 42501 alone is ambiguous: with status 401 it counts as signed out, while with 403 it is left
  // to the refusal in explain, unless the text denies a function and no session is attached.
  if (code !== '42501') return false
  return status === 401 || (text.includes('permission denied for function') && !annotationsSessionAttached())
}

/**
 * An empty code counts, but an absent one does not, since that may still be a plain refusal.
 */
const isUnreachable = ({ code, status, text }: Failure) =>
  UNREACHABLE.test(text) || code === '' || (typeof status === 'number' && status >= 500)

function withArticle(entityType: string): string {
  // Underscores become spaces first, because \b finds no boundary between hr and an underscore:
  // hr_review_cycle gives "an hr review cycle".
  const words = entityType.replaceAll('_', ' ')
  return `${/^([aeiou]|hr\b)/i.test(words) ? 'an' : 'a'} ${words}`
}

/** A short name for a refusal without useful words, such as "HTTP 500". */
function reasonOf({ code, status, name }: Failure): string {
  if (typeof code === 'string' && code) return `error ${code}`
  if (typeof status === 'number') return `HTTP ${status}`
  return name === 'Error' ? '' : name
}

function explain(action: string, failure: Failure): [string, Omit<SidecarErrorFacts, 'raw'>?] {
  const { code, text } = failure
  const link = UNKNOWN_LINK.exec(text)
  if (link) {
    const [from, to] = link.slice(1).map(withArticle)
    const sentence = `Linking ${from} to ${to} isn't set up yet, so ${action} did not go through. Pick another kind of record, or ask an admin to allow this link.`
    return [sentence, { retryable: false }]
  }
  // This has to precede the refusal below, which takes any 42501 that is left.
  if (isSignedOut(failure)) {
    const sentence = `You're signed out, so ${action} did not go through. Sign in again — your text is kept here.`
    return [sentence, { signedOut: true }]
  }
  if (code === '42501' || REFUSED.test(text)) {
    const sentence = `You can’t do this here, so ${action} did not go through. Ask the owner to share it with you.`
    return [sentence, { retryable: false }]
  }
  if (code === '23514' || TEXT_MOVED.test(text)) {
    return [
      `The text changed while you were working, so ${action} did not go through. Select the passage again and retry.`,
    ]
  }
  if (UNREGISTERED.test(text)) {
    return [
      `This kind of record can't take links or private notes in this version of the app yet, so ${action} did not go through. It will work after the next app update.`,
    ]
  }
  if (code === 'PT409' || text.includes('changed since you opened it')) {
    const sentence = `Someone changed this text after you opened it, so ${action} did not go through. Its newest version is reloading — try again on that.`
    return [sentence, { retryable: false }]
  }
  if (NO_FUNCTION.includes(code)) {
    const sentence = `This part isn't switched on yet, so ${action} did not go through. Your text is kept here.`
    return [sentence, { retryable: false }]
  }
  if (isUnreachable(failure)) {
    // The caller's wording decides here: only an action that begins with loading or reading is
    // told as having changed nothing.
    const outcome = /^(loading|reading)/.test(action)
      ? 'Nothing was changed — try again.'
      : 'It may or may not have been saved — Retry is safe and never makes a second copy.'
    return [`We couldn't reach the server while ${action}. ${outcome}`]
  }
  const reason = reasonOf(failure)
  return [
    reason
      ? `${action} did not go through — the server refused it (${reason}). Retry, or reload the page if it keeps happening.`
      : `${action} did not go through — the server refused it without saying why. Retry, or reload the page if it keeps happening.`,
  ]
}

/** The failure in words. `action` says in lower case what was being done, as in "loading the comments". */
export function sidecarErrorOf(action: string, raw: unknown): SidecarError {
  // Passed through twice, a failure keeps its first sentence and is logged once.
  if (raw instanceof SidecarError) return raw
  console.error(`[annotations] ${action} failed`, raw)
  const [sentence, facts] = explain(action, read(raw))
  // Some sentences begin with the lower-case action, hence the capital. Where explain gives no
  // facts, the constructor's defaults hold: retryable, not signed out.
  return new SidecarError(capitalize(sentence), { raw, ...facts })
}
