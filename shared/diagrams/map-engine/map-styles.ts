// The looks of drawn maps. They hold both themes, since a drawing can be shown in another page than it was made for.
import { ACCENT_PRESETS, accentShades } from '@quendal/design-system/accents'
import type { Tone } from '../diagram-block/elements/tones'
import { NODE_STATUSES } from '../node-status'
import { FONTS } from './map-layout'

/**
 * Builds the CSS text for one drawing, with each rule bound to the drawing's id. `mapStyles` lists
 * the rules shared by both themes, then adds the output of `themeRules` twice, once for each value
 * of `data-theme` on the root. Neutral colours come from `COLORS`, those of tones and statuses
 * through `toneColor`. A root without `data-theme` gets sizes and widths but none of these
 * colours.
 */
export type MapTheme = 'light' | 'dark'

/**
 * `label` fills the plate, while the words of `.ovd-label` take `text`, which also strokes the
 * ring of a focused or selected node.
 */
const COLORS = {
  light: { card: '#ffffff', text: '#1a1e2b', muted: '#5b6275', line: '#7d8598', label: '#ffffff' },
  dark: { card: '#2b2d33', text: '#eceef4', muted: '#a9aebd', line: '#8b91a3', label: '#212226' },
} as const

/** Other programs read the drawing too, and not all of them know variables. */
const toneColor = (tone: Tone, theme: MapTheme): string => {
  const hex = ACCENT_PRESETS.find(({ id }) => id === tone)?.hex
  // The shade is split at its blanks, so `243 75% 59%` would become `hsl(243, 75%, 59%)`.
  const [hue, saturation, lightness] = accentShades(hex, theme).primary.split(' ')
  return `hsl(${hue}, ${saturation}, ${lightness})`
}

const FONT = 'Inter, system-ui, sans-serif'

/**
 * Boxes and bars get a colour only for the given `tones`, marks for each entry of `NODE_STATUSES`.
 * These selectors are more specific than the shared `stroke: none` and `fill: none`, so they win
 * for rings and marks.
 */
function themeRules(root: string, theme: MapTheme, tones: readonly Tone[]): readonly string[] {
  const { card, text, muted, line, label } = COLORS[theme]
  return [
    `${root} .ovd-box { fill: ${card} }`,
    `${root} .ovd-label { fill: ${text} }`,
    `${root} .ovd-small { fill: ${muted} }`,
    `${root} .ovd-line { stroke: ${line} }`,
    `${root} .ovd-head { fill: ${line} }`,
    `${root} .ovd-plate { fill: ${label} }`,
    `${root} .ovd-node:focus-visible .ovd-ring, ${root} .ovd-node[data-selected] .ovd-ring { stroke: ${text} }`,
    ...tones.flatMap((tone) => [
      `${root} .ovd-${tone} .ovd-box { stroke: ${toneColor(tone, theme)} }`,
      `${root} .ovd-${tone} .ovd-bar { fill: ${toneColor(tone, theme)} }`,
    ]),
    ...Object.entries(NODE_STATUSES).map(
      ([status, { tone }]) => `${root} .ovd-node[data-status=${status}] .ovd-mark { fill: ${toneColor(tone, theme)} }`,
    ),
  ]
}

/** For the drawing with that id. */
export const mapStyles = (id: string, tones: readonly Tone[]): string =>
  [
    `#${id} { font-family: ${FONT} }`,
    `#${id} .ovd-label { font-size: ${FONTS.label.size}px; font-weight: 600 }`,
    `#${id} .ovd-small { font-size: ${FONTS.small.size}px }`,
    `#${id} .ovd-line { fill: none; stroke-width: 1.5 }`,
    `#${id} .ovd-dashed { stroke-dasharray: 6 4 }`,
    `#${id} .ovd-box { stroke-width: 1.5 }`,
    `#${id} .ovd-node { cursor: pointer; outline: none }`,
    `#${id} .ovd-ring { fill: none; stroke: none; stroke-width: 2.5 }`,
    `#${id} .ovd-mark { fill: none }`,
    `#${id} .ovd-node[data-current] .ovd-box { stroke-width: 4 }`,
    `#${id} .ovd-node[data-status=skipped] { opacity: 0.5 }`,
    ...themeRules(`#${id}[data-theme=light]`, 'light', tones),
    ...themeRules(`#${id}[data-theme=dark]`, 'dark', tones),
  ].join('\n')
