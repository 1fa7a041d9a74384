import { channelsOf, relativeLuminance } from '@quendal/kit/color'
import { ownValue } from '@quendal/kit/own-value'

export interface MarkColors {
  readonly background: string
  readonly color: string
}

const NAMED_COLORS = {
  blue: '#276ee0',
  indigo: '#6761e3',
  purple: '#994eda',
  pink: '#d7267e',
  red: '#da332d',
  orange: '#bd550f',
  gold: '#946a08',
  green: '#1c8246',
  teal: '#0f7f85',
  gray: '#6c7484',
}

const HUES = [217, 262, 330, 12, 32, 152, 189, 290]

const WHITE = '#fff'
const NEAR_BLACK = '#17171c'

/** The colours of an organization's mark: its own choice, else one that its id or name always leads to. */
export function organizationColor(key: string, color?: string | null): MarkColors {
  const chosen = color?.trim().toLowerCase() ?? ''
  const background = /^#[0-9a-f]{6}$/.test(chosen) ? chosen : ownValue(NAMED_COLORS, chosen)
  if (background) {
    const lit = relativeLuminance(channelsOf(background)) + 0.05
    // Whichever of the two has the higher contrast.
    return { background, color: 1.05 / lit >= lit / 0.056 ? WHITE : NEAR_BLACK }
  }
  const hash = key.split('').reduce((sum, unit) => (sum * 31 + unit.charCodeAt(0)) >>> 0, 0)
  return { background: `hsl(${HUES[hash % HUES.length]} 62% 46%)`, color: WHITE }
}
