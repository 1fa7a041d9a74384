// The public face of the control family, for organizations' page code. Our own code imports the one module it needs.
export { ADMIN_DOOR_ATTR } from './admin-door'
export { ControlBadge as Badge } from './badge'
export { ChatClamp, ChatClampPolicy, findVerticalScrollTraps, useChatClampUnfold } from './chat-clamp'
export { CHIP_TONES, Chip, ChipSet } from './chip'
export { CitationChip, CitationPopoverBody } from './citation'
export { ColorPickerDialog, hexToHsv, hsvToHex } from './color-picker'
export { ConfirmDelete } from './confirm'
export {
  Button,
  CONTROLS_COLLAPSE_BELOW_REM,
  CONTROLS_CONTAINER_CLASS,
  CONTROLS_CONTAINER_NAME,
  ControlRow,
  ControlScope,
  SplitButton,
  useRovingItem,
} from './control-button'
export { Input } from './control-input'
export { Switch } from './control-switch'
export { EmptySection, EmptySections, EmptyState, EmptyStateCard, RegionSkeleton } from './empty-state'
export { Field, SearchField } from './fields'
export { InfoHint } from './hints/info-hint'
export {
  ACTION_DONE_MS,
  ACTION_FAILED_MS,
  ACTION_LOCK_MAX_MS,
  ACTION_MIN_BUSY_MS,
  ActionPhaseGlyph,
  countDeclined,
  questionClosed,
  questionOpened,
  useActionClick,
} from './press'
export {
  DangerZone,
  DeleteButton,
  OnOffMark,
  onOffMarkWords,
  PromoBanner,
  RowGroup,
  SettingAddRow,
  SettingItemRow,
  SettingNavRow,
  SettingRow,
} from './settings'
export { Slider } from './slider'
export { Tile } from './tile'
