import { filledOr, recordOf, recordsOf, textOr } from '@quendal/data/stored-values'
import { isValidTimeZone } from '@quendal/kit/format-time'
import { isFiniteNumber, isRecord } from '@quendal/kit/unknown-value'
import { addressPart, textOrNull } from '../site-model/texts'

export interface FactLink {
  readonly label: string | null
  readonly href: string
}

/** How a company is reached, as its site says it. */
export interface CompanyFooter {
  readonly contact: {
    readonly email: string | null
    readonly phone: string | null
    readonly address: string | null
    readonly hours: string | null
  } | null
  readonly links: readonly FactLink[]
  readonly website: FactLink | null
  readonly address: FactLink | null
}

/** What can be booked at a company. */
export interface CompanyOffer {
  readonly booking: { readonly path: string; readonly title: string | null } | null
  readonly consultServiceId?: string | null
  readonly services: readonly {
    readonly name: string
    readonly description: string | null
    readonly minutes: number | null
  }[]
}

export interface CompanyPublicFacts {
  readonly footer: CompanyFooter | null
  readonly offer: CompanyOffer
  readonly zone: string | null
}

export const EMPTY_OFFER: CompanyOffer = { booking: null, services: [] }

export function companyOffer(answer: unknown): CompanyOffer {
  const { booking, services, consult_service_id } = recordOf(answer)
  const { key, title } = recordOf(booking)
  if (typeof key !== 'string' || !key) return EMPTY_OFFER
  const offered = recordsOf(services)
  const consultServiceId = filledOr(consult_service_id, null)
  return {
    booking: { path: `/b/${addressPart(key)}`, title: textOrNull(title) },
    consultServiceId: offered.some(({ id }) => id === consultServiceId) ? consultServiceId : null,
    services: offered.flatMap(({ name, description, minutes }) => {
      const text = textOrNull(name)
      return text
        ? [{ name: text, description: textOrNull(description), minutes: isFiniteNumber(minutes) ? minutes : null }]
        : []
    }),
  }
}

function readLink(value: unknown): FactLink | null {
  const { label, href } = recordOf(value)
  const address = textOrNull(href)
  return address === null ? null : { label: textOrNull(label), href: address }
}

function readFooter(value: unknown): CompanyFooter | null {
  if (!isRecord(value)) return null
  const { contact, links, website, address } = value
  const { email, phone, address: place, hours } = recordOf(contact)
  return {
    contact: isRecord(contact)
      ? { email: textOrNull(email), phone: textOrNull(phone), address: textOrNull(place), hours: textOrNull(hours) }
      : null,
    links: recordsOf(links).flatMap((link) => readLink(link) ?? []),
    website: readLink(website),
    address: readLink(address),
  }
}

/** Null when the platform knows nothing of the company. */
export function parseCompanyFacts(answer: unknown): CompanyPublicFacts | null {
  if (!isRecord(answer)) return null
  const zone = textOr(answer.zone, '').trim()
  // A name that the engine does not know would throw wherever a date is written.
  return {
    footer: readFooter(answer.footer),
    offer: companyOffer(answer),
    zone: isValidTimeZone(zone) ? zone : null,
  }
}
