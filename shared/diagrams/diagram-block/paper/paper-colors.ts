// Paper is white, whatever the page looks like. Other programs open these drawings, so colours are plain ones.
import { ACCENT_PRESETS } from '@quendal/design-system/accents'
import { channelsOf, colorOf } from '@quendal/kit/color'
import type { Tone } from '../elements/tones'

export const PAPER = {
  page: '#ffffff',
  text: '#1a1e2b',
  muted: '#5b6275',
  rule: '#d9dde7',
  panel: '#f6f7fa',
} as const

export interface ToneInks {
  readonly fill: string
  readonly stroke: string
  /** Text on the fill. */
  readonly ink: string
  /** Text on the stroke's colour. */
  readonly onStroke: string
}

const WHITE = 255
const TINT = 0.1

export function toneInks(tone: Tone): ToneInks {
  const stroke = ACCENT_PRESETS.find(({ id }) => id === tone)?.hex ?? PAPER.muted
  const fill = colorOf(channelsOf(stroke).map((channel) => WHITE - (WHITE - channel) * TINT))
  return { fill, stroke, ink: PAPER.text, onStroke: PAPER.page }
}
