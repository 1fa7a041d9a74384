export { splitAddOnProps } from './add-on-props'
export {
  resolveWritingFieldAddOns,
  useWritingFieldAddOns,
  WritingFieldAddOnsProvider,
} from './add-ons'
export { CompactChatRowLife, type CompactChatRowLifeProps } from './compact-chat-row-life'
export { warnMissingAddOn } from './fallbacks'
export type {
  FieldApi,
  FieldMenuAddOnProps,
  MicButtonProps,
  TextStatsAddOn,
  VoiceOptions,
  VoiceState,
  WritingFieldAddOns,
  WritingFieldNotify,
} from './types'
