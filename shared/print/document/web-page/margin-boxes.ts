import type { DocumentSettings, HeaderFooterSpec } from '../settings/document-settings'
import { templateParts } from '../settings/header-footer'

const PLACES = ['left', 'center', 'right'] as const

const SIGNS: Readonly<Record<string, string>> = { '\\': '\\\\', '"': '\\"', '<': '\\3C ', '>': '\\3E ' }

const cssString = (text: string) =>
  `"${text.replace(/[\r\n\f]+/g, ' ').replace(/[\\"<>]/g, (sign) => SIGNS[sign] ?? sign)}"`

function boxContent(template: string, settings: DocumentSettings): string {
  const parts = templateParts(template, settings)
  return parts.map((part) => ('text' in part ? cssString(part.text) : `counter(${part.field})`)).join(' ') || 'none'
}

/** The boxes above or below a page's text. */
export const marginBoxesCss = (
  edge: 'top' | 'bottom',
  spec: HeaderFooterSpec | undefined,
  settings: DocumentSettings,
  look: string,
): string =>
  PLACES.flatMap((place) => {
    const template = spec?.[place]
    return template === undefined ? [] : `@${edge}-${place} { content: ${boxContent(template, settings)}; ${look} }`
  }).join('\n')

export const NO_MARGIN_BOXES = ['top', 'bottom']
  .flatMap((edge) => PLACES.map((place) => `@${edge}-${place} { content: none }`))
  .join(' ')
