import { recordsOf, type Stored, textOr } from '@quendal/data/stored-values'
import {
  type AccentMode,
  accentHex,
  accentShades,
  hexToHsl,
  hslText,
  normalizeHex,
} from '@quendal/design-system/accents'
import { initialsOf } from '@quendal/kit/format'
import { checkedSiteAddress } from '../site-model/checked-address'
import { httpsOrNull, textOrNull } from '../site-model/texts'

type ThemeVars = Readonly<Record<`--${string}`, string>>

export interface FooterLink {
  readonly label: string
  readonly href: string
  readonly external: boolean
}

/** How a company's site or portal looks. */
export interface PortalLook {
  readonly name: string
  readonly abbreviation: string
  readonly welcome: string | null
  readonly description: string | null
  readonly logoUrl: string | null
  readonly coverUrl: string | null
  readonly bandClass: string | null
  readonly tintClass: string | null
  readonly monogramClass: string
  /** The company's colours, made for a light page. */
  readonly primaryVars: ThemeVars | null
  /** The same for a dark page, which keeps a background of its own. */
  readonly darkVars: ThemeVars | null
  readonly footerLinks: readonly FooterLink[]
}

const WHITE = '0 0% 100%'

/** Stored code reads the finished colours, and the design system the bare numbers. */
const colorVars = (role: string, shade: string): ThemeVars => ({
  [`--${role}`]: shade,
  [`--color-${role}`]: `hsl(${shade})`,
})

/** A dark page's cards are lighter than the ground that its inks are made for. */
const readableOnCards = (ink: string) =>
  ink.replace(/\d+(?=%$)/, (lightness) => String(Math.min(Number(lightness) + 9, 100)))

interface Accent {
  readonly hex: string
  /** One of the presets, on all of which white text is readable. */
  readonly isNamed: boolean
}

function accentOf(stored: unknown): Accent | null {
  const named = accentHex({ id: textOr(stored, '').trim().toLowerCase() })
  const hex = named ?? normalizeHex(stored)
  return hex === null ? null : { hex, isNamed: named !== null }
}

/** Of the theme's own colours for charts. */
const CHART_HUES = [262, 176, 330, 42, 196, 86]
/** A greyer accent is like none of them. */
const LEAST_SATURATION = 30

/** Charts draw their first part in the accent. The colour most like it turns grey, or nobody could tell the two apart. */
function chartVars(accent: string): ThemeVars {
  const { h, s } = hexToHsl(accent)
  if (s < LEAST_SATURATION) return {}
  const turns = CHART_HUES.map((hue) => 180 - Math.abs(180 - Math.abs(h - hue)))
  return { [`--chart-${turns.indexOf(Math.min(...turns)) + 1}`]: 'var(--orvek-chip-slate)' }
}

function primaryVars({ hex, isNamed }: Accent, mode: AccentMode): ThemeVars {
  const { primary, primaryForeground, primaryInk } = accentShades(hex, mode)
  return {
    ...chartVars(hex),
    ...colorVars('primary', primary),
    ...colorVars('primary-foreground', isNamed && mode === 'light' ? WHITE : primaryForeground),
    ...colorVars('primary-ink', mode === 'dark' ? readableOnCards(primaryInk) : primaryInk),
  }
}

function secondaryVars(hex: string, mode: AccentMode): ThemeVars {
  const { primary, primaryForeground } = accentShades(hex, mode)
  return { ...colorVars('secondary', primary), ...colorVars('secondary-foreground', primaryForeground) }
}

function themeVars(style: Stored, mode: AccentMode): ThemeVars | null {
  const accent = accentOf(style.accent)
  const secondary = normalizeHex(style.accent_secondary)
  const background = mode === 'light' ? normalizeHex(style.background) : null
  const vars = {
    ...(accent && primaryVars(accent, mode)),
    ...(secondary && secondaryVars(secondary, mode)),
    ...(background && colorVars('background', hslText(hexToHsl(background)))),
  }
  return Object.keys(vars).length > 0 ? vars : null
}

function footerLinks(stored: unknown): FooterLink[] {
  return recordsOf(stored).flatMap(({ label, url }) => {
    const [text, href] = [textOrNull(label), checkedSiteAddress(textOrNull(url))]
    return text && href ? [{ label: text, href, external: href.startsWith('https://') }] : []
  })
}

/** The look from a stored style. The fallback names the company where its style does not. */
export function portalLook(style: Stored | null | undefined, fallbackName?: string | null): PortalLook {
  const stored = style ?? {}
  const name = textOrNull(stored.display_name) ?? textOrNull(fallbackName) ?? 'Client portal'
  const hasAccent = accentOf(stored.accent) !== null
  return {
    name,
    abbreviation: textOrNull(stored.abbreviation) ?? initialsOf(name),
    welcome: textOrNull(stored.welcome),
    description: textOrNull(stored.description),
    logoUrl: httpsOrNull(stored.logo_url),
    coverUrl: httpsOrNull(stored.cover_url),
    // The variables carry the accent, so the same classes suit every colour and both themes.
    bandClass: hasAccent ? 'bg-primary' : null,
    tintClass: hasAccent ? 'bg-primary/10' : null,
    monogramClass: 'bg-primary text-primary-foreground',
    primaryVars: themeVars(stored, 'light'),
    darkVars: themeVars(stored, 'dark'),
    footerLinks: footerLinks(stored.footer_links),
  }
}
