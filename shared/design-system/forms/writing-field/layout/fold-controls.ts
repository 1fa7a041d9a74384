export interface ControlSizes {
  /** The size of a button. The microphone has one of its own. */
  readonly box: number
  readonly microphone: number
}

/** In pixels. The first row that fits the field holds. */
export const FIELD_CONTROL_SIZES = {
  touchGrow: { box: 44, microphone: 52 },
  dense: { box: 28, microphone: 28 },
  coarse: { box: 38, microphone: 46 },
  fine: { box: 38, microphone: 34 },
} as const satisfies Record<string, ControlSizes>

export function fieldControlSizes(field: { touchGrow: boolean; dense: boolean; coarse: boolean }): ControlSizes {
  if (field.touchGrow && field.coarse) return FIELD_CONTROL_SIZES.touchGrow
  if (field.dense) return FIELD_CONTROL_SIZES.dense
  return field.coarse ? FIELD_CONTROL_SIZES.coarse : FIELD_CONTROL_SIZES.fine
}

type Foldable = 'expand' | 'clear' | 'microphone'

interface FoldInput extends Partial<Readonly<Record<Foldable | 'send' | 'menuItems', boolean>>> {
  /** 0 while it isn't known. */
  readonly fieldWidth: number
  readonly sizes: ControlSizes
  /** What padding and glyphs take of the width. */
  readonly allowance: number
  /** The room that the text keeps. */
  readonly minTextWidth?: number
}

interface FoldedControls {
  readonly microphone: 'inline' | 'folded' | 'none'
  readonly clear: boolean
  readonly expand: boolean
  readonly folded: readonly Foldable[]
  readonly menu: boolean
  readonly clusterWidth: number
}

/** In this order they give way to the text. */
const FOLDING_ORDER: readonly Foldable[] = ['expand', 'clear', 'microphone']

const defaultTextWidth = (fieldWidth: number) => Math.max(48, Math.min(140, Math.round(fieldWidth * 0.5)))

/** Which buttons stand over the field's end, and which ones go into its menu, so that the text keeps its room. */
export function foldFieldControls(input: FoldInput): FoldedControls {
  const { fieldWidth, sizes, allowance, minTextWidth = defaultTextWidth(fieldWidth), send, menuItems } = input
  const inline = new Set(FOLDING_ORDER.filter((control) => input[control]))
  const folded: Foldable[] = []

  const hasMenu = () => Boolean(menuItems) || folded.length > 0
  const clusterWidth = () => {
    const boxes = [send, hasMenu(), inline.has('clear'), inline.has('expand')].filter(Boolean).length
    return boxes * sizes.box + (inline.has('microphone') ? sizes.microphone : 0)
  }
  const room = fieldWidth > 0 ? fieldWidth - allowance - minTextWidth : Number.POSITIVE_INFINITY
  for (const control of FOLDING_ORDER) {
    if (clusterWidth() <= room) break
    if (inline.delete(control)) folded.push(control)
  }

  return {
    microphone: inline.has('microphone') ? 'inline' : folded.includes('microphone') ? 'folded' : 'none',
    clear: inline.has('clear'),
    expand: inline.has('expand'),
    folded,
    menu: hasMenu(),
    clusterWidth: clusterWidth(),
  }
}

export interface MicrophoneFacts {
  readonly hasMicrophone: boolean
  /** A recording or transcription, which keeps its button. */
  readonly voiceRuns: boolean
  /** Opened by its keys, the menu has the rows of all buttons, which the keyboard cannot reach. */
  readonly menuFromKeyboard: boolean
}

/** Whether the microphone stands over the field, in its menu, or in both. */
export function microphonePlaces(fold: FoldedControls, facts: MicrophoneFacts): { button: boolean; row: boolean } {
  const button = facts.hasMicrophone && (fold.microphone === 'inline' || facts.voiceRuns)
  return { button, row: facts.hasMicrophone && (!button || facts.menuFromKeyboard) }
}
