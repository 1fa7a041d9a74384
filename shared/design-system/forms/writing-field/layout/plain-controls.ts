import { type ControlSizes, foldFieldControls, type MicrophoneFacts, microphonePlaces } from './fold-controls'

/** From this width on a long text has its Expand button in its corner; a narrower one keeps that room for the text. */
const WIDE_PX = 240

export interface PlainFacts extends MicrophoneFacts {
  /** Whether the buttons stand over the end of one line, or below the text. */
  readonly controls: 'inline' | 'row'
  /** The buttons are drawn elsewhere, or not at all. */
  readonly hasControlsHost: boolean
  readonly hasLineEditor: boolean
  readonly fieldWidth: number
  readonly sizes: ControlSizes
  readonly disabled: boolean
  readonly sendable: boolean
  readonly showsSend: boolean
  readonly expandable: boolean
  readonly overflows: boolean
  readonly enableVoice: boolean
  readonly hasAudioSettings: boolean
  readonly hasMenuActions: boolean
  /** The rows of the host's menu and Copy. */
  readonly hasMenuItems: boolean
}

/** Which of a multi-line field's controls show, and where. */
export function plainControls(facts: PlainFacts) {
  const { controls, fieldWidth, expandable, overflows, disabled, enableVoice, menuFromKeyboard } = facts
  const isInline = controls === 'inline'
  const hasCorner = expandable && !isInline && !facts.hasControlsHost
  const isWide = fieldWidth === 0 || fieldWidth >= WIDE_PX
  const ownItems = !disabled && facts.hasMenuActions && facts.hasMenuItems
  const fold = foldFieldControls({
    fieldWidth,
    sizes: facts.sizes,
    allowance: isInline ? 18 : 8,
    ...(!isInline && { minTextWidth: 0 }),
    send: facts.showsSend,
    menuItems: ownItems,
    microphone: facts.hasMicrophone,
    expand: expandable && overflows && !hasCorner,
  })

  const { button: microphone, row: voiceRow } = microphonePlaces(fold, facts)
  const expandRow =
    fold.folded.includes('expand') || (expandable && overflows && ((hasCorner && !isWide) || menuFromKeyboard))
  const hasAudioRow = enableVoice && facts.hasAudioSettings
  const more = !disabled && (ownItems || voiceRow || expandRow || (!facts.hasMenuActions && hasAudioRow))
  const hasControls =
    (facts.hasMicrophone && !disabled) || ownItems || facts.sendable || (expandable && !(hasCorner && isWide)) || more
  return {
    microphone,
    ownItems,
    more,
    rows: { expand: expandRow, voice: voiceRow, audio: more && hasAudioRow },
    expand: { corner: hasCorner && isWide && overflows, inline: fold.expand },
    hasWideCorner: hasCorner && isWide,
    /** The buttons need a strip of their own below the text. */
    reservesBottom: hasControls && !isInline && !facts.hasControlsHost && !facts.hasLineEditor,
  }
}
