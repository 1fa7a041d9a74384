import type { MediaRef } from './media-client'

type Maybe<Value> = Value | null | undefined

/** What tells media apart: with another key everything begins anew. */
export function mediaRefKey(ref: Maybe<MediaRef>): string {
  if (ref === null || ref === undefined) return '<none>'
  if (typeof ref === 'string') return `s:${ref}`
  const type = ref.mime_type ?? ''
  if ('file_id' in ref) return `id:${ref.file_id}:${type}${ref.version === undefined ? '' : `:v${ref.version}`}`
  return 'url' in ref ? `url:${ref.url}:${type}` : '<empty-ref>'
}

/** What media are called in reports. A query may hold a signature, and is never told. */
export function mediaRefLabel(ref: Maybe<MediaRef>, address?: string | null): string {
  if (ref && typeof ref === 'object' && 'file_id' in ref) return `file:${ref.file_id}`
  const text = (typeof ref === 'string' ? ref : ref?.url) || address
  if (!text) return '<unknown-media>'
  if (text.startsWith('blob:')) return 'blob:object-url'
  const url = URL.parse(text)
  // A "data:" address is all content.
  if (url && url.origin !== 'null') return `url:${url.origin}${url.pathname}`
  return url ? `url:${url.protocol}` : `ref:${text.replace(/[?#].*$/s, '')}`
}

/** An address of the web, also through the platform's proxy for pictures. */
export const isWebMediaUrl = (address: string): boolean =>
  /^https?:\/\//i.test(address) || /^\/api\/image-proxy\?(?:[^#]*&)?url=/.test(address)
