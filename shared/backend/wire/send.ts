/*
 * Carries a backend request from its first checks to the response handed to the caller. `exchange`
 * prepares the body and headers once, adds the current credential and sends through `sendOnce`,
 * which picks an upload or a `fetch`. A request can go out again for three reasons: a read met a
 * network failure, a 401 was followed by a renewed credential, or a 503 says that nothing was done
 * yet. A body that is a stream is sent without the last two.
 */
import { nap } from '@quendal/kit/nap'
import { AbortedError, NetworkError, OfflineError } from '@quendal/kit/net-errors'
import { quietAnswer, quietGates, quietReaderOf } from '@quendal/kit/requests-while-quiet'
import { fieldOf, textFieldOf } from '@quendal/kit/unknown-value'
import { credentialToHeaders } from '../credentials'
import { discardBody, encodeBody, isBulkBody, sizeOfBody } from './body'
import { awaitCredentialsReady, mergeHeaders, resolveRequestHeaders, withoutHeaders } from './headers'
import type { BackendRequest, BackendResponse, Outgoing, SendOptions } from './request'
import { retryAfterMs, retryWithBackoff } from './retry'
import { fetchWithTimeouts } from './timed-fetch'
import { newUploadRequest, uploadWithProgress } from './upload'

export const CONNECT_WAIT_MS = 15_000
/**
 * The wait for the headers also covers sending the body, so a large upload needs far more than the
 * usual limit.
 */
const UPLOAD_WAIT_FLOOR_MS = 600_000
const UNAVAILABLE_PAUSE = { usualMs: 1000, leastMs: 500, mostMs: 3000 }

/** The server could not check who is asking, and so has done nothing yet. */
const RETRYABLE_UNAVAILABLE_CODES = [
  'session_authority_unavailable',
  'token_keys_unavailable',
  'api_key_authority_unavailable',
]

function throwIfAborted(signal: AbortSignal | undefined): void {
  if (signal?.aborted) throw new AbortedError(signal.reason)
}

/**
 * Runs anew for each attempt, so an abort of `sendGate` between attempts stops the next one.
 */
async function sendOnce(request: BackendRequest, outgoing: Outgoing): Promise<BackendResponse> {
  throwIfAborted(request.signal)
  throwIfAborted(request.sendGate)
  const { body } = outgoing
  const { connectTimeoutMs = CONNECT_WAIT_MS, onUploadProgress } = request
  const uploadWaitMs = request.totalTimeoutMs ?? Math.max(connectTimeoutMs, UPLOAD_WAIT_FLOOR_MS)
  const tellsProgress = onUploadProgress !== undefined && body !== undefined
  // When no upload request can be had, the body goes through `fetch` below and progress is told
  // once, at the end.
  const upload =
    tellsProgress && !request.uploadsThroughFetch && !(body instanceof ReadableStream) && newUploadRequest()
  if (upload) return uploadWithProgress(upload, request, outgoing, uploadWaitMs)

  const received = await fetchWithTimeouts(request, outgoing, isBulkBody(body) ? uploadWaitMs : connectTimeoutMs)
  if (tellsProgress) {
    const size = sizeOfBody(body)
    onUploadProgress({ loaded: size, total: size })
  }
  return received
}

async function isRetryableUnavailable(response: Response): Promise<boolean> {
  if (response.status !== 503) return false
  // Reading uses up a body, so a copy is read and the caller can still read the original. A body
  // that is not JSON counts as not retryable.
  const said: unknown = await response
    .clone()
    .json()
    .catch(() => undefined)
  const code = textFieldOf(said, 'code') || textFieldOf(said, 'error')
  return fieldOf(said, 'retryable') === true && RETRYABLE_UNAVAILABLE_CODES.includes(code)
}

async function exchange(request: BackendRequest, options: SendOptions): Promise<BackendResponse> {
  const { signal, retryAttempts = 1 } = request
  const { credentials, readyTimeoutMs, refreshCredentials } = options
  const method = request.method.toUpperCase()
  const onlyReads = method === 'GET' || method === 'HEAD'
  const { body, contentType } = encodeBody(onlyReads ? undefined : request.body)
  await awaitCredentialsReady(credentials, readyTimeoutMs)
  const given = await resolveRequestHeaders(request, readyTimeoutMs)
  // The content type must go on matching the body as `encodeBody` made it.
  const over = withoutHeaders(request.overHeaders, ['content-type'])

  // Asks for the credential at each call, so that the send after a 401 carries the renewed one.
  const withCredential = async (): Promise<Outgoing> => {
    const identity = credentialToHeaders(await credentials?.get())
    return { method, body, headers: mergeHeaders(contentType, given, identity, over) }
  }
  // Each call has its own count of attempts: with `retryAttempts` at 3, the send after a 401 may
  // again take three.
  const send = (outgoing: Outgoing) =>
    retryWithBackoff(() => sendOnce(request, outgoing), {
      attempts: onlyReads && !request.stream ? retryAttempts : 1,
      retryOn: (failure) => failure instanceof NetworkError || failure instanceof OfflineError,
      signal,
    })

  let outgoing = await withCredential()
  let received = await send(outgoing)
  // A stream was used up by the first send.
  if (body instanceof ReadableStream) return received
  if (received.response.status === 401 && (await refreshCredentials?.())) {
    discardBody(received.response)
    outgoing = await withCredential()
    received = await send(outgoing)
  }
  // Comes after the 401 step, so a 503 that answers the renewed request is handled too.
  if (!(await isRetryableUnavailable(received.response))) return received
  discardBody(received.response)
  await nap(retryAfterMs(received.response, UNAVAILABLE_PAUSE), signal)
  return send(outgoing)
}

/** Every request to the backend services is sent from here. The response is returned whatever its status. */
export async function sendBackendRequest(request: BackendRequest, options: SendOptions = {}): Promise<BackendResponse> {
  // Checked first, so a quiet application neither waits for credentials nor renews them.
  if (quietGates(request.url)) {
    return { response: quietAnswer(quietReaderOf(request.url)), controller: new AbortController() }
  }
  throwIfAborted(request.signal)
  try {
    return await exchange(request, options)
  } catch (failure) {
    // An aborted wait rejects with the signal's reason. Callers get the same error for every abort instead.
    throwIfAborted(request.signal)
    throw failure
  }
}
