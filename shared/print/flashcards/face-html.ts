import { escapeHtml } from '@quendal/kit/escape-html'
import { mathTextHtml } from '../math/math-text'
import type { Face } from './deck'

/** The text with its formulas and lines. */
export const linesHtml = (text: string): string => mathTextHtml(text).replaceAll(/\r?\n/g, '<br>')

export const pictureHtml = ({ picture }: Face): string =>
  picture ? `<img class="face-image" src="${escapeHtml(picture.url)}" alt="${escapeHtml(picture.alt)}">` : ''

const MARK = /^[-•*]\s+/
/** A text is a list when at least this part of its lines begins with a mark. */
const LIST_SHARE = 0.6
const LONG_TEXT = 120

export interface CardText {
  /** The classes beside the text's own. */
  readonly classes: string
  readonly isList: boolean
  readonly html: string
}

/** The back of a card may be a list, or long. */
export function backText(text: string): CardText {
  const lines = text
    .split(/\r?\n/)
    .map((line) => line.trim())
    .filter(Boolean)
  const marked = lines.filter((line) => MARK.test(line))
  if (lines.length >= 2 && marked.length >= lines.length * LIST_SHARE) {
    const items = lines.map((line) => `<li>${mathTextHtml(line.replace(MARK, ''))}</li>`)
    return { classes: ' card-list', isList: true, html: `<ul>${items.join('')}</ul>` }
  }
  const isLong = text.includes('\n') || text.length > LONG_TEXT
  return { classes: isLong ? ' multiline' : '', isList: false, html: linesHtml(text) }
}

export const frontText = (text: string): CardText => ({ classes: '', isList: false, html: linesHtml(text) })
