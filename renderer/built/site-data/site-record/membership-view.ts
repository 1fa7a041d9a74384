/*
 * Turns the membership in a record's parts into the lines and links of a page, or null without
 * one. Managing it happens on the platform's web site, while the plans stay on the company's own.
 */
import { displayLocale, isIsoDay, kitDateText, parseInstant } from '@quendal/kit/format-time'
import { addressPart } from '../../site-model/texts'
import type { SiteMembership } from '../site-page-parts'
import type { SiteRecord } from './site-record'

type Join = (path: string) => string

function renewsLine({ renews, periodEnd }: SiteMembership): string | null {
  const end = parseInstant(periodEnd)
  if (!periodEnd || !end) return null
  // A plain day is that day everywhere.
  const zone = isIsoDay(periodEnd) ? { timeZone: 'UTC' } : {}
  // For '2026-07-01' this gives 'Jul 1, 2026'; read in a zone west of UTC, midnight UTC would fall
  // on Jun 30.
  const day = kitDateText(end, 'date', displayLocale(), { year: 'numeric', month: 'short', day: 'numeric', ...zone })
  return `${renews ? 'Renews' : 'Ends'} ${day}`
}

/** The person's membership of the company; null without one. */
export function membershipView({ parts, here }: SiteRecord, join: Join, main: string) {
  const membership = parts?.membership
  if (!membership) return null
  const { organizationId, member, former, planName, statusWord, priceLine, billing, plansPath } = membership
  // Encoded because it is nested in another address: '/' travels as '%2F'.
  const back = addressPart(join(here.path || '/portal'))
  return {
    shown: true,
    member,
    former,
    planName,
    statusWord,
    priceLine,
    renewsLine: renewsLine(membership),
    manageHref: billing
      ? `${main}/api/memberships/manage?organization_id=${addressPart(organizationId)}&return_url=${back}`
      : null,
    plansHref: plansPath && join(plansPath),
  }
}
