import { type ControlSizes, foldFieldControls, type MicrophoneFacts, microphonePlaces } from './fold-controls'

interface InputFacts extends MicrophoneFacts {
  readonly fieldWidth: number
  readonly sizes: ControlSizes
  readonly hasGlyph: boolean
  readonly disabled: boolean
  readonly sendable: boolean
  readonly clearable: boolean
  readonly hasMenuItems: boolean
}

/** Which of a one-line field's controls show, and where. */
export function inputControls(facts: InputFacts) {
  const { disabled, clearable, hasMenuItems } = facts
  const fold = foldFieldControls({
    fieldWidth: facts.fieldWidth,
    sizes: facts.sizes,
    allowance: facts.hasGlyph ? 40 : 16,
    send: facts.sendable,
    menuItems: !disabled && hasMenuItems,
    microphone: facts.hasMicrophone,
    clear: clearable,
  })
  const { button: microphone, row: voiceRow } = microphonePlaces(fold, facts)
  const clearRow = clearable && (!fold.clear || facts.menuFromKeyboard)
  return {
    microphone,
    clear: fold.clear,
    more: !disabled && (hasMenuItems || voiceRow || clearRow),
    rows: { clear: clearRow, voice: voiceRow },
  }
}

/**
 * The width that the text leaves to the buttons over its end. Before those have been measured, the styles tell how wide
 * so many of them are.
 */
export const widthForButtons = (measured: { cluster: number; hidden: number }, count: number): number | string =>
  measured.cluster > 0
    ? Math.max(0, Math.ceil(measured.cluster - measured.hidden) + 4 - 12)
    : `calc(${count} * (var(--orvek-tap-pill-size) + var(--orvek-tap-gap)))`
