import { OrvekApiError } from '@quendal/backend/wire'
import { readServerCode } from '../requests/server-words'

/** What a gateway says when the service behind it gives no answer. */
const GATEWAY_FAILURES: readonly number[] = [502, 503, 504]

/** Whether the request may have arrived, and nobody knows. */
export function wasUnanswered(error: unknown): boolean {
  if (!(error instanceof OrvekApiError)) return true
  return GATEWAY_FAILURES.includes(error.status) && readServerCode(error) === null
}
