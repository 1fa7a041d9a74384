import type { HeaderRecord, Outgoing } from './request'

/** A body that may be large, so that sending it takes far longer than connecting. */
export const isBulkBody = (body: unknown) =>
  ArrayBuffer.isView(body) || [Blob, FormData, ArrayBuffer, ReadableStream].some((kind) => body instanceof kind)

export function encodeBody(body: unknown): { readonly body: Outgoing['body']; readonly contentType?: HeaderRecord } {
  if (body === undefined || body === null) return { body: undefined }
  if (typeof body === 'string' || body instanceof URLSearchParams || isBulkBody(body)) {
    return { body: body as Outgoing['body'] }
  }
  return { body: JSON.stringify(body), contentType: { 'Content-Type': 'application/json' } }
}

/** The size in bytes; 0 when it cannot be told. */
export function sizeOfBody(body: unknown): number {
  if (typeof body === 'string') return new TextEncoder().encode(body).length
  if (body instanceof Blob) return body.size
  return body instanceof ArrayBuffer || ArrayBuffer.isView(body) ? body.byteLength : 0
}

/** Frees the connection of a response that nobody will read. */
export function discardBody(response: Response): void {
  // A body that is already closed or being read needs no cancelling.
  response.body?.cancel().catch(() => {})
}
