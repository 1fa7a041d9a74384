import type { CSSProperties } from 'react'
import type { SeriesConfig } from './points'

const themeColor = (name: string) => `hsl(var(--${name}))`

export const CHART_THEME_COLORS: readonly string[] = [
  'primary',
  'success',
  'warning',
  'destructive',
  'chart-1',
  'chart-2',
  'chart-3',
  'chart-4',
  'chart-5',
  'chart-6',
  'accent-foreground',
  // Last, since it can hardly be told from the first.
  'info',
].map(themeColor)

export const CHART_MUTED_COLOR = themeColor('muted-foreground')
export const CHART_INK_COLOR = themeColor('foreground')

export const themeColorAt = (position: number): string =>
  CHART_THEME_COLORS[position % CHART_THEME_COLORS.length] ?? CHART_INK_COLOR

/** They can be told apart side by side, and none of them stands for a success or a failure. */
const PLAIN_COLORS = ['primary', 'chart-4', 'chart-2', 'chart-1', 'chart-5', 'chart-6'].map(themeColor)

/** For groups of which none is a success or a warning. */
export const plainColorAt = (position: number): string =>
  PLAIN_COLORS[position % PLAIN_COLORS.length] ?? CHART_INK_COLOR

const STATES: Readonly<Record<string, readonly string[]>> = {
  success: ['paid', 'done', 'completed', 'approved', 'shipped', 'delivered'],
  destructive: ['late', 'overdue', 'failed', 'refused', 'rejected', 'returned'],
}

/** The colour that a state has in every chart, whatever stands beside it. */
function stateColor(label: string): string | undefined {
  const word = label.trim().toLowerCase()
  const tone = Object.keys(STATES).find((name) => STATES[name]?.includes(word))
  return tone && themeColor(tone)
}

/** A colour for each group. States have their own, but no two groups of a chart have one of these in common. */
export function groupColors(labels: readonly string[]): string[] {
  const own = labels.map(stateColor)
  let plain = 0
  return own.map((color, place) => (color && own.indexOf(color) === place ? color : plainColorAt(plain++)))
}

const THEME_COLOR = /^(?:hsl\(var\(--[\w-]+\)\)|var\(--[\w-]+\))$/
/** With one of these a text of any content passes for a colour, also one that loads a picture. */
const CARRIES_OTHER_TEXT = /\\|(?:var|env|attr|if)\(/i

/** A colour that may come from a stranger; nothing when it is none. */
export function knownColor(color: unknown): string | undefined {
  if (typeof color !== 'string') return undefined
  if (THEME_COLOR.test(color)) return color
  return !CARRIES_OTHER_TEXT.test(color) && CSS.supports('color', color) ? color : undefined
}

/** A custom property for each series that has a colour. */
export function chartColorVars(config: SeriesConfig): CSSProperties {
  return Object.fromEntries(
    Object.entries(config).flatMap(([key, { color }]) => {
      const known = knownColor(color)
      return known ? [[`--color-${key}`, known]] : []
    }),
  )
}
