/*
 * Turns the id of a code theme into the names of its light and dark Shiki themes, and builds the
 * page's own two themes from standard ones. `ownTheme` takes its names from the same pair that
 * `themePairOf` answers, so the two must stay in step.
 */
import { ownValue } from '@quendal/kit/own-value'
import type { ThemeRegistration } from 'shiki/types'

interface ThemePair {
  readonly light: string
  readonly dark: string
}

export const DEFAULT_CODE_THEME = 'orvek'

const OWN_CODE_THEME: ThemePair = { light: 'orvek-light', dark: 'orvek-dark' }

const CODE_THEMES: Readonly<Record<string, ThemePair>> = {
  [DEFAULT_CODE_THEME]: OWN_CODE_THEME,
  github: { light: 'github-light', dark: 'github-dark' },
}

export function themePairOf(id: string): ThemePair {
  const pair = ownValue(CODE_THEMES, id)
  // Inherited names such as "constructor" end here too, since only the table's own entries count.
  if (!pair) throw new Error(`There is no code theme "${id}".`)
  return pair
}

const JSON_PUNCTUATION = [
  'separator.dictionary.key-value',
  'separator.dictionary.pair',
  'separator.array',
  'definition.dictionary.begin',
  'definition.dictionary.end',
  'definition.array.begin',
  'definition.array.end',
].map((name) => `punctuation.${name}.json`)

/** JSON is what people read here most, and the standard themes hardly tell its keys from its values. */
const JSON_TOKEN_PALETTE = [
  { scope: ['support.type.property-name.json'], light: '#0369a1', dark: '#7dd3fc' },
  { scope: ['string.quoted.double.json', 'string.json'], light: '#047857', dark: '#6ee7b7' },
  { scope: ['constant.numeric.json'], light: '#b45309', dark: '#fbbf24' },
  { scope: ['constant.language.json'], light: '#6d28d9', dark: '#c4b5fd' },
  { scope: JSON_PUNCTUATION, light: '#4b5563', dark: '#a1a1aa' },
] as const

/** The standard theme under our name. Rules that come later win. */
export function ownTheme(standard: ThemeRegistration, mode: keyof ThemePair): ThemeRegistration {
  // Both rule lists are taken out of the copy, so that the joined list below is the only one left.
  const { tokenColors, settings, ...theme } = standard
  // `[mode]` picks one colour from each row: for "dark", property names get `#7dd3fc`.
  const jsonRules = JSON_TOKEN_PALETTE.map(({ scope, [mode]: foreground }) => ({
    scope: [...scope],
    settings: { foreground },
  }))
  return { ...theme, name: OWN_CODE_THEME[mode], tokenColors: [...(tokenColors ?? settings ?? []), ...jsonRules] }
}
