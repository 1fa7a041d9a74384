// The public face of the control family, for organizations' page code. Our own code imports the one module it needs.
export { ADMIN_DOOR_ATTR } from '@quendal/design-system/admin-door'
export { ControlBadge as Badge } from '@quendal/design-system/badge'
export {
  ChatClamp,
  ChatClampPolicy,
  findVerticalScrollTraps,
  useChatClampUnfold,
} from '@quendal/design-system/chat-clamp'
export { CHIP_TONES, Chip, ChipSet } from '@quendal/design-system/chip'
export { CitationChip, CitationPopoverBody } from '@quendal/design-system/citation'
export { ColorPickerDialog, hexToHsv, hsvToHex } from '@quendal/design-system/color-picker'
export { ConfirmDelete } from '@quendal/design-system/confirm'
export {
  Button,
  CONTROLS_COLLAPSE_BELOW_REM,
  CONTROLS_CONTAINER_CLASS,
  CONTROLS_CONTAINER_NAME,
  ControlRow,
  ControlScope,
  SplitButton,
  useRovingItem,
} from '@quendal/design-system/control-button'
export { Input } from '@quendal/design-system/control-input'
export { Select } from '@quendal/design-system/control-select'
export { SelectTrigger } from '@quendal/design-system/control-select/trigger'
export { Switch } from '@quendal/design-system/control-switch'
export {
  focusOnClick,
  SegmentedControl,
  Tabs,
  TabsList,
  TabsPanel,
  TabsTrigger,
} from '@quendal/design-system/control-tabs'
export { Textarea } from '@quendal/design-system/control-textarea'
export { DisclosureHeader } from '@quendal/design-system/disclosure'
export {
  EmptySection,
  EmptySections,
  EmptyState,
  EmptyStateCard,
  RegionSkeleton,
} from '@quendal/design-system/empty-state'
export { Field, SearchField } from '@quendal/design-system/fields'
export { InfoHint } from '@quendal/design-system/hints/info-hint'
export {
  goalPercent as kpiGoalPercent,
  KpiGrid,
  KpiInline,
  KpiTile,
  kpiGridCountStyle as kpiBalanceVars,
} from '@quendal/design-system/kpi'
export {
  isNumberDraft,
  NumberInput,
  NumberStepper,
  parseNumberDraft,
} from '@quendal/design-system/number-input'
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
} from '@quendal/design-system/press'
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
} from '@quendal/design-system/settings'
export { Slider } from '@quendal/design-system/slider'
export { FreeTile, Tile } from '@quendal/design-system/tile'
