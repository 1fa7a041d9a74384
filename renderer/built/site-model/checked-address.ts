import { phoneTelHref } from '@quendal/design-system/contacts/phone'

const SECURE_ADDRESS = /^https:\/\/\S+$/i
const MAIL_ADDRESS = /^mailto:[^\s@]+@[^\s@]+$/i
const TELEPHONE = /^tel:/i

/** An address that a company has stored, when a link may lead there: a secure page, a mailbox or a telephone. */
export function checkedSiteAddress(value: unknown): string | null {
  if (typeof value !== 'string') return null
  if (SECURE_ADDRESS.test(value) || MAIL_ADDRESS.test(value)) return value
  return TELEPHONE.test(value) ? phoneTelHref(value.slice('tel:'.length)) : null
}
