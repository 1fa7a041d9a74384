/** In a link that dials, so many digits are no date. */
const NUMBER = /\+?\d(?:[\s().·/‐‑–-]*\d){6,}/

/** The number that an address dials, without what may follow it there; nothing for any other address. */
export const dialledBy = (address: string): string | undefined =>
  /^tel:([-+\d\s().*#]+)/i.exec(address.trim().replaceAll('%20', ' '))?.[1]?.trim()

/** The number that people read in the words. */
export const numberIn = (words: string): string | undefined =>
  NUMBER.exec(words.normalize('NFKC').replace(/\p{Default_Ignorable_Code_Point}/gu, ''))?.[0]

const isInternational = (number: string) => /^(?:\+|00)/.test(number)
/** In "+49 (0)89 …", the nought is for callers within the country. */
const digitsOf = (number: string) => number.replace('(0)', '').replace(/\D/g, '').replace(/^0+/, '')

/** Whether both reach the same telephone. Within a country, people leave out its code. */
export function isOneNumber(one: string, other: string): boolean {
  const [digits, others] = [digitsOf(one), digitsOf(other)]
  if (isInternational(one) && isInternational(other)) return digits === others
  return digits.endsWith(others) || others.endsWith(digits)
}
