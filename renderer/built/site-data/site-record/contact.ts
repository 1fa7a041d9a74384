import { parsePhone, phoneTelHref } from '@quendal/design-system/contacts/phone'
import type { FooterLink } from '../portal-look'
import type { SiteRecord } from './site-record'

/** What stands behind the scheme of the first link that has it: a mailbox or a number. */
function addressIn(links: readonly FooterLink[], scheme: string): string | null {
  const link = links.find(({ href }) => href.toLowerCase().startsWith(scheme))
  return link?.href.slice(scheme.length).split('?', 1)[0] || null
}

/** How the company is reached: as its public facts say, else by the links of its footer. */
export function contactOf({ contact, look: { footerLinks } }: Pick<SiteRecord, 'contact' | 'look'>) {
  const phone = contact?.phone ?? addressIn(footerLinks, 'tel:')
  return {
    email: contact?.email ?? addressIn(footerLinks, 'mailto:'),
    phone: phone && (parsePhone(phone).display || phone),
    phoneHref: phoneTelHref(phone),
    address: contact?.address ?? null,
    hours: contact?.hours ?? null,
  }
}
