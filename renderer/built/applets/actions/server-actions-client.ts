// The platform's actions, one endpoint each. What the server refuses is a result; what could not be asked for is thrown.
import type { OrvekTransport, TransportRequest } from '@quendal/backend/transport'
import { serverErrorCode, serverErrorMessage } from '@quendal/backend/wire'
import { transportForOrganization } from '@quendal/intelligence/requests/for-organization'
import { eventUserMessage } from '@quendal/intelligence/requests/server-words'
import type { RunStreamEnvelope } from '@quendal/intelligence/streams/envelope'
import { encodePathSegment } from '@quendal/intelligence/streams/request'
import { noteActionRefusal } from '@quendal/kit/job-errors'
import { isNetworkFailure } from '@quendal/kit/net-errors'
import { parseJson } from '@quendal/kit/parse-json'
import { fieldOf, isFiniteNumber, isRecord, textFieldOf } from '@quendal/kit/unknown-value'
import { withoutUndefined } from '@quendal/kit/without-undefined'
import type { ActionRequest, ActionRunner, ActionRunResult } from '../host/ports'
import { bodyTextOf } from './body-text'
import { isEventStream, readEnvelopes } from './event-stream-text'
import { actionRunResultOf } from './run-result'

const UNREACHABLE = 'The server could not be reached.'

/**
 * An error without `status` means that no refusal came from the server, and `interpreted` throws
 * it. `detail` holds what the server said, kept so that the code and the missing inputs can still
 * be read from it.
 */
type RawAnswer =
  | { readonly data: unknown }
  | { readonly error: { readonly status?: number; readonly message: string; readonly detail?: unknown } }

/** The server could not be asked, or its answer makes no sense. Nobody knows then whether it has acted. */
class ActionNotAnswered extends Error {
  override readonly name = 'ActionNotAnswered'

  constructor(
    message: string,
    readonly status?: number,
  ) {
    super(message)
  }
}

/**
 * Keeps the whole detail beside the message, because `interpreted` later looks there for the code
 * and the missing inputs.
 */
const refusedWith = (status: number, detail: unknown): RawAnswer => ({
  error: { status, message: serverErrorMessage(detail) ?? `The server answered ${status}.`, detail },
})

/**
 * Brings an error event into the shape of a refused response, with its code under `error` in the
 * detail. An empty `code` counts as absent, hence `||`, and `error_type` is tried next.
 */
function errorOfEvent(event: RunStreamEnvelope, status: number, unsaid: string): RawAnswer {
  const message = eventUserMessage(event) ?? unsaid
  const code = textFieldOf(event.data, 'code') || textFieldOf(event.data, 'error_type')
  return { error: { status, message, detail: { ...(code && { error: code }), message } } }
}

/**
 * The last matching data event wins, so a later one replaces what an earlier one said.
 */
const dataOf = (envelopes: readonly RunStreamEnvelope[], isAnswer: (data: unknown) => boolean) =>
  envelopes.findLast(({ event, data }) => event === 'data' && isRecord(data) && isAnswer(data))?.data

async function readRunAnswer(response: Response): Promise<RawAnswer> {
  const body = await bodyTextOf(response)
  if (!isEventStream(response.headers.get('content-type'), body)) {
    const parsed = parseJson(body) ?? null
    return response.ok ? { data: parsed } : refusedWith(response.status, parsed)
  }
  const envelopes = await readEnvelopes(body)
  // One error event decides the answer, even if the stream also carried data or the response
  // itself was ok.
  const error = envelopes.find(({ event }) => event === 'error')
  if (error) {
    const named = fieldOf(fieldOf(error.data, 'details'), 'status')
    // The status named in the event goes before that of the response. An ok response whose event
    // names none counts as 400 and so becomes a refusal, while 200 with a named 503 stays 503 and
    // is thrown by `interpreted`.
    const status = isFiniteNumber(named) ? named : response.ok ? 400 : response.status
    return errorOfEvent(error, status, 'The server could not run this Action.')
  }
  // Data events without a `status` are no run result. If none has one, the error gets no status
  // either, so the run counts as unanswered and not as refused.
  const data = dataOf(envelopes, (one) => fieldOf(one, 'status') !== undefined)
  return data ? { data } : { error: { message: "The server's answer ended without a result for this Action." } }
}

/** Without a status, nobody has refused anything. A missing session is no word on what was asked. */
const isRefused = (status: number | undefined): boolean =>
  status !== undefined && status >= 400 && status < 500 && status !== 401

/**
 * Reads the outcome of an action that went on at the server. That can be refused, as while the action waits for its turn. It
 * has begun all the same, and whoever read that it was refused would have it done a second time.
 */
