import { openConfirmDialog } from '@quendal/design-system/confirm'
import { openForeignAddress } from './sandbox/html-frame/foreign-addresses'

/** Not yet while the question stands. */
let answeredAt = 0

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

/** All of an address that the person is asked about. Whoever wrote it may have put into it what the page knows. */
export const AskedAddress = ({ address }: { address: string }) => (
  <span className="block max-h-40 overflow-auto text-foreground">{plainAddress(address)}</span>
)

/**
 * Opens an address that nobody could see before the press, once the person has seen it and said yes. `agreed` holds what they have
 * said yes to in that page or drawing. Those open at once: they tell nothing new.
 */
export async function askToOpen(
  written: string,
  agreed: Set<string>,
  pressedAt: number = performance.now(),
): Promise<void> {
  // A press in a page lasts for seconds, and the page gets the keyboard back with the answer: it could ask without end.
  if (pressedAt < answeredAt) return
  const address = plainAddress(written)
  if (agreed.has(address)) return openForeignAddress(address)
  answeredAt = Number.POSITIVE_INFINITY
  const isWanted = await openConfirmDialog({
    title: 'Open this address?',
    description: (
      <>
        <AskedAddress address={address} />
        <span className="mt-2 block">It may hold what you wrote or read here.</span>
      </>
    ),
    confirmLabel: 'Open',
    unexpected: true,
  })
  answeredAt = performance.now()
  if (!isWanted) return
  agreed.add(address)
  openForeignAddress(address)
}
