import type { CSSProperties } from 'react'
import { normalizeHex } from './hsl'
import { ACCENT_PRESETS, DEFAULT_ACCENT } from './presets'
import { accentShades } from './shades'

export type AccentRef = { readonly id: string; readonly hex?: never } | { readonly hex: string; readonly id?: never }

export function accentHex(accent: AccentRef | null | undefined): string | null {
  if (accent?.id == null) return normalizeHex(accent?.hex)
  return ACCENT_PRESETS.find(({ id }) => id === accent.id)?.hex ?? null
}

type AccentStyle = {
  readonly 'data-orvek-accent'?: string
  readonly style?: CSSProperties & Readonly<Record<`--${string}`, string>>
}

/** Finding readable shades takes a while, and a drawing can have hundreds of boxes in a few presets. */
const presetStyles = new Map<string, AccentStyle>()

/** Spread onto an element, it gives everything inside the accent. The default preset leaves the page's own colour. */
export function accentStyle(accent: AccentRef | null | undefined): AccentStyle {
  const hex = accentHex(accent)
  if (!hex || accent?.id === DEFAULT_ACCENT.id) return {}
  const known = presetStyles.get(accent?.id ?? '')
  if (known) return known
  const [light, dark] = [accentShades(hex, 'light'), accentShades(hex, 'dark')]
  const made: AccentStyle = {
    'data-orvek-accent': accent?.id ?? 'custom',
    style: {
      '--orvek-accent-primary': light.primary,
      '--orvek-accent-primary-foreground': light.primaryForeground,
      '--orvek-accent-primary-ink': light.primaryInk,
      '--orvek-accent-dark-primary': dark.primary,
      '--orvek-accent-dark-primary-foreground': dark.primaryForeground,
      '--orvek-accent-dark-primary-ink': dark.primaryInk,
    },
  }
  if (accent?.id) presetStyles.set(accent.id, made)
  return made
}
