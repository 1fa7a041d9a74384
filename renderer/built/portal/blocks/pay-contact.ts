import { phoneTelHref } from '@quendal/design-system/contacts/phone'
import { textOrNull } from '../../site-model/texts'

export interface PayContact {
  readonly text: string
  /** Null for words alone. */
  readonly href: string | null
}

/** As the platform stores it, so a member may be anything. */
interface Contact {
  readonly phone?: unknown
  readonly email?: unknown
}

interface ContactLink {
  readonly label: string
  readonly href: string
}

const TELEPHONE = /^tel:/i
const MAIL = /^mailto:/i
const CALL_WORD = /^(?:call|phone|tel)\b[:\s-]*/i
const MAILBOX = /^[^\s@]+@[^\s@]+$/

/** Whom a client can ask when they cannot pay here: a number first, then a mailbox. */
export function payContactLine(footerLinks: readonly ContactLink[], contact: Contact = {}): PayContact | null {
  const telephone = footerLinks.find(({ href }) => TELEPHONE.test(href))
  if (telephone) {
    const name = telephone.label.trim().replace(CALL_WORD, '') || telephone.href.replace(TELEPHONE, '')
    return { text: `Call ${name} to pay`, href: telephone.href }
  }
  const phone = textOrNull(contact.phone)
  const phoneHref = phoneTelHref(phone)
  if (phoneHref) return { text: `Call ${phone} to pay`, href: phoneHref }

  const mail = footerLinks.find(({ href }) => MAIL.test(href))
  if (mail) return { text: `Email ${mail.href.replace(MAIL, '').split('?', 1)[0]} to pay`, href: mail.href }
  const email = textOrNull(contact.email)
  return email && MAILBOX.test(email) ? { text: `Email ${email} to pay`, href: `mailto:${email}` } : null
}
