// What a deck of slides is made of. Models write its parts in several places and under several names.
import { fieldOf, isRecord, jsonOf } from '@quendal/kit/unknown-value'
import { type ChartSpec, normalizeChart } from '@quendal/rich-content/figures/chart-spec'
import type { MediaRef } from '@quendal/rich-content/media/media-client'
import { readFields, valueInWords, withRestInLine } from '@quendal/rich-content/written-fields'
import { shownText } from '../shown-text'
import type { DeckTheme } from './deck-theme'
import { readSlide, wordsIn } from './written-slide'

/** One slide as it was written. Its fields are read through the functions below. */
export type Slide = Readonly<Record<string, unknown>>

export interface Deck {
  readonly slides: readonly Slide[]
  /** The deck's own theme, as it was written. */
  readonly theme: DeckTheme
  readonly slideSize: unknown
  readonly title: string | undefined
  /** What it says besides its slides, such as who holds it. */
  readonly about: string
}

const DEFAULT_THEME: DeckTheme = { primaryColor: '#2563eb', secondaryColor: '#1e40af' }

const DECK_NAMES = { title: [], presentation: [], subtitle: ['description', 'tagline'] }

/** Nothing when the value holds no list of slides. */
export function readDeck(value: unknown): Deck | undefined {
  const inner = fieldOf(value, 'presentation')
  const written = (name: string) => fieldOf(inner, name) ?? fieldOf(value, name)
  const slides = written('slides') ?? value
  if (!Array.isArray(slides)) return undefined
  const [theme, title] = [written('theme'), fieldOf(value, 'title')]
  const { fields, rest } = readFields({ ...(isRecord(value) && value), ...(isRecord(inner) && inner) }, DECK_NAMES)
  const first = jsonOf(slides[0]) ?? ''
  // The first slide mostly says the same.
  const isNews = (said: unknown) => !first.includes(jsonOf(said) ?? '')
  const others = Object.entries(wordsIn(rest)).filter(([, said]) => isNews(said))
  return {
    // A slide that is no record draws as an empty one, so that the numbers of the others stay.
    slides: slides.map((slide) => (isRecord(slide) ? readSlide(slide) : {})),
    theme: isRecord(theme) ? theme : DEFAULT_THEME,
    slideSize: written('slideSize'),
    title: typeof title === 'string' ? title : shownText(fieldOf(inner, 'title')) || undefined,
    about: withRestInLine(isNews(fields.subtitle) ? valueInWords(fields.subtitle) : '', Object.fromEntries(others)),
  }
}

export const slideText = (slide: Slide, ...names: readonly string[]): string =>
  names.map((name) => shownText(slide[name])).find(Boolean) ?? ''

export const extraOf = (slide: Slide, name: string): unknown => fieldOf(slide.extra, name)

/** What the speaker says to the slide. It stands on none. */
export const notesOf = (slide: Slide): string => shownText(extraOf(slide, 'notes'))

export const shownTexts = (list: unknown): readonly string[] =>
  Array.isArray(list) ? list.map(shownText).filter(Boolean) : []

const isMediaRef = (value: unknown): value is MediaRef =>
  isRecord(value) ? typeof value.file_id === 'string' : typeof value === 'string' && value !== ''

export const imageRefOf = (slide: Slide): MediaRef | undefined =>
  [slide.image_url, slide.imageUrl, extraOf(slide, 'image')].find(isMediaRef)

/** The words by which the application around finds a photo. */
export function imagePromptOf(slide: Slide): string | undefined {
  const prompt = extraOf(slide, 'imagePrompt') ?? extraOf(slide, 'image_prompt')
  return typeof prompt === 'string' && prompt.trim() !== '' ? prompt.trim() : undefined
}

export const hasImage = (slide: Slide): boolean => imageRefOf(slide) !== undefined || imagePromptOf(slide) !== undefined

/** A chart of live data, which the application around draws. */
export const hasBoundChart = (slide: Slide): boolean => isRecord(fieldOf(extraOf(slide, 'chart'), 'binding'))

interface SlideFigure {
  readonly value: string
  readonly label: string
}

const recordsOf = (list: unknown): readonly Slide[] => (Array.isArray(list) ? list.filter(isRecord) : [])

export const figuresOf = (slide: Slide): readonly SlideFigure[] =>
  recordsOf(extraOf(slide, 'stats')).map(({ value, label }) => ({ value: shownText(value), label: shownText(label) }))

/** Rows of cells, the heads first. Empty where the slide has no table. */
export function tableOf(slide: Slide): readonly (readonly string[])[] {
  const rows = extraOf(slide, 'table')
  return Array.isArray(rows) ? rows.filter(Array.isArray).map(shownTextsWithBlanks) : []
}

const shownTextsWithBlanks = (cells: readonly unknown[]): string[] => cells.map(shownText)

/** The chart that the slide itself holds. */
export function chartOf(slide: Slide): ChartSpec | undefined {
  const written = extraOf(slide, 'chart')
  if (!isRecord(written) || hasBoundChart(slide)) return undefined
  const chart = normalizeChart(written)
  return 'error' in chart ? undefined : chart
}

interface SlideColumn {
  readonly title: string
  readonly bullets: readonly string[]
}

/** The columns of a slide. One that has none gets its bullets in two halves. */
export function columnsOf(slide: Slide): readonly SlideColumn[] {
  const columns = extraOf(slide, 'columns')
  if (Array.isArray(columns)) {
    return recordsOf(columns).map(({ title, bullets }) => ({ title: shownText(title), bullets: shownTexts(bullets) }))
  }
  const bullets = shownTexts(slide.bullets)
  const half = Math.ceil(bullets.length / 2)
  return [bullets.slice(0, half), bullets.slice(half)].map((part) => ({ title: '', bullets: part }))
}
