/** The first is the default. */
export const ACCENT_PRESETS = [
  { id: 'blue', label: 'Blue', hex: '#1773cf' },
  { id: 'indigo', label: 'Indigo', hex: '#4f46e5' },
  { id: 'violet', label: 'Violet', hex: '#7c3aed' },
  { id: 'purple', label: 'Purple', hex: '#9333ea' },
  { id: 'pink', label: 'Pink', hex: '#db2777' },
  { id: 'rose', label: 'Rose', hex: '#e11d48' },
  { id: 'red', label: 'Red', hex: '#dc2626' },
  { id: 'orange', label: 'Orange', hex: '#c2410c' },
  { id: 'amber', label: 'Amber', hex: '#b45309' },
  { id: 'green', label: 'Green', hex: '#15803d' },
  { id: 'emerald', label: 'Emerald', hex: '#047857' },
  { id: 'teal', label: 'Teal', hex: '#0f766e' },
  { id: 'cyan', label: 'Cyan', hex: '#0e7490' },
  { id: 'slate', label: 'Slate', hex: '#475569' },
] as const

/**
 * Taken by position: `accentStyle` answers this id with no attributes, and `accentShades` falls
 * back on this hex when given no valid colour. Putting another preset first changes both, and
 * 'blue' would then get attributes of its own.
 */
export const [DEFAULT_ACCENT] = ACCENT_PRESETS
