import { NUMBER_LENGTH_ROWS, NUMBER_PATTERN_ROWS } from './numbering.generated'

const whole = (pattern: string) => new RegExp(`^(?:${pattern})$`)

const byCode = <Value>(rows: Readonly<Record<string, Value>>): ReadonlyMap<string, Value> =>
  new Map(Object.entries(rows))

const patternsByCode = (rows: Readonly<Record<string, string>>) =>
  new Map(Object.entries(rows).map(([code, pattern]) => [code, whole(pattern)]))

export type LengthRange = readonly [low: number, high: number]

/** How long numbers are, without their country code. Its keys are all the country codes there are. */
export const NUMBER_LENGTHS: ReadonlyMap<string, readonly LengthRange[]> = new Map(
  NUMBER_LENGTH_ROWS.split(',').map((row) => {
    const [code = '', lengths = ''] = row.split(':')
    const ranges = lengths.split('/').map((range): LengthRange => {
      const [low, high = low] = range.split('-').map(Number)
      return [low ?? 0, high ?? 0]
    })
    return [code, ranges]
  }),
)

export const NATIONAL_NUMBER_PATTERNS = patternsByCode(NUMBER_PATTERN_ROWS)

const ZERO_PREFIXES = `20 27 31 32 33 40 41 43 44 46 49 51 53 54 58 60 61 62 63 64 66 81 84 86 90 91 92 93 94 95 98
  211 212 213 218 231 232 233 234 243 249 250 251 252 254 255 256 260 261 262 263 264 265 291 353 355 358 359 373 374
  377 380 381 382 383 385 386 387 389 421 423 508 590 593 594 595 596 598 686 850 855 856 880 886 961 962 963 964 966
  967 970 971 972 976 977 994 995 996`

/** What is dialled before a number within its country. In Italy and San Marino the 0 is part of the number. */
export const NATIONAL_PREFIXES = patternsByCode({
  ...Object.fromEntries(
    ZERO_PREFIXES.trim()
      .split(/\s+/)
      .map((code) => [code, '0']),
  ),
  1: '1',
  7: '8',
  36: '06',
  55: '(?:0|90)(?:1[245]|2[1235]|31|4[13]|[56]5|99)?',
  57: '0[3579]?|04(?:[14]4|56)',
  82: '0(?:8(?:[1-46-8]|5\\d\\d))?',
  370: '[08]',
  375: '0|80?',
  591: '0(?:1\\d)?',
  692: '1',
  993: '8',
})

export const MOBILE_PATTERNS = patternsByCode({ 39: '3[2-9]\\d{7,8}|(?:31|43)\\d{8}', 378: '6\\d{7}' })

/** Marks within a number that whoever dials from abroad leaves out. */
export const ABROAD_TOKENS = byCode({
  52: { token: '1', from: 0, to: 0 },
  54: { token: '15', from: 2, to: 4 },
})

export const COUNTRY_REGIONS = byCode({
  7: 'Russia / Kazakhstan',
  20: 'Egypt',
  27: 'South Africa',
  30: 'Greece',
  31: 'Netherlands',
  32: 'Belgium',
  33: 'France',
  34: 'Spain',
  36: 'Hungary',
  39: 'Italy',
  40: 'Romania',
  41: 'Switzerland',
  43: 'Austria',
  44: 'United Kingdom',
  45: 'Denmark',
  46: 'Sweden',
  47: 'Norway',
  48: 'Poland',
  49: 'Germany',
  51: 'Peru',
  52: 'Mexico',
  54: 'Argentina',
  55: 'Brazil',
  56: 'Chile',
  57: 'Colombia',
  60: 'Malaysia',
  61: 'Australia',
  62: 'Indonesia',
  63: 'Philippines',
  64: 'New Zealand',
  65: 'Singapore',
  66: 'Thailand',
  81: 'Japan',
  82: 'South Korea',
  84: 'Vietnam',
  86: 'China',
  90: 'Turkey',
  91: 'India',
  92: 'Pakistan',
  93: 'Afghanistan',
  94: 'Sri Lanka',
  98: 'Iran',
  212: 'Morocco',
  234: 'Nigeria',
  254: 'Kenya',
  351: 'Portugal',
  353: 'Ireland',
  358: 'Finland',
  380: 'Ukraine',
  420: 'Czechia',
  852: 'Hong Kong',
  886: 'Taiwan',
  966: 'Saudi Arabia',
  971: 'United Arab Emirates',
  972: 'Israel',
})

export const CANADIAN_AREA_CODES: ReadonlySet<string> = new Set(
  `204 226 236 249 250 263 289 306 343 354 365 367 368 382 403 416 418 428 431 437 438 450 468 474 506 514 519 548 579
  581 584 587 600 604 613 639 647 672 683 705 709 742 753 778 780 782 807 819 825 867 873 879 902 905`.split(/\s+/),
)
