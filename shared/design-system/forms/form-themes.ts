// The themes that a published form can take.
import { knownWord } from '@quendal/design-system/attributes'
import type { CSSProperties } from 'react'

const FONTS = {
  system: 'font-sans',
  serif: 'font-serif',
  rounded: "font-sans [font-family:ui-rounded,'SF_Pro_Rounded',Nunito,Quicksand,system-ui,sans-serif]",
  mono: 'font-mono',
}

const BUTTONS = {
  solid: 'rounded-md',
  outline: 'rounded-md border border-primary bg-transparent text-primary-ink hover:bg-primary/10',
  pill: 'rounded-full px-6',
  square: 'rounded-none',
}

const BACKGROUNDS = {
  plain: 'bg-background',
  tinted: 'bg-primary/5',
  muted: 'bg-muted',
  picture: 'bg-center bg-cover bg-no-repeat',
}

/**
 * Object.keys is typed as plain strings, so the cast gives back the known words.
 */
const wordsOf = <Known extends string>(table: Readonly<Record<Known, unknown>>) => Object.keys(table) as Known[]

/**
 * The lists keep the order in which the tables are written, so system, solid and plain come first.
 */
export const FORM_FONTS = wordsOf(FONTS)
export const FORM_BUTTON_STYLES = wordsOf(BUTTONS)
export const FORM_BACKGROUNDS = wordsOf(BACKGROUNDS)

/**
 * Nothing ties these keys to the tables above, so a word added to a table needs its label added
 * here by hand.
 */
export const FORM_THEME_LABELS = {
  font: { system: 'Clean', serif: 'Classic', rounded: 'Friendly', mono: 'Typewriter' },
  button: { solid: 'Solid', outline: 'Outline', pill: 'Pill', square: 'Square' },
  background: { plain: 'Plain', tinted: 'Tinted', muted: 'Soft gray', picture: 'Picture' },
} as const

/**
 * The words are loose strings because formThemeClasses accepts unknown ones and puts its defaults
 * in their place.
 */
export interface FormTheme {
  readonly font?: string | null
  readonly button?: string | null
  readonly background?: string | null
  readonly backgroundUrl?: string | null
}

export function formThemeClasses(theme?: FormTheme | null) {
  const font = knownWord(FONTS, theme?.font) ?? 'system'
  const button = knownWord(BUTTONS, theme?.button) ?? 'solid'
  // An address of spaces alone trims to an empty string, which counts as no picture below.
  const picture = theme?.backgroundUrl?.trim()
  const asked = knownWord(BACKGROUNDS, theme?.background) ?? 'plain'
  // Without an address the picture classes would have nothing to show, so { background: 'picture',
  // backgroundUrl: '  ' } ends as plain.
  const background = asked === 'picture' && !picture ? 'plain' : asked
  // Quoted as JSON, so that nothing in the address can end the value.
  const surfaceStyle: CSSProperties =
    background === 'picture' ? { backgroundImage: `url(${JSON.stringify(picture)})` } : {}
  return {
    font,
    button,
    background,
    surface: `${FONTS[font]} ${BACKGROUNDS[background]}`,
    buttonClass: BUTTONS[button],
    surfaceStyle,
  }
}
