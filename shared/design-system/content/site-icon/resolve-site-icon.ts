/*
 * Finds a working icon address outside React by loading the candidates one after the other in
 * detached images. An address that fails or gives a placeholder goes into the shared list of
 * failed icons, which later searches skip.
 */
import { isOffline } from '@quendal/kit/net-errors'
import { type IconCandidate, iconCandidates, usableFrom } from './candidates'
import { failedIcons } from './failed-icons'

function isGoodIcon({ src, rejectWidth }: IconCandidate): Promise<boolean> {
  return new Promise((resolve) => {
    const image = new Image()
    image.referrerPolicy = 'no-referrer'
    image.onload = () => resolve(!rejectWidth?.(image.naturalWidth))
    image.onerror = () => resolve(false)
    // Set last, because it starts the loading and the handlers must be there by then.
    image.src = src
  })
}

/** The first address that gives the site's icon. */
export async function resolveSiteIcon(
  site: string | null | undefined,
  iconUrl?: string | null,
): Promise<string | undefined> {
  const candidates = iconCandidates(site, iconUrl)
  for (let place = usableFrom(candidates, 0); ; place = usableFrom(candidates, place + 1)) {
    const candidate = candidates[place]
    // With nothing left the place is -1, which reads undefined from the array and ends the loop.
    if (!candidate) return undefined
    if (await isGoodIcon(candidate)) return candidate.src
    // Without a network nothing is known of the icon.
    if (isOffline()) return undefined
    failedIcons.add(candidate.src)
  }
}
