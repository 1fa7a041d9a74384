import { isAbort } from '@quendal/kit/is-abort'
import { fieldOf, isRecord } from '@quendal/kit/unknown-value'
import type { ServerRecord } from '../../turn/state'
import type { ScopedRequest, ScopeReading } from './scope-request'

const isReading = (value: unknown): value is ScopeReading => isRecord(value)

/** Whether the page wants nothing to be sent. */
const stopsSend = (failure: unknown) => isAbort(failure) || fieldOf(failure, 'refusesSend') === true

/** What the page says of itself at this moment; null when it says nothing. */
export async function readPage({ readScope, applicationScope, input }: ScopedRequest): Promise<ScopeReading | null> {
  const fixed = applicationScope ? { scope: applicationScope } : null
  if (!readScope) return fixed
  try {
    const reading = await readScope(input?.text ?? '')
    return isReading(reading) ? reading : null
  } catch (failure) {
    if (stopsSend(failure)) throw failure
    console.error('[engine] the page could not be read at this send: the turn goes without its live values', failure)
    return fixed
  }
}

/** Reads the page for somebody who needs its scope before the send, which then gets the same reading. */
export async function readPageOnce<Request extends ScopedRequest>(
  request: Request,
): Promise<{ readonly scope: ServerRecord; readonly request: Request }> {
  if (!request.readScope) return { scope: request.applicationScope ?? {}, request }
  const reading = await readPage(request)
  if (reading) return { scope: reading.scope ?? {}, request: { ...request, readScope: () => reading } }
  const { readScope: _, ...unread } = request
  // The type still holds, since `readScope` is optional.
  return { scope: {}, request: unread as Request }
}
