export { AdaptiveComposerRow, type AdaptiveComposerRowProps } from './composer/adaptive-row'
export { ComposerExpandToggle, type ComposerExpandToggleProps } from './composer/expand-toggle'
export {
  COMPOSER_BAR_CLASS,
  COMPOSER_SEND_CELL_CLASS,
  COMPOSER_TRAIL_CLASS,
  type ComposerLook,
  composerExpandedMaxHeight,
  composerFrameClass,
} from './composer/frame'
export {
  ComposerSendKeys,
  composerSendKeyRows,
  modKeyLabel,
  type SendKeyRow,
  type SendKeyRules,
} from './composer/send-keys'
export { FIELD_CONTROL_SIZES, foldFieldControls } from './layout/fold-controls'
export { ProInput } from './pro-input'
export { ProTextarea } from './pro-textarea'
export {
  type ComposerKey,
  type ComposerKeyIntent,
  type ComposerKeyRules,
  composerKeyIntent,
  submitsMessage,
  useKeyboardHint,
} from './sending/composer-keys'
export type { FieldEditor, ProInputProps, ProTextareaProps, WritingInput, WritingTextarea } from './types'
export type { DictationStart, VoicePlace, VoicePlaceFacts, VoicePlaceRule } from './voice/use-dictation'
