import { openConfirmDialog } from '@quendal/design-system/confirm'
import { openForeignAddress } from './sandbox/html-frame/foreign-addresses'
import { PRESS_LASTS_MS } from './sandbox/html-frame/frame-use'

/** Until the press by which a page has asked no longer lasts. It gets the keyboard back with the answer. */
let asksAgainAt = 0

/**
 * As a browser reads it. The name of another site could else stand in front, and letters that only look like Latin ones in the
 * site's own.
 */
function plainAddress(written: string): string {
  const url = URL.parse(written)
  if (!url) return written
  url.username = ''
  url.password = ''
  return url.href
}

/** Opens an address that a page has put together by itself, once the person has seen it and said yes. */
export async function askToOpen(written: string): Promise<void> {
  if (performance.now() < asksAgainAt) return
  const address = plainAddress(written)
  asksAgainAt = Number.POSITIVE_INFINITY
  const isWanted = await openConfirmDialog({
    title: 'Open this address?',
    description: (
      <>
        <span className="block max-h-40 overflow-auto text-foreground">{address}</span>
        <span className="mt-2 block">This page has put it together. It may hold what you wrote or read there.</span>
      </>
    ),
    confirmLabel: 'Open',
    unexpected: true,
  })
  asksAgainAt = performance.now() + PRESS_LASTS_MS
  if (isWanted) openForeignAddress(address)
}
