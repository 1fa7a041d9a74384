import { isRecord, stringOrEmpty } from '@quendal/kit/unknown-value'
import { defaultSettingValues, type SettingValues } from '../options/printer'
import { FLASHCARDS_PRINT_META } from './print-meta'

export interface Picture {
  readonly url: string
  readonly alt: string
}

export interface Face {
  readonly text: string
  readonly picture?: Picture
}

export interface Card {
  /** Its place in the whole deck. */
  readonly number: number
  readonly front: Face
  readonly back: Face
}

export interface Deck {
  readonly title: string
  readonly cards: readonly Card[]
}

export interface FlashcardSettings {
  readonly showSideLabel: boolean
  readonly showCardNumber: boolean
  readonly showTickMarks: boolean
  readonly showCutLines: boolean
  readonly lightBackText: boolean
  readonly mirrorBack: boolean
  readonly showImages: boolean
}

const DEFAULTS = defaultSettingValues(FLASHCARDS_PRINT_META)

export function flashcardSettings(values: SettingValues = {}): FlashcardSettings {
  const isOn = (id: keyof FlashcardSettings) => Boolean(values[id] ?? DEFAULTS[id])
  return {
    showSideLabel: isOn('showSideLabel'),
    showCardNumber: isOn('showCardNumber'),
    showTickMarks: isOn('showTickMarks'),
    showCutLines: isOn('showCutLines'),
    lightBackText: isOn('lightBackText'),
    mirrorBack: isOn('mirrorBack'),
    showImages: isOn('showImages'),
  }
}

const firstText = (...values: readonly unknown[]) => values.find((value): value is string => typeof value === 'string')

/** Only pictures of the web: a path would count from wherever the page is shown. */
function pictureOf(url: unknown, alt: unknown): { picture?: Picture } {
  return typeof url === 'string' && /^https?:\/\//i.test(url) ? { picture: { url, alt: stringOrEmpty(alt) } } : {}
}

/** Cards name their sides in several ways. While a card is still being written it may have no back. */
function readCard(value: unknown): Omit<Card, 'number'> | undefined {
  if (!isRecord(value)) return undefined
  const { front, question, term, back, answer, definition } = value
  const isPlain = typeof front === 'string'
  const frontText = isPlain ? front : firstText(question, term)
  if (frontText === undefined) return undefined
  const backText = isPlain ? back : firstText(back, answer, definition)
  return {
    front: { text: frontText, ...pictureOf(value.frontImageUrl, value.frontImageAlt) },
    back: { text: stringOrEmpty(backText), ...pictureOf(value.backImageUrl, value.backImageAlt) },
  }
}

/** The end of a range of cards; nothing when it is not set. */
const placeOf = (value: unknown, count: number) =>
  typeof value === 'number' && value >= 1 ? Math.min(Math.floor(value), count) : undefined

/** The title and the chosen cards of a set, which is a list of cards or a record that has one. */
export function readDeck(data: unknown, { fromCard, toCard }: SettingValues = {}): Deck {
  const written = isRecord(data) ? data.cards : data
  const all = (Array.isArray(written) ? written : [])
    .flatMap((card) => readCard(card) ?? [])
    .map((card, index) => ({ ...card, number: index + 1 }))
  const ends = [placeOf(fromCard, all.length) ?? 1, placeOf(toCard, all.length) ?? all.length]
  return {
    title: (isRecord(data) && stringOrEmpty(data.title).trim()) || 'Flashcards',
    cards: all.slice(Math.min(...ends) - 1, Math.max(...ends)),
  }
}

/** The list in groups of this size; the last one may be smaller. */
export const inGroups = <Item>(items: readonly Item[], size: number): Item[][] =>
  Array.from({ length: Math.ceil(items.length / size) }, (_, index) => items.slice(index * size, (index + 1) * size))
