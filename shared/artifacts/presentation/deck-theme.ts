/*
 * Turns a deck's theme, which may hold anything, into colours and styles that a slide can be drawn
 * with. `mergeDeckTheme` fills the gaps of a written theme from the template it names, and
 * `templateTheme` gives a template alone. Neither checks the values: that happens in `deckPalette`
 * and `slideSurfaceStyle`, so a theme has to pass through these before its colours reach a style.
 */
import { hexToHsl, hslText } from '@quendal/design-system/accents/hsl'
import { ownValue } from '@quendal/kit/own-value'
import { stringOrEmpty } from '@quendal/kit/unknown-value'
import type { CSSProperties } from 'react'

/**
 * Feeds both the type `DeckTheme` and the merge in `fieldsOf`. A field missing here is lost as
 * soon as a theme names a known template. `preset` is left out on purpose of the merge, so a
 * merged theme no longer names its template.
 */
const THEME_FIELDS = [
  'variant',
  'primaryColor',
  'secondaryColor',
  'accentColor',
  'backgroundColor',
  'textColor',
  'font',
  'surface',
] as const

/** The theme of a deck. Anybody may have written it, so each field is checked when it is read. */
export type DeckTheme = Readonly<Partial<Record<(typeof THEME_FIELDS)[number] | 'preset', unknown>>>

interface DeckThemePreset {
  readonly name: string
  readonly description: string
  readonly theme: DeckTheme
}

/**
 * The four colours go by place: primary, secondary, accent, text. `more` comes last and can
 * override the rest. The dark template gets its `surface` and `backgroundColor` through it.
 */
const preset = (
  name: string,
  description: string,
  variant: string,
  [primaryColor, secondaryColor, accentColor, textColor]: readonly [string, string, string, string],
  font: string,
  more: DeckTheme = {},
): DeckThemePreset => ({
  name,
  description,
  theme: { variant, primaryColor, secondaryColor, accentColor, textColor, font, ...more },
})

// biome-ignore format: a table reads better in rows
/** The templates, in the order of their menu. */
export const DECK_THEME_PRESETS = {
  classic: preset('Classic', 'Clean indigo–violet. Professional default.', 'fancy', ['#4F46E5', '#7C3AED', '#06B6D4', '#0F172A'], 'sans'),
  corporate: preset('Corporate', 'Conservative slate & blue — trustworthy, restrained.', 'fancy', ['#1D4ED8', '#0F766E', '#0EA5E9', '#0F172A'], 'sans'),
  editorial: preset('Editorial', 'Magazine feel — ink & amber, serif headings.', 'fancy', ['#7C2D12', '#B45309', '#D97706', '#1C1917'], 'serif'),
  bold: preset('Bold', 'High-energy rose–violet, big type + imagery.', 'deluxe', ['#E11D48', '#9333EA', '#F59E0B', '#0F172A'], 'display'),
  minimal: preset('Minimal', 'Lots of whitespace, one quiet accent. Understated.', 'generic', ['#111827', '#374151', '#6366F1', '#111827'], 'sans'),
  midnight: preset('Midnight', 'Neon cyan–violet on a dark page — vivid, modern, image-forward.', 'deluxe', ['#818CF8', '#A78BFA', '#22D3EE', '#E5E7EB'], 'display', { surface: 'dark', backgroundColor: '#0B1020' }),
  ocean: preset('Ocean', 'Fresh teal & sky — calm and clear.', 'fancy', ['#0E7490', '#0284C7', '#14B8A6', '#0F172A'], 'sans'),
  sunset: preset('Sunset', 'Warm amber–rose, image-rich.', 'deluxe', ['#EA580C', '#DB2777', '#F59E0B', '#1C1917'], 'display'),
  forest: preset('Forest', 'Grounded emerald — natural, steady.', 'fancy', ['#047857', '#65A30D', '#10B981', '#0F172A'], 'sans'),
  mono: preset('Mono', 'Grayscale with a single bold accent. Restrained.', 'generic', ['#0F172A', '#475569', '#2563EB', '#0F172A'], 'sans'),
} as const satisfies Readonly<Record<string, DeckThemePreset>>

/**
 * Case doesn't matter, so `Midnight` finds `midnight`. Only the table's own keys count, which
 * keeps a name like `__proto__` from finding something inherited.
 */
const presetOf = (key: string): DeckThemePreset | undefined =>
  ownValue<DeckThemePreset>(DECK_THEME_PRESETS, key.toLowerCase())

/**
 * `??` lets a written field win even when it is unusable. An accent of `red` over `midnight` stays
 * `red` here, and `deckPalette` later puts its own fallback in place, not the accent of
 * `midnight`. Only null and undefined are filled from the template.
 */
