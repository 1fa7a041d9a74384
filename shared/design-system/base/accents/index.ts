export { type AccentRef, accentHex, accentStyle } from './accent-style'
export { type Hsl, hexToHsl, hslText, normalizeHex } from './hsl'
export { ACCENT_PRESETS } from './presets'
export { ACCENT_SURFACES, type AccentMode, type AccentShades, accentShades } from './shades'
