import type { CredentialSource } from '../credentials'

export type HeaderRecord = Readonly<Record<string, string>>

export interface UploadProgress {
  readonly loaded: number
  /** 0 when the size is not known. */
  readonly total: number
}

export interface BackendRequest {
  readonly url: string
  readonly method: string
  readonly headers?: HeaderRecord | (() => HeaderRecord | undefined | Promise<HeaderRecord | undefined>)
  /** These replace all other headers of the same name, even the credential's, except for the content type. */
  readonly overHeaders?: HeaderRecord
  /** Sent as it is where `fetch` can do that, else as JSON. A GET or HEAD has no body. */
  readonly body?: unknown
  readonly signal?: AbortSignal
  /** Once aborted, nothing more is sent. Unlike `signal`, it does not abort a request that was sent already. */
  readonly sendGate?: AbortSignal
  readonly onUploadProgress?: (progress: UploadProgress) => void
  readonly fetchOptions?: RequestInit
  readonly fetchImpl?: (url: string, options: RequestInit) => Promise<Response>
  /** For an address that only `fetchImpl` can reach. An upload's progress is then told once, at its end. */
  readonly uploadsThroughFetch?: boolean
  /** The longest wait for the response's headers. */
  readonly connectTimeoutMs?: number
  /** A second limit for the same wait. */
  readonly totalTimeoutMs?: number | null
  /** How often a GET or HEAD is tried while the network fails. Once by default. */
  readonly retryAttempts?: number
  /** The response is a stream, which is never requested twice. */
  readonly stream?: boolean
}

export interface SendOptions {
  readonly credentials?: CredentialSource
  /** How long to wait for the credentials to be ready, and for a function that makes the headers. */
  readonly readyTimeoutMs?: number
  /** Renews the credential after a 401, and returns whether it did. */
  readonly refreshCredentials?: () => Promise<boolean>
}

export interface BackendResponse {
  readonly response: Response
  /** Aborts the request and the reading of its body. */
  readonly controller: AbortController
}

/** A request as it is sent. */
export interface Outgoing {
  readonly method: string
  readonly headers: HeaderRecord
  readonly body: RequestInit['body']
}
