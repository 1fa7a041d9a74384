/*
 * Turns a colour name from a note's or frame's data into border and fill colours. These refer to
 * theme variables, so they follow the theme, and an unknown name falls back to a default.
 */
import { ownValue } from '@quendal/kit/own-value'

/**
 * tint('info', 0.6, 0.2) gives "hsl(var(--info) / 0.6)" and "hsl(var(--info) / 0.2)".
 * closedFrameFill replaces the opacity at the end of that text, so keep its form.
 */
const tint = (color: string, border: number, fill: number) => ({
  borderColor: `hsl(var(--${color}) / ${border})`,
  backgroundColor: `hsl(var(--${color}) / ${fill})`,
})

const NOTE_TINTS = {
  yellow: tint('warning', 0.6, 0.2),
  blue: tint('info', 0.6, 0.2),
  green: tint('success', 0.6, 0.2),
  purple: tint('primary', 0.5, 0.15),
  pink: tint('destructive', 0.45, 0.12),
  red: tint('destructive', 0.6, 0.18),
  gray: tint('muted-foreground', 0.5, 0.15),
}

const FRAME_TINTS = {
  yellow: tint('warning', 0.7, 0.1),
  blue: tint('info', 0.7, 0.1),
  green: tint('success', 0.7, 0.1),
  purple: tint('primary', 0.6, 0.1),
  pink: tint('destructive', 0.6, 0.1),
  red: tint('destructive', 0.7, 0.1),
  gray: tint('muted-foreground', 0.6, 0.1),
}

interface InfoTint {
  readonly borderColor: string
  readonly backgroundColor: string
}

type FrameColor = keyof typeof FRAME_TINTS

/**
 * Data can hold anything, so what isn't a string counts as no colour.
 */
const known = (color: unknown) => (typeof color === 'string' ? color : undefined)

export const noteTint = (color: unknown): InfoTint => ownValue(NOTE_TINTS, known(color)) ?? NOTE_TINTS.yellow

/** Of frames, of groups and of their samples in the legend. */
export const frameTint = (color: unknown, otherwise: FrameColor = 'purple'): InfoTint =>
  ownValue(FRAME_TINTS, known(color)) ?? FRAME_TINTS[otherwise]

/** Behind the title of a closed frame. */
export const closedFrameFill = (color: unknown): string =>
  frameTint(color).backgroundColor.replace(/\/ [\d.]+\)$/, '/ 0.15)')
