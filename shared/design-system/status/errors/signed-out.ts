import { fieldOf, textFieldOf } from '@quendal/kit/unknown-value'

const SIGNED_OUT_CODES = [
  'not_signed_in',
  'sign_in_required',
  'session_required',
  'signed_out',
  'guest_not_for_crawlers',
]
const CAUSES_READ = 3

/** Whether the error, or one of its nearest causes, says that nobody is signed in. */
export function isSignedOutError(error: unknown): boolean {
  for (let depth = 0, link = error; depth <= CAUSES_READ; depth++, link = fieldOf(link, 'cause')) {
    if (fieldOf(link, 'signedOut') === true || fieldOf(link, 'name') === 'NotAuthenticatedError') return true
    if (SIGNED_OUT_CODES.includes(textFieldOf(link, 'code'))) return true
  }
  return false
}
