import { settings } from '@quendal/settings'

/** What a page on the web may do in a frame. */
export const PUBLISHED_PAGE_SANDBOX = 'allow-scripts allow-same-origin allow-popups allow-forms allow-presentation'
export const EMBED_ALLOW =
  'accelerometer; autoplay; clipboard-write; encrypted-media; gyroscope; picture-in-picture; web-share; fullscreen'

const webOriginOf = (address: URL | null) =>
  address && /^https?:$/.test(address.protocol) ? address.origin : undefined

/** The flags for a frame of this address. Only a page of another site may act as itself: ours could reach this page. */
export function pageSandboxFor(address: string | undefined, flags: string, ownOrigin: string | undefined): string {
  const own = ownOrigin ? webOriginOf(URL.parse(ownOrigin)) : undefined
  const framed = address
    ? webOriginOf(address.startsWith('//') ? URL.parse(address, own) : URL.parse(address))
    : undefined
  if (own && framed && own !== framed) return flags
  return flags
    .split(/\s+/)
    .filter((flag) => flag !== 'allow-same-origin')
    .join(' ')
}

export const usePageSandbox = (address: string | undefined, flags: string): string =>
  pageSandboxFor(address, flags, typeof location === 'undefined' ? undefined : location.origin)

/**
 * The address on the web. Those without a site are meant for the platform's own, while here they would lead to the files of
 * this application. Nothing travels unencrypted.
 */
export function webPageAddress(address: string): string | undefined {
  const url = URL.parse(address, settings.web)
  if (!webOriginOf(url)) return undefined
  return url?.href.replace(/^http:/, 'https:')
}
