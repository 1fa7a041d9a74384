import { ACCENT_PRESETS, accentShades, normalizeHex } from '@quendal/design-system/accents'
import { ownValue } from '@quendal/kit/own-value'

const ROLES = {
  primary: 'hsl(var(--primary))',
  destructive: 'hsl(var(--destructive))',
  success: 'hsl(var(--success))',
  warning: 'hsl(var(--warning))',
  info: 'hsl(var(--info))',
  muted: 'hsl(var(--muted-foreground))',
}

/** By the colour that was asked for. Thousands of lines share a few. */
const shades = new Map<string, string>()

function readable(hex: string): string {
  const known =
    shades.get(hex) ??
    `light-dark(hsl(${accentShades(hex, 'light').primary}), hsl(${accentShades(hex, 'dark').primary}))`
  shades.set(hex, known)
  return known
}

/** One of the accents, a role, or a colour as pages write it. Any other text could lead out of the page. */
function colorNamed(name: string | undefined): string | undefined {
  const hex = ACCENT_PRESETS.find(({ id }) => id === name)?.hex ?? normalizeHex(name)
  return hex ? readable(hex) : ownValue(ROLES, name)
}

/** The colour of a line, a dot or a swatch, readable in either theme. Its own colour wins over its tone. */
export const toneColor = (tone?: string, color?: string): string => colorNamed(color) ?? colorNamed(tone) ?? ROLES.muted
