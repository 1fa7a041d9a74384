/*
 * Writes a whole deck as Markdown text. `slidesInWords` reads the deck, puts its title and general
 * words first, and then lets `slideInWords` write the slides in their order.
 */
import { heading, inOneLine, listOf, paragraphs, tableInWords } from '@quendal/rich-content/artifacts/markdown-parts'
import type { Fields } from '@quendal/rich-content/written-fields'
import { numbersInWords } from '../chart/in-words'
import { shownText } from '../shown-text'
import {
  chartOf,
  columnsOf,
  extraOf,
  figuresOf,
  notesOf,
  readDeck,
  type Slide,
  shownTexts,
  slideText,
  tableOf,
} from './deck-data'

function slideInWords(slide: Slide): string {
  const [quote, author, notes] = [slideText(slide, 'quote'), slideText(slide, 'author', 'attribution'), notesOf(slide)]
  const chart = chartOf(slide)
  // `columnsOf` splits the bullets in halves when a slide has no columns. Without this check they
  // would be written twice, once as a list and once as columns.
  const hasColumns = Array.isArray(extraOf(slide, 'columns'))
  // An author stands behind the quote, or alone when there is none. Quote and notes are put on one
  // line, because a line break would end the quotation or the emphasis. Two spaces before a line
  // break make Markdown keep it.
  return paragraphs([
    heading(2, slideText(slide, 'title')),
    slideText(slide, 'subtitle'),
    slideText(slide, 'description'),
    quote && `> ${inOneLine(quote)}${author && ` — ${author}`}`,
    quote ? '' : author,
    listOf(shownTexts(slide.bullets)),
    listOf(figuresOf(slide).map(({ value, label }) => `**${value}** ${label}`)),
    ...(hasColumns ? columnsOf(slide).flatMap(({ title, bullets }) => [heading(3, title), listOf(bullets)]) : []),
    chart ? numbersInWords(chart) : '',
    tableInWords(tableOf(slide)),
    shownText(extraOf(slide, 'more')).replaceAll('\n', '  \n'),
    notes && `*Notes: ${inOneLine(notes)}*`,
  ])
}

/**
 * Gives nothing for a value without slides and for an empty list alike.
 */
export function slidesInWords(value: Fields): string | undefined {
  const deck = readDeck(value)
  const [first] = deck?.slides ?? []
  if (!deck || !first) return undefined
  const { title = '', about } = deck
  // The first slide often is the title once more.
  return paragraphs([
    title === slideText(first, 'title') ? '' : heading(1, title),
    about,
    ...deck.slides.map(slideInWords),
  ])
}
