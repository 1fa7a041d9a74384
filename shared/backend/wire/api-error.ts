import { fieldOf, textFieldOf } from '@quendal/kit/unknown-value'

/** Sentences that say nothing about what went wrong. Any other sentence of the same body is preferred. */
const GENERIC_SERVER_PHRASES = [
  /failed unexpectedly/i,
  /^something went wrong/i,
  /please try again(?: later)?\.?$/i,
  /^request failed\b/i,
  /^unknown (?:streaming )?error/i,
  /^internal server error\.?$/i,
  /please check your input/i,
]
const SERVER_ERROR_CODE_PATTERN = /^[a-z][a-z0-9_.:-]*$/

function joined(list: unknown, sentenceOf: (item: unknown) => string): string {
  return Array.isArray(list) ? list.map(sentenceOf).filter(Boolean).join('; ') : ''
}

function fieldProblem(item: unknown): string {
  const [field, message] = [textFieldOf(item, 'field'), textFieldOf(item, 'message')]
  return field && message ? `${field}: ${message}` : message
}

/** The best sentence for people in a server's error body. */
export function serverErrorMessage(body: unknown): string | undefined {
  const detail = fieldOf(body, 'detail')
  const sentences = [
    textFieldOf(body, 'user_message'),
    textFieldOf(body, 'message'),
    joined(fieldOf(body, 'details'), fieldProblem),
    textFieldOf(detail, 'message') || textFieldOf(detail, 'user_message'),
    textFieldOf(body, 'detail'),
    joined(detail, (item) => textFieldOf(item, 'msg')),
  ].filter((sentence) => sentence.trim() !== '')
  return sentences.find((sentence) => !GENERIC_SERVER_PHRASES.some((phrase) => phrase.test(sentence))) ?? sentences[0]
}

export function serverErrorCode(body: unknown): string | null {
  for (const part of [body, fieldOf(body, 'detail')]) {
    const [code, error] = [textFieldOf(part, 'code'), textFieldOf(part, 'error')]
    if (code.trim() !== '') return code
    if (SERVER_ERROR_CODE_PATTERN.test(error)) return error
  }
  return null
}

export interface RefusedCall {
  readonly status: number
  readonly path: string
  /** The response's body, as JSON if possible, else as text. */
  readonly serverDetail?: unknown
  readonly headers?: Headers
  readonly message?: string
}

/** A backend service has responded with an error. */
export class OrvekApiError extends Error {
  override readonly name = 'OrvekApiError'
  readonly status: number
  readonly path: string
  readonly serverDetail: unknown
  readonly code: string | null
  declare readonly headers?: Headers

  constructor({ status, path, serverDetail, headers, message }: RefusedCall) {
    super(message ?? serverErrorMessage(serverDetail) ?? `HTTP ${status}`)
    this.status = status
    this.path = path
    this.serverDetail = serverDetail
    this.code = serverErrorCode(serverDetail)
    if (headers) this.headers = headers
  }
}

export interface BackendFailure {
  readonly code: string
  /** For the log. */
  readonly detail: string
  /** For people. */
  readonly userMessage: string
  readonly details?: unknown
  readonly requestId?: string
  readonly status?: number | null
}

/** A backend service reports a failure in its own form, such as inside a stream that has begun well. */
export class BackendApiError extends Error {
  override readonly name = 'BackendApiError'
  readonly code: string
  readonly detail: string
  readonly userMessage: string
  readonly details: unknown
  readonly requestId: string
  readonly status: number | null

  constructor({ code, detail, userMessage, details = null, requestId = '', status = null }: BackendFailure) {
    super(userMessage)
    this.code = code
    this.detail = detail
    this.userMessage = userMessage
    this.details = details
    this.requestId = requestId
    this.status = status
  }

  toJSON() {
    const { code, detail, userMessage, details, requestId } = this
    return { error: code, message: detail, user_message: userMessage, details, request_id: requestId }
  }
}
