// The public face of the control family, for organizations' page code. Our own code imports the one module it needs.
export { ActionFeedbackButton } from '@quendal/design-system/action-feedback-button'
export { ADMIN_DOOR_ATTR } from '@quendal/design-system/admin-door'
export { AdvancedCollapsible } from '@quendal/design-system/advanced-collapsible'
export { AnchoredToolbar } from '@quendal/design-system/anchored-toolbar'
export { AspectRatioGlyph, AspectRatioSelect } from '@quendal/design-system/aspect-ratio-select'
export { ControlBadge as Badge } from '@quendal/design-system/badge'
export { CalloutBanner } from '@quendal/design-system/callout-banner'
export {
  ChatClamp,
  ChatClampPolicy,
  findVerticalScrollTraps,
  useChatClampUnfold,
} from '@quendal/design-system/chat-clamp'
export { Checklist, ChecklistItem, ChecklistMark, ChecklistMeter } from '@quendal/design-system/checklist'
export { CHIP_TONES, Chip, ChipSet } from '@quendal/design-system/chip'
export { CitationChip, CitationPopoverBody } from '@quendal/design-system/citation'
export { ClampedNumberInput, clampDraft, shownDraft } from '@quendal/design-system/clamped-number-input'
export { CollapsibleText, CollapsibleTextGroupControls } from '@quendal/design-system/collapsible-text'
export { ColorPickerDialog, hexToHsv, hsvToHex } from '@quendal/design-system/color-picker'
export {
  CONFIGURATION_CHOICE_SIZE,
  ConfigurationTable,
  ConfigurationTableRow,
  ConfigurationValueList,
  FieldHelp,
  isCollectedValue,
  StatusToken,
  valueSummary,
} from '@quendal/design-system/configuration'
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
export { DateField, DateTimeField, TimeField } from '@quendal/design-system/date-field'
export { DateRangeField } from '@quendal/design-system/date-range-field'
export { DEAD_CLICK_WINDOW_MS, registerDeadClickReporter } from '@quendal/design-system/dead-click-watch'
export { DecisionControl } from '@quendal/design-system/decision-control'
export { DigitCodeInput } from '@quendal/design-system/digit-code-input'
export { DisclosureHeader } from '@quendal/design-system/disclosure'
export { DocumentTab, DocumentTabs } from '@quendal/design-system/document-tabs'
export {
  EmptySection,
  EmptySections,
  EmptyState,
  EmptyStateCard,
  RegionSkeleton,
} from '@quendal/design-system/empty-state'
export { EntryRow } from '@quendal/design-system/entry-row'
export { Field, SearchField } from '@quendal/design-system/fields'
export {
  googleFontFamilies,
  googleFontsHref,
  parseFontFamily,
  SYSTEM_FONT_FAMILY,
  useGoogleFonts,
} from '@quendal/design-system/font-families'
export { firstBlockingReason, GatedActionButton } from '@quendal/design-system/gated-action-button'
export { InfoHint } from '@quendal/design-system/hints/info-hint'
export { registerHostJson, useHostJson } from '@quendal/design-system/host-json'
export { HUE_TONE, HueCard, HueGrid, HueList, HueRow, IosWidget } from '@quendal/design-system/hue-cards'
export { IconDropdownMenu } from '@quendal/design-system/icon-dropdown-menu'
export { IconSelect } from '@quendal/design-system/icon-select'
export { IndicatorStrip, indicatorText } from '@quendal/design-system/indicator-strip'
export { InlineValue } from '@quendal/design-system/inline-value'
export {
  goalPercent as kpiGoalPercent,
  KpiGrid,
  KpiInline,
  KpiTile,
  kpiGridCountStyle as kpiBalanceVars,
} from '@quendal/design-system/kpi'
export { HelpIcon, LabeledField } from '@quendal/design-system/labeled-field'
export { LightSwitchToggle } from '@quendal/design-system/light-switch-toggle'
export { MiddleTruncate, splitForMiddleTruncate } from '@quendal/design-system/middle-truncate'
export {
  isNumberDraft,
  NumberInput,
  NumberStepper,
  parseNumberDraft,
} from '@quendal/design-system/number-input'
export { NumberListInput, NumberPairListInput } from '@quendal/design-system/number-lists'
export { OptionCombobox } from '@quendal/design-system/option-combobox'
export {
  formatPageRanges,
  PageRangeInput,
  parsePageRanges,
  spansOf,
} from '@quendal/design-system/page-range-input'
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
export { MissingTag, PropertyRow } from '@quendal/design-system/property-row'
export { moveId, ReorderList } from '@quendal/design-system/reorder-list'
export {
  enterRovingGroup,
  focusRovingEdge,
  leavingArrow,
  RovingGroup,
} from '@quendal/design-system/roving-group'
export { SearchInput, SIDEBAR_SEARCH_CLEAR_LABEL, SidebarSearch } from '@quendal/design-system/search-input'
export { SelectionBar, useRowSelection } from '@quendal/design-system/selection-bar'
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
export {
  STEPS_GO_CLASS,
  STEPS_TEXT_CLASS,
  StageSteps,
  Steps,
  StepsCount,
  StepsGrow,
  StepsHead,
  StepsItem,
  StepsList,
  StepsMark,
  StepsName,
  StepsStatus,
  stageStates,
  stepsBarPercent,
  stepsCountWords,
} from '@quendal/design-system/stage-steps'
export { STATE_CHIP_TONE, StateChip } from '@quendal/design-system/state-chip'
export { STATUS_TONES, StatusBadge } from '@quendal/design-system/status-badge'
export { CardSection, FieldGrid, StructuredSectionCard } from '@quendal/design-system/structured-section-card'
export { resolveSchema, StructuredValueField, structuredShape } from '@quendal/design-system/structured-value-field'
export { SummaryCard, summaryCardEstimatedHeight } from '@quendal/design-system/summary-card'
export { ColorSwatchRow, OpacitySlider, Swatch } from '@quendal/design-system/swatch'
export { cleanUrl, TextArrayInput } from '@quendal/design-system/text-array-input'
export { FreeTile, Tile } from '@quendal/design-system/tile'
export { TileCard, TileCardGrid } from '@quendal/design-system/tile-card'
export { TimeRangeField } from '@quendal/design-system/time-range-field'
export { ToolRail } from '@quendal/design-system/tool-rail'
export {
  formatDay,
  formatTime,
  monthGrid,
  orderedRange,
  parseTypedDate,
  parseTypedTime,
  weekdayFullName,
  weekdayOrder,
  weekdayTwoLetters,
  weekStart,
} from '@quendal/design-system/typed-dates'
export { WeekdayField } from '@quendal/design-system/weekday-field'
export {
  WindowChromeButton,
  WindowLight,
  WindowLightMark,
  WindowLights,
} from '@quendal/design-system/window-lights'
