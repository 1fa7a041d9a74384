import { fieldOf, textFieldOf } from '@quendal/kit/unknown-value'
import type { ChangeReceipt } from '../receipts/receipt'

const NO_SESSION_CODES: readonly unknown[] = ['PGRST301', 'PGRST303', '28000']
const NO_SESSION_WORDS =
  /^your session expired|auth session missing|jwt expired|no api key found|refresh_token_not_found|invalid claim: missing sub claim/i

export const isNoSessionFailure = (error: unknown) =>
  NO_SESSION_CODES.includes(fieldOf(error, 'code')) ||
  fieldOf(error, 'name') === 'SessionUnavailableError' ||
  NO_SESSION_WORDS.test(textFieldOf(error, 'message'))

/** How the listener's console lines name a record. */
export const recordName = ({ record_type, record_id }: ChangeReceipt) => `${record_type} ${record_id}`

/** Runs one re-read that a receipt has caused, and returns whether it succeeded. A failure is logged. */
export async function tryReread(receipt: ChangeReceipt, reread: () => unknown): Promise<boolean> {
  try {
    await reread()
    return true
  } catch (failure) {
    const subject = `change-listener: a re-read of ${recordName(receipt)}`
    if (isNoSessionFailure(failure)) {
      console.warn(`${subject} waited on a session; it reads again when the session is back`, failure)
    } else {
      console.error(`${subject} failed`, failure)
    }
    return false
  }
}
