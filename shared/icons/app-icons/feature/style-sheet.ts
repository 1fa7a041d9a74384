// Text, not a file: stored page code loads the marks by themselves, and `featureTileHtml` writes the base rule inline.
import { ADMIN_TILE_COLOR } from '../admin-drawings'
import { MISSING_COLOR } from '../stand-ins'

/**
 * Runs from `top` down to the area's colour with `--fi-d` of black mixed in: at 20%, a channel of
 * 100 ends at 80.
 */
const tileGradient = (top: string) =>
  `background:linear-gradient(${top},color-mix(in srgb,var(--fi-c),#000 var(--fi-d)))`
const insetRing = (opacity: string) => `box-shadow:inset 0 0 0 1px rgb(255 255 255/${opacity})`
/**
 * Without a node colour of its own, a tile falls back to the area's colour.
 */
const paledNode = (white: string) => `color-mix(in srgb,var(--fi-n,var(--fi-c)),#fff ${white})`

/**
 * Missing marks have no background to frame, and field tiles bring their own ring; admin tiles do
 * match.
 */
const PLAIN_TILE = '.qd-fi:not(.qd-fi-missing,.qd-fi-field)'

export const FILLING_BLOCK = 'display:block;width:100%;height:100%'
export const KNOCK_LINE = 'stroke:var(--fi-k)'
export const KNOCK_FILL = 'fill:var(--fi-k)'

/**
 * `--fi-k` takes half of `--fi-d`, so at 20% a cut-out gets 10% black, halfway to the shade at the
 * bottom. `look` finds inline tiles by the text `--fi-k:`, so that name must stay here.
 */
export const BASE_TILE = [
  'display:inline-block!important',
  'flex:none!important',
  'margin:0!important',
  'padding:0',
  'box-sizing:border-box',
  'vertical-align:middle',
  'line-height:0',
  'overflow:hidden',
  'border-radius:22.37%',
  'color:#fff',
  '--fi-d:20%',
  '--fi-k:color-mix(in srgb,var(--fi-c),#000 calc(var(--fi-d)/2))',
  tileGradient('var(--fi-c)'),
].join(';')

const FIELD_TILE = [
  'background:radial-gradient(60% 60% at var(--fi-g,50% 50%),color-mix(in srgb,var(--fi-c) 36%,transparent),transparent 70%),linear-gradient(160deg,#171B28,#07080C)',
  insetRing('.08'),
  `color:${paledNode('38%')}`,
  '--fi-k:#10131B',
].join(';')

/** Twice: a tile as HTML text carries the base rule inline, and there a look wins only with priority. */
const look = (selector: string, declarations: string) =>
  `${selector}{${declarations}}${selector}[style*="--fi-k:"]{${declarations.replace(/;|$/g, '!important$&')}}`

export const FEATURE_ICON_CSS = [
  `.qd-fi{${BASE_TILE}}`,
  `@supports (color:hsl(from red h s calc(l + 5))){.qd-fi{${tileGradient('hsl(from var(--fi-c) h s calc(l + 5))')}}}`,
  `.qd-fi-k{${KNOCK_LINE}}`,
  `.qd-fi-kf{${KNOCK_FILL}}`,
  `.qd-fi>svg{${FILLING_BLOCK}}`,
  look('.qd-fi[data-ink=dark]', 'color:#1A1A1F;--fi-d:6%'),
  look('.qd-fi-missing', `background:none;color:${MISSING_COLOR}`),
  look('.qd-fi.qd-fi-admin', `background:${ADMIN_TILE_COLOR};color:#fff;--fi-k:${ADMIN_TILE_COLOR}`),
  look('.qd-fi.qd-fi-field', FIELD_TILE),
  `.qd-fi-field .qd-fi-n:not(.qd-fi-kf){fill:${paledNode('12%')}}`,
  `:is(.dark,[data-theme=dark]) ${PLAIN_TILE}{${insetRing('.1')}}`,
  `@media (prefers-color-scheme:dark){:root:not(.dark,.light,[data-theme]) ${PLAIN_TILE}{${insetRing('.1')}}}`,
].join('')
