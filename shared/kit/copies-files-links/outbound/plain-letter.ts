import { withoutUnseenText } from '../../texts/unseen-text'

/** Signs as addresses have them, among them all that no font draws. Whatever matches can be decoded. */
const ENCODED_SIGNS =
  /(?:%(?:C[2-9A-F]|D[\dA-F]|E[1-9A-CEF]%[89AB][\dA-F]|F(?:0%[9AB]|[1-3]%[89AB])[\dA-F]%[89AB][\dA-F])%[89AB][\dA-F])+/gi

/** A letter that an answer begins would say more than the person reads. */
const withoutUnseenSigns = (address: string): string =>
  address.replace(ENCODED_SIGNS, (signs) => encodeURIComponent(withoutUnseenText(decodeURIComponent(signs))))

/**
 * A mail address with the fields of a plain letter alone; null for any other address. Some mail programs attach a file of
 * the person that such an address names.
 */
export function plainLetterAddress(address: string): string | null {
  const [, receiver, fields = ''] = /^(mailto:[^?#]*)\??([^#]*)/i.exec(withoutUnseenSigns(address)) ?? []
  if (receiver === undefined) return null
  const kept = fields.split('&').filter((field) => /^(?:to|cc|bcc|subject|body)=/i.test(field))
  return kept.length > 0 ? `${receiver}?${kept.join('&')}` : receiver
}

/** What a `mailto:` address fills in, by names in small letters. Whom it writes to is "to". */
export function letterFields(address: string): URLSearchParams {
  const [receiver = '', fields = ''] = address.slice('mailto:'.length).split('?')
  // In such an address a plus is a plus.
  const written = new URLSearchParams(`to=${receiver}&${fields}`.replaceAll('+', '%2B'))
  return new URLSearchParams([...written].map(([name, value]): [string, string] => [name.toLowerCase(), value]))
}
