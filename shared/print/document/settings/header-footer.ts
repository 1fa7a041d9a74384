import { isPlainRecord } from '@quendal/kit/unknown-value'
import { wholeStart } from '@quendal/kit/whole-characters'
import type { DocumentSettings, HeaderFooterSpec } from './document-settings'
import { settingText } from './setting-values'

export const DEFAULT_FOOTER: HeaderFooterSpec = { center: 'Page {page} of {pages}' }

/** A piece of a header or footer: a text, or a number that only the page's layout knows. */
type TemplatePart = { readonly text: string } | { readonly field: 'page' | 'pages' }

const NONE = ['', 'none', 'off', 'false']

function specOf(...parts: readonly unknown[]): HeaderFooterSpec {
  const [left, center, right] = parts.map(settingText)
  return { ...(left && { left }), ...(center && { center }), ...(right && { right }) }
}

/** `null` for none, nothing when the value can't be read. */
export function parseHeaderFooter(value: unknown): HeaderFooterSpec | null | undefined {
  if (value === false || value === null) return null
  if (isPlainRecord(value)) return specOf(value.left, value.center ?? value.centre ?? value.middle, value.right)
  if (typeof value !== 'string') return undefined
  if (NONE.includes(value.trim().toLowerCase())) return null
  const [left, center, ...right] = value.split('|')
  return center === undefined ? specOf(undefined, left, undefined) : specOf(left, center, right.join('|'))
}

const TEXTS = /\{(title|subtitle|author|date)\}/gi

type TemplateTexts = Pick<DocumentSettings, 'title' | 'subtitle' | 'author' | 'date'>

/** No page has room for more. A long title that a header names thousands of times would fill the memory. */
const MOST_LETTERS = 1000

const shortened = (text = '') => wholeStart(text, MOST_LETTERS)

const fillTexts = (template: string, settings: TemplateTexts) =>
  shortened(
    shortened(template).replace(TEXTS, (_, name: string) =>
      shortened(settings[name.toLowerCase() as keyof TemplateTexts]),
    ),
  )

export function templateParts(template: string, settings: TemplateTexts): TemplatePart[] {
  return fillTexts(template, settings)
    .split(/\{(pages?)\}/i)
    .flatMap((piece, index): TemplatePart[] => {
      if (index % 2 === 1) return [{ field: piece.toLowerCase() === 'page' ? 'page' : 'pages' }]
      return piece === '' ? [] : [{ text: piece }]
    })
}

export const fillTemplate = (template: string, settings: TemplateTexts, page: number, pages: number): string =>
  templateParts(template, settings)
    .map((part) => ('text' in part ? part.text : String(part.field === 'page' ? page : pages)))
    .join('')
