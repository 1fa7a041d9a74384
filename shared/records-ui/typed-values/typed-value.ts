/*
 * Reads text that somebody wrote and answers with the value a field stores, or with a refusal in
 * words. valueFromTypedText passes the text to valueOfText, which sorts out blank texts and
 * buttons, tries the field's special format and then goes by its kind. The helpers write a refusal
 * without its subject, and valueFromTypedText puts the field's label in front at the end. Names of
 * linked records can be matched only against an index that the caller hands over.
 */
import { readTypedDate } from '@quendal/design-system/written-dates'
import { ofWord } from '@quendal/kit/any-case'
import type { DecimalSign } from '@quendal/kit/decimal-sign'
import { isUuid } from '@quendal/kit/format'
import { isScriptAddress } from '@quendal/kit/outbound'
import { parseJson } from '@quendal/kit/parse-json'
import { inQuotes, sideBySide } from '@quendal/kit/text-direction'
import { isFiniteNumber } from '@quendal/kit/unknown-value'
import { withPlainDigits } from '@quendal/kit/written-number/plain-digits'
import type { TableField } from '@quendal/records'
import {
  allowedTypesOf,
  businessZoneOf,
  fieldKindFor,
  isButtonField,
  type KernelTables,
  ratingMaxOf,
  specialFormatOf,
} from '@quendal/records/field-kinds'
import { readTypedDuration } from './typed-duration'
import {
  type ChoiceIndex,
  choiceIndexOf,
  fieldLabel,
  normaliseName,
  type RelationNameIndex,
  splitChoiceList,
  splitNameList,
} from './typed-names'
import { type NumberKind, readTypedNumber, signProblem } from './typed-number'

/**
 * Whether the text fitted shows in refusal alone. A missing value is no failure: blank text gives
 * an empty object, with neither of the two.
 */
export interface TypedValue {
  /** What to store; nothing for an empty value. */
  readonly value?: unknown
  /** Why the text does not fit, in one sentence with a way to write it instead. */
  readonly refusal?: string
  /** Words that are no choice of the field. */
  readonly unmatched?: readonly string[]
  readonly unmatchedNames?: readonly string[]
  readonly ambiguousNames?: readonly string[]
  /** The names of the linked records. */
  readonly words?: string
}

/** How the texts of a column are written, as far as one alone doesn't tell. */
export interface ColumnSpelling {
  /** Decides the order of day and month, and the decimal sign where the column doesn't. By default, the person's own. */
  readonly locale?: string | undefined
  readonly decimalSign?: DecimalSign | undefined
}

export interface TypedValueOptions extends ColumnSpelling {
  readonly label?: string
  readonly kernel?: KernelTables
  readonly showsAsPercent?: boolean
  readonly options?: ChoiceIndex
  readonly relationNames?: RelationNameIndex
}

/**
 * Ten years of 365.25 days with 86,400 seconds each: 3,652.5 × 86,400 = 315,576,000. Exactly that
 * many seconds still pass.
 */
const TEN_YEARS_IN_SECONDS = 315_576_000
/**
 * Entries must be in lower case, because the text is lower-cased before it is compared.
 */
const YES = ['true', 'yes', 'y', '1', '✓', '✔', 'x', 'checked', 'done', 'on']
const NO = ['false', 'no', 'n', '0', '✗', '✘', 'unchecked', 'off']

/** Whether a text ticks a box, or leaves it empty; nothing for other texts. */
export function readTypedTick(text: string): boolean | undefined {
  const word = text.trim().toLowerCase()
  // False is an answer of its own, so callers have to compare with undefined.
  return YES.includes(word) || (NO.includes(word) ? false : undefined)
}

const quoted = (words: readonly string[], between: string) => words.map(inQuotes).join(between)

/** In parts, as far as commas part them; else all of it is the street. */
function addressOf(text: string): object {
  const [street, city, area = '', ...country] = text
    .split(',')
    .map((part) => part.trim())
    .filter(Boolean)
  // Fewer than three parts leave area empty, and the untouched text becomes the street, commas
  // included.
  if (!area) return { street: text }
  const words = area.split(/\s+/)
  // The postal code begins at the first word with a digit and takes the words after it too: "IL
  // 62704" gives IL and 62704, "London SW1A 1AA" gives London and SW1A 1AA. Without a digit the
  // whole area is the region.
  const code = words.findIndex((word) => /\d/.test(word))
  const [region, postal_code] = code < 0 ? [area, ''] : [words.slice(0, code).join(' '), words.slice(code).join(' ')]
  return {
    street,
    city,
    ...(region && { region }),
    ...(postal_code && { postal_code }),
    ...(country.length > 0 && { country: country.join(', ') }),
  }
}

function isEmail(text: string): boolean {
  const [name, host = '', ...more] = text.split('@')
  // The last dot needs something on both sides: in b.co it is at 1, and 1 < 3 holds; .com fails at
  // 0, and com. fails because 3 < 3 is false.
  const dot = host.lastIndexOf('.')
  return Boolean(name) && more.length === 0 && !/\s/.test(text) && dot > 0 && dot < host.length - 1
}

