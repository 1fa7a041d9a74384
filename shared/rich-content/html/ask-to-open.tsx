import { openConfirmDialog } from '@quendal/design-system/confirm'
import { openForeignAddress } from './sandbox/html-frame/foreign-addresses'

/** For how long the engine may take the press on an answer for one in the page, which gets the keyboard back. */
const PRESS_LASTS_MS = 5000

let asksAgainAt = 0

/** Opens an address that a page has put together by itself, once the person has seen it and said yes. */
export async function askToOpen(address: string): Promise<void> {
  if (performance.now() < asksAgainAt) return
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
