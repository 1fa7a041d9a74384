import { openOutbound } from '@quendal/kit/outbound'
import { blockedTabSlot } from '@quendal/kit/outbound/blocked-tab'
import { webPageAddress } from './page-sandbox'

interface PrintServices {
  error(title: string, line?: string): void
}

const PUBLISHED_PATH = /^\/p\/[^/]+\/?$/

/** Where the page prints itself; nothing for an address that is none of a published page. */
function printAddressOf(pageUrl: string): string | undefined {
  const url = pageUrl ? URL.parse(webPageAddress(pageUrl) ?? '') : null
  if (!url || !PUBLISHED_PATH.test(url.pathname)) return undefined
  return `${url.origin}${url.pathname}?print=1`
}

/** Opens a published page on its own, where it prints itself. */
export function printPublishedPage({ pageUrl }: { readonly pageUrl: string }, { error }: PrintServices): void {
  try {
    const address = printAddressOf(pageUrl)
    if (address === undefined) error('This page is not published yet', 'Try again once it shows')
    // Where tabs open outside the page, it gets none to look at.
    else
      openOutbound(address, blockedTabSlot().answer ?? (() => error('Print tab blocked', 'Allow pop-ups, then retry')))
  } catch (failure) {
    console.error('[print] the page to print could not be found', failure)
    error("Print didn't open")
  }
}
