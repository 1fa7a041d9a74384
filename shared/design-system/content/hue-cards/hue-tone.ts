import { ownValue } from '@quendal/kit/own-value'

/** The tone for each name of a colour that pages use. */
export const HUE_TONE = {
  indigo: 'indigo',
  emerald: 'emerald',
  blue: 'blue',
  amber: 'amber',
  purple: 'violet',
  gray: 'slate',
  red: 'destructive',
  green: 'success',
  yellow: 'amber',
  pink: 'fuchsia',
  orange: 'orange',
  teal: 'teal',
  cyan: 'cyan',
  lime: 'lime',
  rose: 'rose',
  violet: 'violet',
  slate: 'slate',
} as const

export const hueTone = (color: string | undefined): string => ownValue<string>(HUE_TONE, color) ?? 'slate'