async function readRejoinAnswer(response: Response, begun: RawAnswer): Promise<RawAnswer> {
  const body = await bodyTextOf(response)
  // With `begun` handed back, the second call of `interpreted` in `run` gives the same started
  // result as the first.
  if (isRefused(response.status)) return begun
  // What gets here, such as 401 or 500, is outside `isRefused` and is thrown later.
  if (!response.ok) return refusedWith(response.status, parseJson(body))
  const envelopes = await readEnvelopes(body)
  const error = envelopes.find(({ event }) => event === 'error')
  // 422 lies in the range of refusals, so an action that failed on its way is told as a result.
  // Without a status it would be thrown as unanswered.
  if (error) return errorOfEvent(error, 422, 'The server could not finish this Action.')
  // Here the data is the action's own output and not a run result, so any record will do, and it
  // is wrapped below as a finished run for `actionRunResultOf` to read.
  const output = dataOf(envelopes, () => true)
  return output
    ? { data: { status: 'done', message: '', receipts: [], output } }
    : { error: { message: 'The Action finished without an answer.' } }
}

/**
 * Looks at the top level, then in `detail`, then in `details`, and takes the first `missing` that
 * is an array, even an empty one.
 */
function missingInputsOf(detail: unknown): readonly unknown[] | undefined {
  const layers = [detail, fieldOf(detail, 'detail'), fieldOf(detail, 'details')]
  return layers.map((layer) => fieldOf(layer, 'missing')).find(Array.isArray)
}

/**
 * Decides between result and exception for both the run and its rejoin. The test is for the key
 * `data` and not for its value, since a body can come out as null.
 */
function interpreted(name: string, answer: RawAnswer): ActionRunResult {
  if ('data' in answer) {
    const result = actionRunResultOf(answer.data)
    if (!result) throw new ActionNotAnswered(`POST /actions/${name}/run did not answer with a run result.`)
    return result
  }
  const { status, message, detail } = answer.error
  const code = serverErrorCode(detail)
  // Noted before the next line may throw, so unanswered runs are noted as well as refused ones.
  noteActionRefusal({ action: name, code, message })
  if (!isRefused(status)) throw new ActionNotAnswered(message, status)
  const missing = missingInputsOf(detail)
  return { status: 'refused', message, receipts: [], ...(code && { code }), ...(missing && { missing }) }
}

/** They are told to whoever asked, so they are no problem of the connection. */
const REFUSALS = [400, 402, 403, 404, 409, 422]

export function createServerActionsClient(transport: OrvekTransport): ActionRunner {
  // Doesn't reject when the request or the reading fails: both become an error without a status,
  // which `interpreted` then throws.
  async function post(
    to: OrvekTransport,
    path: string,
    body: object,
    headers: TransportRequest['headers'],
    read: (response: Response) => Promise<RawAnswer>,
  ): Promise<RawAnswer> {
    try {
      const request = {
        method: 'POST',
        headers: { 'Content-Type': 'application/json', ...headers },
        body: JSON.stringify(body),
        expectedErrorStatuses: REFUSALS,
      }
      // The outer `await` is needed: without it, a failure inside `read` would get past the
      // `catch`.
      return await read(await to.fetch(path, request))
    } catch (failure) {
      // "Load failed" tells people nothing.
      const said = isNetworkFailure(failure) ? '' : textFieldOf(failure, 'message')
      return { error: { message: said || UNREACHABLE } }
    }
  }

  function ask(to: OrvekTransport, request: ActionRequest) {
    // Without a key from the caller each run gets a new one. Whoever repeats a run and wants it to
    // go out under the same key has to pass that key.
    const { name, input, by, surface_name, policy, idempotencyKey = crypto.randomUUID() } = request
    const body = withoutUndefined({ input, by, surface_name, policy })
    const headers = { 'X-Idempotency-Key': idempotencyKey }
    return post(to, `/actions/${encodePathSegment(name)}/run`, body, headers, readRunAnswer)
  }

  return {
    async run(request) {
      const to = transportForOrganization(transport, request.organizationId)
      const begun = await ask(to, request)
      const result = interpreted(request.name, begun)
      // Only a started operation linked to an action has an outcome to wait for here. Other
      // results, refusals included, are returned after the first request.
      if (result.status !== 'started' || result.operation.linkKind !== 'action') return result
      const path = `/runtime/operations/${encodePathSegment(result.operation.requestId)}/rejoin`
      const readOutcome = (response: Response) => readRejoinAnswer(response, begun)
      // Goes through the same organization's transport as the run. If the connection fails here,
      // `run` throws although the action has begun.
      return interpreted(request.name, await post(to, path, {}, {}, readOutcome))
    },
  }
}
