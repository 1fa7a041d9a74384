/** Those of `withoutUnseenText`, as addresses have them: a letter that an answer begins would say more than the person reads. */
const UNSEEN_LETTERS = /(?:%F3%A0%[89AB][\dA-F]%[89AB][\dA-F])+/gi

/**
 * A mail address with the fields of a plain letter alone; null for any other address. Some mail programs attach a file of
 * the person that such an address names.
 */
export function plainLetterAddress(address: string): string | null {
  const [, receiver, fields = ''] = /^(mailto:[^?#]*)\??([^#]*)/i.exec(address.replace(UNSEEN_LETTERS, '')) ?? []
  if (receiver === undefined) return null
  const kept = fields.split('&').filter((field) => /^(?:to|cc|bcc|subject|body)=/i.test(field))
  return kept.length > 0 ? `${receiver}?${kept.join('&')}` : receiver
}
