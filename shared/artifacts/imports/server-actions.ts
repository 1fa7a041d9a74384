import type { OrvekTransport } from '@quendal/backend/transport'
import { OrvekApiError, serverErrorMessage } from '@quendal/backend/wire'
import type { ActionRunner } from '@quendal/data/tasks'
import { encodePathSegment } from '@quendal/intelligence/streams/request'
import { fieldOf, isRecord, textFieldOf } from '@quendal/kit/unknown-value'
import { withoutUnseenTexts } from '@quendal/kit/unseen-text'

/** The service sends a reason along with these, and the person is told it. */
const REFUSALS = [400, 402, 403, 404, 409, 422]

/** Has the platform's server make projects and tasks. */
export const serverActionRunner = (transport: OrvekTransport): ActionRunner => ({
  async run(action, organizationId, args, operationId) {
    const path = `/actions/${encodePathSegment(action)}/run`
    const response = await transport.fetch(path, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', 'X-Idempotency-Key': operationId },
      // An answer can hold letters that nobody sees. The person has agreed to what they saw, and others get to read it.
      body: JSON.stringify({ input: { ...withoutUnseenTexts(args), organization_id: organizationId } }),
      expectedErrorStatuses: REFUSALS,
    })
    const answer: unknown = await response.json().catch(() => undefined)
    if (response.ok) {
      const row = fieldOf(answer, 'output')
      return isRecord(row) ? { row } : { row: null, error: textFieldOf(answer, 'message') || null }
    }
    if (!REFUSALS.includes(response.status)) {
      throw new OrvekApiError({ status: response.status, path, serverDetail: answer })
    }
    return { row: null, error: serverErrorMessage(answer) ?? null, code: textFieldOf(answer, 'code') }
  },
})
