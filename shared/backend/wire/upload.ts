import { AbortedError, isOffline, NetworkError, OfflineError, TotalTimeoutError } from '@quendal/kit/net-errors'
import type { BackendRequest, BackendResponse, Outgoing } from './request'

/** What is used of `XMLHttpRequest`. Written out because the desktop process compiles this without the DOM. */
interface UploadRequest extends EventTarget {
  readonly upload: {
    onprogress: ((event: { loaded: number; total: number; lengthComputable: boolean }) => void) | null
  }
  readonly status: number
  readonly statusText: string
  readonly response: ArrayBuffer | null
  responseType: string
  timeout: number
  open(method: string, url: string): void
  setRequestHeader(name: string, value: string): void
  getAllResponseHeaders(): string
  send(body: unknown): void
  abort(): void
}

const STATUSES_WITHOUT_BODY = [204, 205, 304]

/** Only a page has one. `fetch` cannot tell how much of a body has left. */
export function newUploadRequest(): UploadRequest | undefined {
  const page = globalThis as unknown as { readonly XMLHttpRequest?: new () => UploadRequest }
  return page.XMLHttpRequest && new page.XMLHttpRequest()
}

function responseOf(sent: UploadRequest): Response {
  const headers = new Headers()
  for (const [, name = '', value = ''] of sent.getAllResponseHeaders().matchAll(/^([\w-]+):(.*)$/gm)) {
    headers.append(name, value.trim())
  }
  const status = sent.status || 200
  const body = STATUSES_WITHOUT_BODY.includes(status) ? null : sent.response
  return new Response(body, { status, statusText: sent.statusText, headers })
}

export async function uploadWithProgress(
  sent: UploadRequest,
  { url, signal, onUploadProgress }: BackendRequest,
  { method, headers, body }: Outgoing,
  waitMs: number,
): Promise<BackendResponse> {
  sent.open(method, url)
  sent.responseType = 'arraybuffer'
  sent.timeout = waitMs
  for (const [name, value] of Object.entries(headers)) sent.setRequestHeader(name, value)
  let loaded = 0
  sent.upload.onprogress = (event) => {
    loaded = Math.max(loaded, event.loaded)
    onUploadProgress?.({ loaded, total: event.lengthComputable ? event.total : 0 })
  }

  const { promise: arrived, resolve, reject } = Promise.withResolvers<unknown>()
  const abort = () => sent.abort()
  sent.addEventListener('load', resolve)
  sent.addEventListener('error', () =>
    reject(isOffline() ? new OfflineError() : new NetworkError('Network request failed')),
  )
  sent.addEventListener('timeout', () => reject(new TotalTimeoutError(waitMs)))
  sent.addEventListener('abort', () => reject(new AbortedError(signal?.reason)))
  signal?.addEventListener('abort', abort)
  try {
    sent.send(body)
    await arrived
    // The body has arrived whole, so the controller has nothing left to abort.
    return { response: responseOf(sent), controller: new AbortController() }
  } finally {
    signal?.removeEventListener('abort', abort)
  }
}