function linkOf(text: string): string | undefined {
  // This has to come first, as the next pattern accepts any scheme that is followed by two
  // slashes.
  if (isScriptAddress(text)) return undefined
  if (/^(?:[a-z][a-z\d+.-]*:\/\/|mailto:)/i.test(text)) return text
  const [host = ''] = text.split('/')
  const parts = host.split('.')
  const isBare = !/\s/.test(text) && parts.length > 1 && parts.every(Boolean) && !parts[0]?.includes('@')
  return isBare ? `https://${text}` : undefined
}

function choiceValue(index: ChoiceIndex | undefined, text: string, multi: boolean): TypedValue {
  if (!index) {
    return {
      refusal: `is a list and its options have not been read yet, so nothing can be matched to ${inQuotes(text)}. Try again once the column's choices have loaded.`,
    }
  }
  const words = multi ? splitChoiceList(text) : [text.trim()]
  const keys = words.map((word) => ofWord(index.byWord, word))
  // Keys and words run in parallel, so the place of a missing key gives the word to blame. One
  // unknown word refuses the entire list.
  const unmatched = words.filter((_, place) => keys[place] === undefined)
  if (unmatched.length > 0) {
    const offered = sideBySide(index.labels, ', ') || 'it has none yet'
    return {
      refusal: `does not have ${quoted(unmatched, ' or ')} among its options. It offers: ${offered}.`,
      unmatched,
    }
  }
  return { value: multi ? keys : keys[0] }
}

function relationValue(names: RelationNameIndex | undefined, text: string, multi: boolean): TypedValue {
  const ids = new Set<string>()
  const [words, unmatchedNames, ambiguousNames]: [string[], string[], string[]] = [[], [], []]
  for (const part of multi ? splitNameList(text) : [text.trim()]) {
    // Ids are taken without a look at the names, so they work even when there is no index. Lower
    // case makes two spellings of one id equal.
    if (isUuid(part)) {
      ids.add(part.toLowerCase())
      continue
    }
    if (!names)
      return { refusal: 'points at another record, so it is chosen rather than typed. Open it and pick the record.' }
    // Several records can share a name. Only a single hit is taken; with more, the name counts as
    // ambiguous instead of the first record being picked.
    const [match, ...others] = names.byName.get(normaliseName(part)) ?? []
    if (!match) unmatchedNames.push(part)
    else if (others.length > 0) ambiguousNames.push(part)
    else if (!ids.has(match.id)) {
      ids.add(match.id)
      // Only names add words: for one id and one name, value holds two records and words just one.
      words.push(match.words ?? part)
    }
  }
  const table = names?.tableName ?? ''
  if (ambiguousNames.length > 0) {
    // The leading colon tells valueFromTypedText to add no space after the label. Ambiguous names
    // decide the sentence when both problems occur, but both lists are returned.
    const refusal = `: ${quoted(ambiguousNames, ', ')} names more than one record in ${table}.`
    return { refusal, ambiguousNames, unmatchedNames }
  }
  if (unmatchedNames.length > 0) {
    const refusal = `: ${table} has no record called ${quoted(unmatchedNames, ' or ')}.`
    return { refusal, ambiguousNames, unmatchedNames }
  }
  const [first] = ids
  return { value: multi ? [...ids] : first, ...(words.length > 0 && { words: words.join(', ') }) }
}

function entityValue(field: TableField, text: string): TypedValue {
  const colon = text.indexOf(':')
  const [onlyType, ...otherTypes] = allowedTypesOf(field)
  // The text is type:id or a bare id. Without a colon indexOf gives -1, and Math.max turns that
  // into an empty type, where slice(0, -1) would take nearly the whole text. The id then starts at
  // -1 + 1 = 0.
  const named = text.slice(0, Math.max(0, colon)).trim().toLowerCase()
  // A bare id will do only where the field allows exactly one type.
  const token = named || (otherTypes.length === 0 ? onlyType : undefined)
  const id = text.slice(colon + 1).trim()
  if (!token || !isUuid(id)) {
    return { refusal: 'points at something on the platform, so it is chosen rather than typed. Open it and pick it.' }
  }
  const link = { token, id: id.toLowerCase() }
  return { value: field.multi ? [link] : link }
}

/**
 * Undefined passes the text on to the reader for the field's kind. The trimmed text is read, and
 * the text as written is quoted in refusals.
 */
function specialValue(field: TableField, typed: string, text: string): TypedValue | undefined {
  switch (specialFormatOf(field)) {
    case 'rating': {
      // Number reads blank text as 0, so this relies on valueOfText having sorted that out. With
      // most at 5, 4 passes, while 4.5, 6 and words (NaN) are refused.
      const [stars, most] = [Number(withPlainDigits(typed)), ratingMaxOf(field)]
      return Number.isInteger(stars) && stars >= 0 && stars <= most
        ? { value: stars }
        : { refusal: `is a whole number of stars from 0 to ${most}, and ${inQuotes(text)} is not one.` }
    }
    case 'duration': {
      const seconds = readTypedDuration(typed)
      if (seconds === undefined) {
        return {
          refusal: `is a length of time, and ${inQuotes(text)} is not one. Write it like 45 min, 1:30 or 1h 30m.`,
        }
      }
      return seconds > TEN_YEARS_IN_SECONDS
        ? { refusal: 'is longer than ten years, and a length of time here is at most ten years.' }
        : { value: seconds }
    }
    case 'address':
      return { value: addressOf(typed) }
    case 'barcode':
      return { value: typed }
    default:
      return undefined
  }
}

