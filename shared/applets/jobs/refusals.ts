import type { DataPortError } from '@quendal/data/entity'
import { LOST_WRITE_SENTENCE, MAY_BE_SAVED } from '@quendal/data/wire/lost-write'
import { refusalLineText } from '@quendal/records-ui/refusals'
import type { AppletError } from '../contract'

const MAY_PASS = ['unreachable', 'timed_out', 'stale_read', 'store_not_served']

/** What a person reads of it. The store words its refusals for engineers; the port's own are complete sentences. */
function wordsOf(refusal: DataPortError): string {
  const { code, message, sqlstate } = refusal
  if (message === MAY_BE_SAVED) return LOST_WRITE_SENTENCE
  const isStores = sqlstate && code !== 'organization_required' && code !== 'permission_denied'
  return isStores ? refusalLineText({ ...refusal, code }) : message
}

/** A data port's refusal as an error for applets. */
export function appletErrorOf(refusal: DataPortError): AppletError {
  const { code, hint, diagnostic } = refusal
  const message = wordsOf(refusal)
  const details = [message !== refusal.message && refusal.message, hint, diagnostic].filter(Boolean).join(' · ')
  return {
    code,
    message,
    // After a write without an answer, trying again could save the same thing twice.
    retryable: MAY_PASS.includes(code) && refusal.message !== MAY_BE_SAVED,
    ...(details && { diagnostic: details }),
  }
}
