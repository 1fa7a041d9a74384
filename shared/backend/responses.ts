/*
 * Reads response bodies, choosing by content type for a success and leniently for an error, where
 * a body that is no JSON is kept as text.
 */
import { OrvekApiError } from './wire'

const BINARY_TYPES = /^(?:application\/(?:octet-stream|pdf|zip|gzip)$|(?:image|audio|video|font)\/)/

function isBinaryContentType(contentType: string): boolean {
  const [type = ''] = contentType.toLowerCase().split(';')
  // "image/svg+xml; charset=utf-8" is cut to "image/svg+xml", matches as an image, and is still
  // read as text because of "xml".
  return BINARY_TYPES.test(type.trim()) && !/json|xml/.test(type)
}

function jsonOrText(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}

export async function decodeResponse(response: Response, method: string): Promise<unknown> {
  // These responses carry no body, and parsing an empty one as JSON would throw.
  if (response.status === 204 || method.toUpperCase() === 'HEAD') return undefined
  const contentType = response.headers.get('content-type') ?? ''
  // A broken body under a JSON type rejects, unlike the lenient text path below.
  if (contentType.toLowerCase().includes('json')) return response.json()
  if (isBinaryContentType(contentType)) return new Uint8Array(await response.arrayBuffer())
  // Text that happens to parse is returned parsed: "42" becomes the number 42.
  return jsonOrText(await response.text())
}

export async function apiErrorOf(response: Response, path: string): Promise<OrvekApiError> {
  // When the body cannot be read, the status tells enough.
  const text = await response.text().catch(() => '')
  const serverDetail = text === '' ? undefined : jsonOrText(text)
  return new OrvekApiError({ status: response.status, path, headers: response.headers, serverDetail })
}
