import {
  BookOpenGlyph,
  CodeGlyph,
  CoffeeGlyph,
  type Glyph,
  HeartGlyph,
  LightbulbGlyph,
  TargetGlyph,
  UsersGlyph,
} from '@quendal/icons/glyphs'

/** By words in the phase's name; the first that holds one counts. */
const GLYPHS: readonly (readonly [words: RegExp, glyph: Glyph])[] = [
  [/learn|study/, BookOpenGlyph],
  [/code|dev/, CodeGlyph],
  [/idea|concept/, LightbulbGlyph],
  [/team|collab/, UsersGlyph],
  [/break|rest/, CoffeeGlyph],
  [/health|wellness/, HeartGlyph],
]

export function PhaseGlyph({ name }: { name: string }) {
  const [, Icon = TargetGlyph] = GLYPHS.find(([words]) => words.test(name.toLowerCase())) ?? []
  return <Icon />
}

/** A phase without a colour of its own takes the next one in this order. */
const BARS = {
  blue: 'from-[hsl(var(--orvek-chip-blue))] to-[hsl(var(--orvek-chip-blue)/0.7)]',
  green: 'from-[hsl(var(--orvek-chip-emerald))] to-[hsl(var(--orvek-chip-emerald)/0.7)]',
  purple: 'from-[hsl(var(--orvek-chip-violet))] to-[hsl(var(--orvek-chip-violet)/0.7)]',
  orange: 'from-[hsl(var(--orvek-chip-orange))] to-[hsl(var(--orvek-chip-orange)/0.7)]',
  pink: 'from-[hsl(var(--orvek-chip-pink))] to-[hsl(var(--orvek-chip-pink)/0.7)]',
  indigo: 'from-[hsl(var(--orvek-chip-indigo))] to-[hsl(var(--orvek-chip-indigo)/0.7)]',
  red: 'from-[hsl(var(--orvek-chip-rose))] to-[hsl(var(--orvek-chip-rose)/0.7)]',
  teal: 'from-[hsl(var(--orvek-chip-teal))] to-[hsl(var(--orvek-chip-teal)/0.7)]',
}
const HUES = Object.keys(BARS) as (keyof typeof BARS)[]

/**
 * The classes of a phase's bar. Only the hue is taken from `color`, since the page has no styles for other colour
 * classes.
 */
export function phaseBar(color: string, place: number): string {
  const hue = HUES.find((name) => color.includes(`-${name}-`)) ?? HUES[place % HUES.length] ?? 'blue'
  return `bg-linear-to-r ${BARS[hue]}`
}
