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
  /** These beat every other header, the credential's too, but never the content type. */
  readonly overHeaders?: HeaderRecord
  /** What `fetch` can send goes as it is, anything else as JSON. A GET or HEAD has none. */
  readonly body?: unknown
  readonly signal?: AbortSignal
  /** Once aborted, nothing more is sent. Unlike `signal`, it leaves a request that has left alone. */
  readonly sendGate?: AbortSignal
  readonly onUploadProgress?: (progress: UploadProgress) => void
  readonly fetchOptions?: RequestInit
  readonly fetchImpl?: (url: string, options: RequestInit) => Promise<Response>
  /** For an address that only `fetchImpl` can reach. An upload's progress is then told once, at its end. */
  readonly uploadsThroughFetch?: boolean
  /** Until the answer's headers arrive. */
  readonly connectTimeoutMs?: number
  /** A second bound on the same wait. */
  readonly totalTimeoutMs?: number | null
  /** How often a GET or HEAD is tried while the network fails. Once by default. */
  readonly retryAttempts?: number
  /** The answer is a stream, which is never asked for twice. */
  readonly stream?: boolean
}

export interface SendOptions {
  readonly credentials?: CredentialSource
  /** How long to wait for the credentials to be ready, and for a function that makes the headers. */
  readonly readyTimeoutMs?: number
  /** Renews the credential after a 401, and answers whether it did. */
  readonly refreshCredentials?: () => Promise<boolean>
}

export interface BackendAnswer {
  readonly response: Response
  /** Aborts the request and the reading of its body. */
  readonly controller: AbortController
}

/** A request as it leaves. */
export interface Outgoing {
  readonly method: string
  readonly headers: HeaderRecord
  readonly body: RequestInit['body']
}
