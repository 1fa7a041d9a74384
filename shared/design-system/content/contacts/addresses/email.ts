export interface ParsedEmail {
  readonly address: string
  readonly local: string
  /** Empty without an "@". */
  readonly domain: string
  readonly valid: boolean
}

// The domain's first dot decides, so that no text is read more than once.
const EMAIL_PATTERN = /^[^\s@<>()[\]\\,;:"]+@[^\s@<>()[\]\\,;:"][^\s@<>()[\]\\,;:".]*\.[^\s@<>()[\]\\,;:"]{2,}$/

export function parseEmail(text: string): ParsedEmail {
  const [cleaned = ''] = text
    .trim()
    .replace(/^mailto:/i, '')
    .replace(/^</, '')
    .replace(/>$/, '')
    .split('?', 1)
  const whole = cleaned.trim()
  const at = whole.lastIndexOf('@')
  if (at === -1) return { address: whole, local: whole, domain: '', valid: false }
  const [local, domain] = [whole.slice(0, at), whole.slice(at + 1).toLowerCase()]
  const address = `${local}@${domain}`
  return { address, local, domain, valid: EMAIL_PATTERN.test(address) }
}

/** Mail programs decode the address: a "%2C" that somebody has stored there would begin a second receiver. */
export const mailtoHref = (address: string, subject?: string): string =>
  `mailto:${encodeURI(address.toWellFormed()).replaceAll('#', '%23')}${subject ? `?subject=${encodeURIComponent(subject.toWellFormed())}` : ''}`
