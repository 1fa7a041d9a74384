import { ownValue } from '@quendal/kit/own-value'
import type { PrintPaper } from '@quendal/kit/print-paper'
import { PAPER_SIZES } from '../paper-sizes'

const UNITS_MM: Readonly<Record<string, number>> = {
  px: 25.4 / 96,
  pt: 25.4 / 72,
  pc: 25.4 / 6,
  in: 25.4,
  cm: 10,
  mm: 1,
  q: 0.25,
}

const LENGTH = /^(?:calc\()?([\d.]+)([a-z]*)\)?$/i

/** In millimetres; nothing for a length that depends on something else. */
function lengthOf(text: string): number | undefined {
  const [, number, unit = ''] = LENGTH.exec(text.trim()) ?? []
  const mm = Number(number) * (UNITS_MM[unit.toLowerCase()] ?? (Number(number) === 0 ? 1 : Number.NaN))
  return Number.isFinite(mm) ? mm : undefined
}

function sizeOf(text: string): Pick<PrintPaper, 'size' | 'landscape'> {
  const words = text.toLowerCase().split(/\s+/)
  const [width, height = width] = words.flatMap(
    (word) => ownValue<readonly [number, number]>(PAPER_SIZES, word) ?? lengthOf(word) ?? [],
  )
  return {
    ...(width && height && { size: { width, height } }),
    ...(words.includes('landscape') && { landscape: true }),
  }
}

/** A declaration block, such as that of a `CSSPageRule`. */
type PageStyle = Pick<CSSStyleDeclaration, 'getPropertyValue'>

/** The paper and the margins that the `@page` rules of a page ask for. The last one counts. */
export function paperOf(rules: readonly PageStyle[]): PrintPaper {
  const last = (property: string) =>
    rules.map((rule) => rule.getPropertyValue(property)).findLast((value) => value !== '') ?? ''
  const [top, right, bottom, left] = ['top', 'right', 'bottom', 'left'].map((side) => lengthOf(last(`margin-${side}`)))
  const hasMargins = top !== undefined && right !== undefined && bottom !== undefined && left !== undefined
  return { ...sizeOf(last('size')), ...(hasMargins && { margins: { top, right, bottom, left } }) }
}

/** The rules for every page of the document, also those that only count for print. */
export function pageRulesOf(sheet: CSSStyleSheet): PageStyle[] {
  try {
    return pageRulesIn(sheet.cssRules)
  } catch {
    // A style sheet of another site can't be read.
    return []
  }
}

function pageRulesIn(rules: Iterable<CSSRule>): PageStyle[] {
  return [...rules].flatMap((rule) => {
    if (rule.type === CSSRule.PAGE_RULE) {
      const { selectorText, style } = rule as CSSPageRule
      return selectorText === '' ? style : []
    }
    if (rule.type !== CSSRule.MEDIA_RULE) return []
    const { media, cssRules } = rule as CSSMediaRule
    return media.mediaText.includes('print') ? pageRulesIn(cssRules) : []
  })
}
