// What is drawn where there is no glyph, so that no mark is ever a blank.
import type { MarkSize } from './drawing'
import { isFlatLook } from './flat-glyph'
import { type AppIconLook, isRoundLook } from './looks'
import { element, esc, svgHead, xmlText } from './markup'
import { INSET_TILE } from './tile-geometry'

export interface StandInOptions {
  readonly label: string
  readonly color: string
  readonly variant?: AppIconLook
  readonly size?: MarkSize
  readonly title?: string
  readonly decorative?: boolean
  readonly noInitials?: boolean
}

export const MISSING_COLOR = '#9AA0AE'

/** A letter or digit of any script, with its combining marks. */
const LETTER = /[\p{L}\p{N}]\p{M}*/gu
const WORD = /(?:[\p{L}\p{N}]\p{M}*)+/gu

/** "CP" for "customer portal", "Hu" for "hub". */
export function initials(label: string): string {
  const words = xmlText(label).match(WORD) ?? []
  const [[first, second = ''] = [], [ofSecondWord] = []] = words.slice(0, 2).map((word) => word.match(LETTER) ?? [])
  if (!first) return '?'
  return first.toUpperCase() + (ofSecondWord?.toUpperCase() ?? second.toLowerCase())
}

export function initialsText(label: string, fill: string): string {
  const place = { x: 50, y: 50, dy: '.35em', 'text-anchor': 'middle' }
  const font = { 'font-family': 'system-ui,-apple-system,sans-serif', 'font-weight': 600, 'font-size': 38 }
  return element('text', { ...place, ...font, fill }, esc(initials(label)))
}

export function standInName({ label, title, decorative }: Pick<StandInOptions, 'label' | 'title' | 'decorative'>) {
  return decorative ? undefined : (title ?? `${label} (icon not drawn yet)`)
}

/** The label's initials, in the size and shape of the mark that they stand for. */
export function standInSvg(options: StandInOptions): string {
  const { label, variant: look = 'lumen', size, noInitials } = options
  const color = esc(options.color)
  const dark = look === 'field' || look === 'monoDark' || look === 'tinted'
  const paint = isFlatLook(look)
    ? { fill: 'none', stroke: color, 'stroke-width': 5, 'stroke-dasharray': '11 9' }
    : { fill: dark ? '#11131B' : color }
  const shape = isRoundLook(look)
    ? element('circle', { cx: 50, cy: 50, r: 46, ...paint })
    : element('rect', { ...INSET_TILE, ...paint })
  const ink = look === 'flatInk' ? 'currentColor' : look === 'flat' || dark ? color : '#FFFFFF'
  const head = { ...svgHead(size, standInName(options)), 'data-stand-in': '' }
  return element('svg', head, shape + (noInitials ? '' : initialsText(label, ink)))
}

export const missingName = (id: string) => `Missing icon: ${id}`

export function dashedQuestionMark(color: string): string {
  const dashes = { fill: 'none', stroke: color, 'stroke-width': 4, 'stroke-dasharray': '10 8' }
  const text = { x: 50, y: 64, 'text-anchor': 'middle', 'font-family': 'system-ui,sans-serif', 'font-size': 44 }
  return element('rect', { ...INSET_TILE, ...dashes }) + element('text', { ...text, fill: color }, '?')
}

/** The mark of an id that nobody knows. It always has a name, so that the mistake can be found. */
export function missingSvg(id: string, size?: MarkSize): string {
  return element('svg', svgHead(size, missingName(id)), dashedQuestionMark(MISSING_COLOR))
}
