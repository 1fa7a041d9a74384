/*
 * Builds bibliography items in the CSL form from loosely written settings. `normalizeReference`
 * demands an id, picks each text from the first name it may stand under, and leaves people to
 * `namesOf` and dates to `issuedOf`. Fields without a readable value are left out of the result
 * instead of being set to undefined.
 */
import { isPlainRecord } from '@quendal/kit/unknown-value'
import type { CslDate, DocumentReference, PersonName } from './document-settings'
import { numberIn, settingText } from './setting-values'

function parsePersonName(value: unknown): PersonName | undefined {
  if (isPlainRecord(value)) {
    const family = settingText(value.family ?? value.last ?? value.surname)
    const given = settingText(value.given ?? value.first)
    const literal = settingText(value.literal ?? value.name)
    if (!family && !given && !literal) return undefined
    return { ...(family && { family }), ...(given && { given }), ...(literal && { literal }) }
  }
  const text = settingText(value)
  if (text === undefined) return undefined
  // A comma means the family name comes first: `Smith, John` is family `Smith`, given `John`.
  // Without one the last word is the family name, so `Jane Doe` is family `Doe`, and `Plato` has
  // no given name.
  const [family = '', ...rest] = text.split(',')
  const words = text.split(/\s+/)
  const last = rest.length > 0 ? family.trim() : words.at(-1)
  const given = rest.length > 0 ? rest.join(',').trim() : words.slice(0, -1).join(' ')
  return { ...(last && { family: last }), ...(given && { given }) }
}

function namesOf(value: unknown): PersonName[] | undefined {
  // A single text may name several people, split at `and` or a semicolon. Commas can't split here
  // because they part family from given names.
  const names = Array.isArray(value) ? value : (settingText(value) ?? '').split(/\s+and\s+|;/)
  const read = names.map(parsePersonName).filter((name) => name !== undefined)
  return read.length > 0 ? read : undefined
}

/** A date as the processor wants it: numbers in lists, texts elsewhere. */
const plainDate = (value: unknown): unknown => {
  // Numbers are tried first, since a month written `02` arrives wrapped with its writing and would
  // otherwise become a text.
  if (Array.isArray(value)) return value.map((item) => numberIn(item) ?? plainDate(item))
  if (isPlainRecord(value)) {
    return Object.fromEntries(Object.entries(value).map(([key, field]) => [key, plainDate(field)]))
  }
  return settingText(value)
}

function issuedOf(item: Readonly<Record<string, unknown>>): CslDate | undefined {
  if (isPlainRecord(item.issued)) return plainDate(item.issued) as CslDate
  const text = settingText(item.year ?? item.date ?? item.issued)
  if (text === undefined) return undefined
  const parts = /^(\d{4})(?:-(\d{1,2})(?:-(\d{1,2}))?)?/.exec(text)?.slice(1)
  // Groups that didn't match are dropped before `Number` could make them NaN: `2020-03` gives
  // `[[2020, 3]]`. A text that doesn't start with four digits, like `in print`, is kept as a
  // literal.
  return parts ? { 'date-parts': [parts.filter((part) => part !== undefined).map(Number)] } : { literal: text }
}

/** Where each text of a reference may stand in the settings. */
const TEXT_FIELDS = {
  type: ['type'],
  title: ['title'],
  'container-title': ['container-title', 'containerTitle', 'journal', 'website', 'booktitle'],
  publisher: ['publisher'],
  'publisher-place': ['publisher-place', 'publisherPlace', 'place', 'address'],
  volume: ['volume'],
  issue: ['issue', 'number'],
  page: ['page', 'pages'],
  edition: ['edition'],
  URL: ['URL', 'url'],
  DOI: ['DOI', 'doi'],
} satisfies Partial<Record<keyof DocumentReference, readonly string[]>>

/** Nothing for an item that the text couldn't cite. */
export function normalizeReference(item: unknown): DocumentReference | undefined {
  if (!isPlainRecord(item)) return undefined
  const id = settingText(item.id) ?? settingText(item.key) ?? settingText(item['citation-key'])
  if (id === undefined) return undefined
  const texts = Object.entries(TEXT_FIELDS).flatMap(([field, keys]) => {
    // The first name present decides, even if its value is no text; the later ones are not tried
    // then.
    const key = keys.find((name) => Object.hasOwn(item, name))
    const text = key && settingText(item[key])
    return text ? [[field, text] as const] : []
  })
  const author = namesOf(item.author ?? item.authors)
  const editor = namesOf(item.editor ?? item.editors)
  const issued = issuedOf(item)
  return {
    id,
    ...Object.fromEntries(texts),
    ...(author && { author }),
    ...(editor && { editor }),
    ...(issued && { issued }),
  }
}
