import { ownValue } from '@quendal/kit/own-value'

const FONT_WEIGHT_WORDS = {
  thin: 100,
  hairline: 100,
  extralight: 200,
  ultralight: 200,
  light: 300,
  regular: 400,
  normal: 400,
  book: 400,
  medium: 500,
  semibold: 600,
  demibold: 600,
  bold: 700,
  extrabold: 800,
  ultrabold: 800,
  black: 900,
  heavy: 900,
}

/** Families that are on every system, or name what is. */
export const SYSTEM_FONT_FAMILY =
  /^(system-ui|ui-[a-z-]+|-apple-system|blinkmacsystemfont|serif|sans-serif|monospace|cursive|fantasy|georgia|arial|helvetica|helvetica neue|times|times new roman|courier|courier new|verdana|tahoma|segoe ui|roboto mono|sf pro.*|menlo|monaco|consolas)$/i

const LOADABLE = /^[a-z\d ]{2,40}$/i
const MOST_FAMILIES = 8

interface ParsedFontFamily {
  readonly family: string
  readonly weight: number | null
}

function weightOf(words: string): number | null {
  const word = words.toLowerCase().replace(/[\s_-]/g, '')
  return /^[1-9]00$/.test(word) ? Number(word) : (ownValue(FONT_WEIGHT_WORDS, word) ?? null)
}

/** Reads a family as people and style sheets write it, such as "Inter (Semi Bold)". */
export function parseFontFamily(value: unknown): ParsedFontFamily {
  if (typeof value !== 'string') return { family: '', weight: null }
  const text = value.trim().replace(/^["']/, '').replace(/["']$/, '')
  const bracket = text.lastIndexOf('(')
  const [name, words] = [text.slice(0, bracket).trim(), text.slice(bracket + 1, -1)]
  const hasWords = bracket > 0 && name !== '' && text.endsWith(')') && !words.includes(')')
  return hasWords ? { family: name, weight: weightOf(words) } : { family: text, weight: null }
}

/** The families among the values that have to be loaded. */
export function googleFontFamilies(values?: readonly unknown[] | null): string[] {
  const families = (values ?? []).map((value) => parseFontFamily(value).family)
  const loadable = families.filter((family) => LOADABLE.test(family) && !SYSTEM_FONT_FAMILY.test(family))
  return [...new Set(loadable)].slice(0, MOST_FAMILIES)
}

/** The address of their style sheet, at the page's own site; empty when there is nothing to load. */
export function googleFontsHref(values?: readonly unknown[] | null): string {
  const families = googleFontFamilies(values)
  if (families.length === 0) return ''
  const { origin } = typeof location === 'undefined' ? { origin: '' } : location
  const parts = families.map((name) => `family=${name.replaceAll(' ', '+')}:ital,wght@0,300..800;1,300..800`)
  return `${/^https?:/.test(origin) ? origin : ''}/api/fonts/css2?${parts.join('&')}&display=swap`
}