function numberValue(kind: NumberKind, field: TableField, text: string, options: TypedValueOptions): TypedValue {
  const { showsAsPercent = false, decimalSign, locale } = options
  const value = readTypedNumber(text, { unit: field.unit, decimalSign, locale })
  if (!isFiniteNumber(value)) {
    return {
      refusal: `holds a number, and ${inQuotes(text)} is not one. Write digits, like 1,250.50 — a currency symbol, a percent sign, commas and a minus sign or brackets for a negative are all fine.`,
    }
  }
  // Its last digits would be stored, and shown, as others.
  if (Math.abs(value) > Number.MAX_SAFE_INTEGER) {
    // The bound is 9,007,199,254,740,991. Above it whole numbers start to merge:
    // 9,007,199,254,740,993 would be read as one ending in 992.
    return {
      refusal: `holds numbers of up to 15 digits, and ${inQuotes(text)} has more. A column of texts keeps them all.`,
    }
  }
  const refusal = signProblem(text, { kind, unit: field.unit, showsAsPercent })
  return refusal ? { refusal } : { value }
}

/** Refusals here are the ends of sentences that begin with the field's name. */
function valueOfText(field: TableField, text: string, options: TypedValueOptions): TypedValue {
  const typed = text.trim()
  const kind = fieldKindFor(field, options.kernel)
  // This stands before the refusals, so blank text is accepted for buttons and computed fields
  // too.
  if (!typed) return {}
  if (isButtonField(field)) return { refusal: 'is a button: it is pressed, and holds nothing to type.' }
  const special = specialValue(field, typed, text)
  if (special) return special

  switch (kind) {
    case 'checkbox': {
      const value = readTypedTick(typed)
      if (value !== undefined) return { value }
      return {
        refusal: `is a tick box, so it takes yes or no — ${inQuotes(text)} is neither. Write TRUE/FALSE, yes/no or 1/0.`,
      }
    }
    case 'number':
    case 'currency':
    case 'percent':
      return numberValue(kind, field, text, options)
    case 'datetime': {
      const withTime = field.config?.kind === 'datetime'
      const date = readTypedDate(text, { withTime, zone: businessZoneOf(field), locale: options.locale })
      return date.ok ? { value: withTime ? date.instant : date.day } : { refusal: `holds a date, and ${date.why}` }
    }
    case 'json': {
      // JSON has no undefined, so that can stand for unreadable text while null, false and 0
      // remain values.
      const value = parseJson(typed)
      return value === undefined
        ? {
            refusal: `holds a document, and ${inQuotes(text)} is not valid JSON. Write the whole object, braces and all.`,
          }
        : { value }
    }
    case 'select':
    case 'multi_select':
      return choiceValue(options.options ?? choiceIndexOf(field), text, kind === 'multi_select')
    case 'member':
    case 'attachment':
      if (isUuid(typed)) return { value: typed.toLowerCase() }
      return kind === 'member'
        ? { refusal: 'names a person in this organization, so it is chosen rather than typed. Open it and pick them.' }
        : { refusal: 'holds a file, which cannot arrive as typed-in text. Open it and attach the file.' }
    case 'relation':
      return relationValue(options.relationNames, text, field.multi === true)
    case 'entity_reference':
      return entityValue(field, typed)
    case 'formula':
    case 'lookup':
    case 'rollup':
      return { refusal: 'is worked out by the system, so nothing can be written into it.' }
    case 'url': {
      const value = linkOf(typed)
      return value
        ? { value }
        : {
            refusal: `holds a link, and ${inQuotes(text)} is not one. Write it like example.com or https://example.com/page.`,
          }
    }
    case 'email':
      return isEmail(typed)
        ? { value: typed }
        : { refusal: `holds an email address, and ${inQuotes(text)} is not one. Write it like name@example.com.` }
    case 'text':
    case 'long_text':
    case 'phone':
      // The text is kept untrimmed here, with its outer spaces and line breaks.
      return { value: text }
  }
}

/** What the field stores for a text that somebody typed, pasted or imported, or the sentence that says why it can't. */
export function valueFromTypedText(field: TableField, text: string, options: TypedValueOptions = {}): TypedValue {
  const answer = valueOfText(field, text, options)
  if (answer.refusal === undefined) return answer
  const label = options.label ?? fieldLabel(field)
  // Spreading the answer first keeps the lists of unmatched and ambiguous names for the caller,
  // while the completed sentence replaces the bare refusal.
  return { ...answer, refusal: `${label}${answer.refusal.startsWith(':') ? '' : ' '}${answer.refusal}` }
}
