/** Why a text is no phone number, and what to do about it. Placeholders are filled from the refusal. */
export const PHONE_REFUSAL_WORDS = {
  too_long:
    "is too long to be one phone number — at most {max} characters; write one number, and an extension as 'ext 12'",
  only_extension: 'is only an extension — give the full number too, e.g. +13105551234 ext {ext}',
  not_one_number: "is not one phone number — write one number, and an extension as 'ext 12'",
  lookalike_digit: 'has a raised, small or circled digit — write plain digits',
  mobile_trunk_zero_39:
    'has (0) before a number a mobile may have — a mobile drops it (+39 347 123 4567), a landline keeps it (+39 030 123 4567)',
  mobile_trunk_zero_378:
    'has (0) before a number a mobile may have — a mobile drops it (+378 66 12 34 56), a landline keeps it (+378 0549 882 555)',
  no_country_code: 'has no country code — write its country code, e.g. +44 20 7946 0958',
  not_north_american: 'is not a North American number — write its country code, e.g. +33 1 42 68 53 00',
  too_many_digits: 'has more than 15 digits after + — check the digits',
  too_few_digits: 'has fewer than 7 digits after + — check the digits',
  unknown_code: 'does not start with a country code we know — check the digits after +',
  wrong_length: 'has {n} digits after +{code} — a number there has {want}; check the digits',
  wrong_length_extension: "has {n} digits after +{code} — a number there has {want}; write an extension as 'ext 12'",
  wrong_length_abroad: 'has {n} digits after +{code} — a number there has {want}; write it as dialled from abroad',
  wrong_length_range: '{low} to {high}',
  wrong_length_or: '{some} or {last}',
  service: 'is an emergency or service number — not a contact number',
  vanity: 'spells letters — write the number in digits, e.g. 1-800-356-9377',
  international_prefix: 'starts with an international dialling prefix — write + in its place, e.g. +44 20 7946 0958',
  lookalike_plus: 'has a sign that looks like + but is not one — write + itself',
  national_prefix:
    'has the national prefix {prefix} after +{code}, and no number there fits with or without it — write it as dialled from abroad',
  national_prefix_both: 'could be {kept} or {dropped} — write the number as it is dialled from abroad',
} as const

type RefusalWords = keyof typeof PHONE_REFUSAL_WORDS
export type RefusalReason = Exclude<RefusalWords, 'wrong_length_range' | 'wrong_length_or'>
export type RefusalFacts = Readonly<Record<string, string | number>>

export const refusalWords = (words: RefusalWords, facts: RefusalFacts = {}): string =>
  PHONE_REFUSAL_WORDS[words].replaceAll(/\{(\w+)\}/g, (_, name: string) => String(facts[name] ?? ''))

/** Thrown for a text that is not exactly one phone number. */
export class PhoneRefused extends Error {
  override readonly name = 'PhoneRefused'
  readonly reason: RefusalReason
  /** The sentence alone, without the text. */
  readonly words: string

  constructor(text: string, reason: RefusalReason, facts?: RefusalFacts) {
    const words = refusalWords(reason, facts)
    super(`"${text.trim()}" ${words}`)
    this.reason = reason
    this.words = words
  }
}
