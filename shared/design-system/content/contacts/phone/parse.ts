import { digitsOf, hasLookalikeDigit, isTooLong, numberSpan, splitPhoneExtension } from './grammar'
import { KEEPS_ZERO, phoneKeyOrNull } from './normalize'
import { CANADIAN_AREA_CODES, COUNTRY_REGIONS } from './tables'

export interface ParsedPhone {
  /** As given, without a "tel:". */
  readonly raw: string
  /** Null when there is no valid number. */
  readonly e164: string | null
  readonly display: string
  readonly region: string | null
  readonly extension: string | null
  readonly valid: boolean
}

const LEAST_DIGITS = 6

/** The number of a text without a country code, for a caller who knows the country. */
function numberAt(callingCode: string, text: string): string | null {
  if (isTooLong(text)) return null
  const { number } = splitPhoneExtension(text)
  if (number.startsWith('+')) return phoneKeyOrNull(number)
  const digits = digitsOf(number)
  // What begins with two zeros names its own country; here it would become somebody else's number.
  const isNational = digits.length >= LEAST_DIGITS && !digits.startsWith('00')
  if (!isNational || hasLookalikeDigit(text) || !numberSpan(number)) return null
  return phoneKeyOrNull(`+${callingCode}${KEEPS_ZERO.includes(callingCode) ? digits : digits.replace(/^0/, '')}`)
}

function countryOf(digits: string): { code: string; region: string } | undefined {
  if (digits.startsWith('1')) {
    return { code: '1', region: CANADIAN_AREA_CODES.has(digits.slice(1, 4)) ? 'Canada' : 'United States' }
  }
  const code = [3, 2, 1].map((length) => digits.slice(0, length)).find((start) => COUNTRY_REGIONS.has(start))
  const region = code && COUNTRY_REGIONS.get(code)
  return region ? { code, region } : undefined
}

const GROUPS: Readonly<Record<number, RegExp>> = { 10: /(\d\d)(\d{4})(\d{4})/, 11: /(\d{3})(\d{4})(\d{4})/ }

const grouped = (national: string): string =>
  (GROUPS[national.length]?.exec(national)?.slice(1) ?? national.match(/\d{1,3}/g) ?? []).join(' ')

function displayOf(digits: string, code: string): string {
  const national = digits.slice(code.length)
  if (code !== '1') return `+${code} ${grouped(national)}`
  return `(${national.slice(0, 3)}) ${national.slice(3, 6)}-${national.slice(6)}`
}

/** What there is to show of a phone number. It refuses nothing: what is no number shows as typed. */
export function parsePhone(text: string, defaultCallingCode = '1'): ParsedPhone {
  const raw = text.trim().replace(/^tel:/i, '')
  const e164 = defaultCallingCode === '1' ? phoneKeyOrNull(raw) : numberAt(defaultCallingCode, raw)
  if (!e164) return { raw, e164: null, display: raw, region: null, extension: null, valid: false }

  const digits = e164.slice(1)
  const { extension } = splitPhoneExtension(raw)
  const country = countryOf(digits)
  const display = country ? displayOf(digits, country.code) + (extension ? ` ext. ${extension}` : '') : raw
  return { raw, e164, display, region: country?.region ?? null, extension, valid: true }
}

type WithNumber = Pick<ParsedPhone, 'e164'>

export const telHref = ({ e164, extension }: WithNumber & Pick<ParsedPhone, 'extension'>): string | null =>
  e164 && `tel:${e164}${extension ? `,${extension}` : ''}`

export const phoneTelHref = (text: string | null | undefined): string | null =>
  text?.trim() ? telHref(parsePhone(text)) : null

export const smsHref = ({ e164 }: WithNumber): string | null => e164 && `sms:${e164}`

/** Both signs: one system reads the body behind "?", another behind "&". */
export const smsBodyHref = (body: string, parsed?: WithNumber | null): string =>
  `sms:${parsed?.e164 ?? ''}?&body=${encodeURIComponent(body.toWellFormed())}`