const fieldsOf = (theme: DeckTheme, template: DeckTheme): DeckTheme =>
  Object.fromEntries(THEME_FIELDS.map((field) => [field, theme[field] ?? template[field]]))

/** The deck's own theme, laid over the template that it names. */
export function mergeDeckTheme(theme: DeckTheme = {}): DeckTheme {
  const template = presetOf(stringOrEmpty(theme.preset))
  // Without a known template the very same object comes back, with its identity and any further
  // fields.
  return template ? fieldsOf(theme, template.theme) : theme
}

/**
 * An unknown key gives the classic template here, whereas `mergeDeckTheme` goes without one.
 */
export const templateTheme = (key: string): DeckTheme =>
  fieldsOf({}, (presetOf(key) ?? DECK_THEME_PRESETS.classic).theme)

/** Colours go into styles, where a text like `red), url(…` would load something. */
const isColor = (value: unknown): value is string => /^#[\da-f]{6}$/i.test(stringOrEmpty(value))

/**
 * Each colour is `#` and six hex digits, so a user of the palette may append two digits for
 * transparency.
 */
export interface DeckPalette {
  readonly primary: string
  readonly secondary: string
  readonly accent: string
  readonly text: string
}

export function deckPalette(theme: DeckTheme): DeckPalette {
  // Each field falls back by itself. Short forms such as `#fff` and names such as `red` are
  // refused too. The fallbacks are the colours of the classic template.
  const color = (value: unknown, instead: string) => (isColor(value) ? value : instead)
  return {
    primary: color(theme.primaryColor, '#4F46E5'),
    secondary: color(theme.secondaryColor, '#7C3AED'),
    accent: color(theme.accentColor, '#06B6D4'),
    text: color(theme.textColor, '#0F172A'),
  }
}

/**
 * The keys become the names of CSS variables, with `--` in front. Both palettes need the same
 * keys, or a slide would inherit the missing colour from the page around.
 */
const SURFACES = {
  light: {
    background: '#FFFFFF',
    foreground: '#27272A',
    muted: '#EBEBED',
    'muted-foreground': '#52525B',
    border: '#D8D8DD',
  },
  dark: {
    background: '#0B1020',
    foreground: '#E5E7EB',
    muted: '#1A2036',
    'muted-foreground': '#9CA3AF',
    border: '#2B3350',
  },
}

/**
 * A share of full brightness, from 0 to 1. A colour at exactly this value counts as light.
 */
const DARK_BELOW = 0.4

/**
 * Needs the form `#RRGGBB`, as the channels are cut out at 1, 3 and 5. Green weighs most and blue
 * least, as the eye sees them. `#0B1020` gives about 0.06 and is dark, `#FFEEDD` about 0.94 and is
 * light.
 */
function isDark(color: string): boolean {
  const channel = (start: number) => Number.parseInt(color.slice(start, start + 2), 16)
  return (0.2126 * channel(1) + 0.7152 * channel(3) + 0.0722 * channel(5)) / 255 < DARK_BELOW
}

/** The page's colours inside a slide, whatever the page around looks like. */
export function slideSurfaceStyle({ surface, backgroundColor }: DeckTheme): CSSProperties {
  // More lenient than `isColor`: spaces around and a missing `#` are accepted, so ` 0b1020 `
  // becomes `#0B1020`. Three digits are not.
  const digits = /^#?([\da-f]{6})$/i.exec(stringOrEmpty(backgroundColor).trim())?.[1]
  const own = digits === undefined ? undefined : `#${digits.toUpperCase()}`
  // A written `surface` decides alone, and whatever is not `dark` means light. Without one the
  // brightness of the background decides, and without a readable background the slide is light.
  const mode = (surface ? surface === 'dark' : own !== undefined && isDark(own)) ? 'dark' : 'light'
  // A light background under the texts of the dark palette could not be read.
  const isFitting = own !== undefined && isDark(own) === (mode === 'dark')
  // The own background has to come after the palette to replace its colour. `#ffeedd` on a dark
  // surface doesn't fit, so `#0B1020` stays.
  const palette = { ...SURFACES[mode], ...(isFitting && { background: own }) }
  const colors = { ...palette, card: palette.background, 'card-foreground': palette.foreground }
  // The variables hold bare parts such as `226 49% 8%`, without `hsl()` around them. `colorScheme`
  // makes what the browser draws itself, such as scrollbars, match.
  return {
    ...Object.fromEntries(Object.entries(colors).map(([name, color]) => [`--${name}`, hslText(hexToHsl(color))])),
    colorScheme: mode,
  }
}

/**
 * `sans` and `display` set no family, so such a slide keeps the font it inherits.
 */
export const slideFontFamily = (font: unknown): string | undefined =>
  font === 'serif' ? "ui-serif, Georgia, Cambria, 'Times New Roman', serif" : undefined
