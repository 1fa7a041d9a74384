import { settings } from '@quendal/settings'
import { failedIcons } from './failed-icons'
import { publicSiteHostname } from './host-names'

/** Where a site's icon may be found. */
export interface IconCandidate {
  readonly src: string
  /** Whether an image of that width is only the service's placeholder. */
  rejectWidth?(naturalWidth: number): boolean
}

/** The given icon first, then what two public services know. */
export function iconCandidates(site: string | null | undefined, iconUrl?: string | null): IconCandidate[] {
  const host = encodeURIComponent(publicSiteHostname(site) ?? '')
  const { byQuery, byPath } = settings.siteIcons
  return [
    ...(iconUrl ? [{ src: iconUrl }] : []),
    ...(host
      ? [
          { src: `${byQuery}/s2/favicons?domain=${host}&sz=64`, rejectWidth: (width: number) => width <= 16 },
          { src: `${byPath}/ip3/${host}.ico`, rejectWidth: (width: number) => width === 48 },
        ]
      : []),
  ]
}

/** The place of the first candidate from there on that has not failed lately; -1 for none. */
export const usableFrom = (candidates: readonly IconCandidate[], place: number): number =>
  candidates.findIndex(({ src }, index) => index >= place && !failedIcons.has(src))
