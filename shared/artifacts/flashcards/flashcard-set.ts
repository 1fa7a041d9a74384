// What a set of flashcards is made of. Models write the sides of a card as texts, lists or records.
import { capitalize } from '@quendal/kit/capitalize'
import { ownValue } from '@quendal/kit/own-value'
import { parseJson } from '@quendal/kit/parse-json'
import { isRecord, stringOrEmpty } from '@quendal/kit/unknown-value'
import { KIND_KEY } from '@quendal/rich-content/kind-key'
import { type Fields, fieldWords, readFields, valueInWords, withRestInLine } from '@quendal/rich-content/written-fields'

/** A set as its answer has written it. */
export interface FlashcardSetData extends Fields {
  readonly cards?: unknown
  readonly title?: unknown
  /** All cards are there, although their answer still arrives. */
  readonly isComplete?: unknown
}

interface DeeperCard {
  readonly front: string
  /** Nothing while it hasn't arrived, or where none was written. */
  readonly back?: string
  readonly additionalDetails?: Fields
}

export interface Flashcard extends DeeperCard {
  /** What the card says besides its sides. It stands on the back, too. */
  readonly also?: string
  /** Cards that lead further into this one's subject. */
  readonly subcards: readonly DeeperCard[]
}

/** Stands on the back of a card that nobody finished. */
export const NO_ANSWER = '_No answer — the response stopped early._'

/** What a side says; nothing for a value that says nothing. */
export function faceText(value: unknown): string | undefined {
  if (typeof value === 'string') return value
  if (typeof value === 'number' || typeof value === 'boolean') return String(value)
  if (Array.isArray(value)) return value.flatMap((item) => said(item, (text) => `- ${text}`)).join('\n')
  if (!isRecord(value)) return undefined
  return Object.entries(value)
    .flatMap(([name, field]) => said(field, (text) => `**${name}:** ${text}`))
    .join('\n\n')
}

function said(value: unknown, write: (text: string) => string): string[] {
  const text = faceText(value)
  return text ? [write(text)] : []
}

const EXTRA = 'card_extra_'

/**
 * All that a card says besides its two sides. Where `additionalDetails` has a field of the same name, the card's own
 * gets a prefix.
 */
function detailsOf({ front: _, back: __, additionalDetails, ...others }: Fields): Fields | undefined {
  const details = new Map(isRecord(additionalDetails) ? Object.entries(additionalDetails) : [])
  for (const [name, value] of Object.entries(others)) details.set(details.has(name) ? `${EXTRA}${name}` : name, value)
  return details.size > 0 ? Object.fromEntries(details) : undefined
}

function filledList(value: unknown): readonly unknown[] | undefined {
  const list = typeof value === 'string' ? parseJson(value) : value
  return Array.isArray(list) && list.length > 0 ? list : undefined
}

export function deeperCardsOf(details: Fields | undefined): DeeperCard[] {
  if (!details) return []
  const written = filledList(ownValue(details, 'subcards')) ?? filledList(ownValue(details, `${EXTRA}subcards`)) ?? []
  return written.flatMap((entry) => {
    if (!isRecord(entry)) return []
    const { front, back, subcards: _, ...others } = entry
    const text = stringOrEmpty(front).trim()
    if (!text) return []
    return {
      front: text,
      ...(typeof back === 'string' && { back }),
      ...(Object.keys(others).length > 0 && { additionalDetails: others }),
    }
  })
}

const SIDE_NAMES = {
  front: ['term', 'question', 'word', 'phrase', 'prompt', 'q'],
  back: ['definition', 'answer', 'translation', 'meaning', 'a'],
}
/** Fields that stand beside a card, or that an application around uses. */
const NO_WORDS = /^(?:topic|detailed_explanation|difficulty|card_kind|tags|subcards|additionalDetails)$|ur[il]$|image/i

interface Sides {
  readonly front?: unknown
  readonly back?: unknown
  /** What else the card says, which stands on its back. */
  readonly more: Fields
}

/** The sides under whichever names. One that has none of these takes the first field that is left. */
export function sidesOf(card: Fields): Sides {
  const { fields, rest } = readFields(card, SIDE_NAMES)
  const own = Object.entries(rest).filter(([name]) => Object.hasOwn(card, name) && !NO_WORDS.test(name))
  const front = fields.front ?? own.shift()?.[1]
  // A card with a proper front may still get its back.
  const back = fields.back ?? (Object.hasOwn(card, 'front') ? undefined : own.shift()?.[1])
  return { front, back, more: Object.fromEntries(own) }
}

function readCard(card: Fields): Flashcard {
  const { front, back: written, more } = sidesOf(card)
  const own = faceText(written)
  const named = Object.entries(more).map(([name, value]) => [capitalize(fieldWords(name)), value])
  const also = faceText(Object.fromEntries(named)) ?? ''
  const back = own === undefined ? undefined : [own, also].filter(Boolean).join('\n\n')
  const additionalDetails = detailsOf(card)
  return {
    front: faceText(front) ?? '',
    ...(back !== undefined && { back }),
    ...(also !== '' && { also }),
    ...(additionalDetails && { additionalDetails }),
    subcards: deeperCardsOf(additionalDetails),
  }
}

const SET_NAMES = {
  cards: ['flashcards', 'items', 'questions', 'terms'],
  title: ['set title', 'deck title', 'name', 'topic'],
  description: ['summary', 'subtitle'],
  isComplete: [],
}

/** The list of cards, which may be the set itself. */
export function writtenCards(set: unknown): readonly unknown[] | undefined {
  const list = isRecord(set) ? readFields(set, SET_NAMES).fields.cards : set
  return Array.isArray(list) ? list : undefined
}

/** What a set says of itself besides its cards. */
export function setWords(set: Fields = {}): { readonly title: string; readonly description: string } {
  const { fields, rest } = readFields(set, SET_NAMES)
  return {
    title: valueInWords(fields.title),
    description: withRestInLine(valueInWords(fields.description), rest),
  }
}

export const readCards = (set: unknown): Flashcard[] => (writtenCards(set) ?? []).filter(isRecord).map(readCard)

/** The set as text, with the cards that have both sides. */
export function writeSet(cards: readonly DeeperCard[], title: unknown): string {
  return JSON.stringify({
    [KIND_KEY]: 'flashcard_set',
    ...(typeof title === 'string' && title !== '' && { title }),
    cards: cards.filter(({ front, back }) => front && back).map(({ front, back }) => ({ front, back })),
  })
}

const GENERIC_TITLES = new Set([
  'flashcards',
  'flashcard',
  'flash cards',
  'flash card',
  'flashcard deck',
  'flashcards deck',
  'study cards',
  'cards',
  'deck',
  'new deck',
  'untitled',
  'untitled deck',
  'untitled set',
])

/** Whether the title says nothing of the cards. */
export function isGenericTitle(title: unknown): boolean {
  const words = stringOrEmpty(title)
    .toLowerCase()
    .replace(/[^\p{L}\p{N}]+/gu, ' ')
    .trim()
  return words === '' || GENERIC_TITLES.has(words) || GENERIC_TITLES.has(words.replace(/ \d+$/, ''))
}
