import { isUuid } from '@quendal/kit/format'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { isOwnHost } from '@quendal/kit/outbound'
import { isWithinDomain } from '@quendal/kit/own-domains'
import { settings } from '@quendal/settings'

/** Where a file of the platform is had from. */
export type PlatformSource =
  | { readonly kind: 'file_id'; readonly fileId: string }
  /** A file that anybody may see. */
  | { readonly kind: 'public_cdn'; readonly url: string }
  | { readonly kind: 'share_link'; readonly token: string }

export interface PlatformUrlClass {
  readonly source: PlatformSource
  readonly mime: string | null
  /** False when the address stops working after a while. */
  readonly durableUrl: boolean
}

const MIME_TYPES = new Map(
  Object.entries({
    png: 'image/png',
    jpg: 'image/jpeg',
    jpeg: 'image/jpeg',
    gif: 'image/gif',
    webp: 'image/webp',
    svg: 'image/svg+xml',
    pdf: 'application/pdf',
    mp3: 'audio/mpeg',
    wav: 'audio/wav',
    m4a: 'audio/mp4',
    ogg: 'audio/ogg',
    mp4: 'video/mp4',
    webm: 'video/webm',
    mov: 'video/quicktime',
    csv: 'text/csv',
    json: 'application/json',
    md: 'text/markdown',
    txt: 'text/plain',
    html: 'text/html',
  }),
)
const SIGNATURE = /[?&](?:x-amz-(?:signature|credential|date|expires)|awsaccesskeyid|signature|expires)=/i

const FILE_PATH = /^\/(?:files\/([\da-f-]{36})\/download|media\/([\da-f-]{36})\/v\/[^/]+)\/?$/i
const SHARE_PATH = /\/share\/([^/]+)(?:\/download)?\/?$/i
/** The store's own hosts, in all regions. Anybody can have another host under the same domain. */
const STORE_HOST = /^s3(?:[.-](?:dualstack\.)?[a-z]{2}(?:-[a-z]+)+-\d+)?\.amazonaws\.com$/

const hostOf = (origin: string) => new URL(origin).hostname
const isOnFileServer = ({ hostname }: URL) => isWithinDomain(hostname, hostOf(settings.files))
const isPublicFile = ({ hostname }: URL) => isWithinDomain(hostname, hostOf(settings.publicFiles))

/** A bucket's name is the host's first part, or the path's where the host is that of all buckets. */
function isInBucket({ hostname, pathname }: URL): boolean {
  const bucket = `${settings.filesBucket}.`
  if (hostname.startsWith(bucket)) return STORE_HOST.test(hostname.slice(bucket.length))
  return STORE_HOST.test(hostname) && pathname.startsWith(`/${settings.filesBucket}/`)
}

function webAddress(address: string): URL | undefined {
  const url = URL.parse(address)
  return url && /^https?:$/.test(url.protocol) ? url : undefined
}

const uuidOrNothing = (text = '') => (isUuid(text) ? text : undefined)

function fileIdInPath({ pathname }: URL): string | undefined {
  const pieces = pathname.split('/').filter(Boolean)
  return uuidOrNothing(pieces[1]) ?? uuidOrNothing(pieces.at(-1)?.replace(/\.[^.]*$/, ''))
}

/** The id of a file in the users' bucket. */
export function fileIdFromUserFilesUrl(address: string): string | undefined {
  const url = webAddress(address)
  return url && isInBucket(url) ? fileIdInPath(url) : undefined
}

function sourceOf(url: URL, address: string): PlatformSource | undefined {
  const [, fileId, mediaId] = isOnFileServer(url) ? (FILE_PATH.exec(url.pathname) ?? []) : []
  const isStored = isInBucket(url) || isPublicFile(url)
  const id = uuidOrNothing(fileId ?? mediaId) ?? (isStored ? fileIdInPath(url) : undefined)
  if (id) return { kind: 'file_id', fileId: id }
  if (isPublicFile(url)) return { kind: 'public_cdn', url: address }
  const [, token] = isOnFileServer(url) || isOwnHost(url.hostname) ? (SHARE_PATH.exec(url.pathname) ?? []) : []
  return token === undefined ? undefined : { kind: 'share_link', token }
}

function mimeOf(url: URL): string | null {
  const told = url.searchParams.get('response-content-type')
  if (told) return nullIfThrown(() => decodeURIComponent(told)) ?? told
  const [, extension = ''] = /\.([a-z\d]+)$/i.exec(url.pathname) ?? []
  return MIME_TYPES.get(extension.toLowerCase()) ?? null
}

/** The platform's file that an address means; nothing for any other address. Only the host makes it one of ours. */
export function classifyPlatformUrl(address: string): PlatformUrlClass | undefined {
  const url = webAddress(address)
  const source = url && sourceOf(url, address)
  return source && { source, mime: mimeOf(url), durableUrl: !SIGNATURE.test(address) }
}

/**
 * The host, if not one of ours, that would learn of whoever is shown this picture. The address of a picture is written by
 * whoever wrote the text, and can carry what they know of the reader.
 */
export function foreignImageHost(address: string, ownOrigins: readonly string[] = []): string | undefined {
  const trimmed = address.trim()
  if (trimmed === '' || /^(?:data:image\/|blob:)/i.test(trimmed)) return undefined
  const page = typeof location === 'undefined' ? undefined : location
  const url = URL.parse(trimmed, page?.href ?? 'https://localhost/')
  if (!url?.host || url.origin === page?.origin || ownOrigins.includes(url.origin)) return undefined
  const isOurs = isOwnHost(url.hostname) || isOnFileServer(url) || isPublicFile(url) || isInBucket(url)
  return isOurs ? undefined : url.host
}
