/*
 * Holds the list of names that the controls module must export and compares it with what the
 * module really gives. The list is written as one text and split at blanks, so its line breaks
 * carry no meaning. The comparison works in both directions: a dropped or renamed export fails,
 * and so does a new export that is not yet in the list.
 */
import { expect, test } from 'vitest'
import * as controls from './controls'

/** What stored pages of organizations may import. A name that was published stays. */
const NAMES = `
  ACTION_DONE_MS ACTION_FAILED_MS ACTION_LOCK_MAX_MS ACTION_MIN_BUSY_MS ActionFeedbackButton ActionPhaseGlyph
  ADMIN_DOOR_ATTR AdvancedCollapsible AnchoredToolbar AspectRatioGlyph AspectRatioSelect Badge Button CalloutBanner
  CardSection ChatClamp ChatClampPolicy Checklist ChecklistItem ChecklistMark ChecklistMeter Chip CHIP_TONES ChipSet
  CitationChip CitationPopoverBody clampDraft ClampedNumberInput cleanUrl CollapsibleText CollapsibleTextGroupControls
  ColorPickerDialog ColorSwatchRow CONFIGURATION_CHOICE_SIZE ConfigurationTable ConfigurationTableRow
  ConfigurationValueList ConfirmDelete ControlRow CONTROLS_COLLAPSE_BELOW_REM CONTROLS_CONTAINER_CLASS
  CONTROLS_CONTAINER_NAME ControlScope countDeclined DangerZone DateField DateRangeField DateTimeField
  DEAD_CLICK_WINDOW_MS DecisionControl DeleteButton DigitCodeInput DisclosureHeader DocumentTab DocumentTabs
  EmptySection EmptySections EmptyState EmptyStateCard enterRovingGroup EntryRow Field FieldGrid FieldHelp
  findVerticalScrollTraps firstBlockingReason focusOnClick focusRovingEdge formatDay formatPageRanges formatTime
  FreeTile GatedActionButton googleFontFamilies googleFontsHref HelpIcon hexToHsv hsvToHex HUE_TONE HueCard HueGrid
  HueList HueRow IconDropdownMenu IconSelect IndicatorStrip indicatorText InfoHint InlineValue Input IosWidget
  isCollectedValue isNumberDraft kpiBalanceVars kpiGoalPercent KpiGrid KpiInline KpiTile LabeledField leavingArrow
  LightSwitchToggle MiddleTruncate MissingTag monthGrid moveId NumberInput NumberListInput NumberPairListInput
  NumberStepper OnOffMark onOffMarkWords OpacitySlider OptionCombobox orderedRange PageRangeInput parseFontFamily
  parseNumberDraft parsePageRanges parseTypedDate parseTypedTime PromoBanner PropertyRow questionClosed questionOpened
  RegionSkeleton registerDeadClickReporter registerHostJson ReorderList resolveSchema RovingGroup RowGroup SearchField
  SearchInput SegmentedControl Select SelectionBar SelectTrigger SettingAddRow SettingItemRow SettingNavRow SettingRow
  shownDraft SIDEBAR_SEARCH_CLEAR_LABEL SidebarSearch Slider spansOf SplitButton splitForMiddleTruncate stageStates
  StageSteps STATE_CHIP_TONE StateChip STATUS_TONES StatusBadge StatusToken Steps STEPS_GO_CLASS STEPS_TEXT_CLASS
  stepsBarPercent StepsCount stepsCountWords StepsGrow StepsHead StepsItem StepsList StepsMark StepsName StepsStatus
  StructuredSectionCard structuredShape StructuredValueField SummaryCard summaryCardEstimatedHeight Swatch Switch
  SYSTEM_FONT_FAMILY Tabs TabsList TabsPanel TabsTrigger Textarea TextArrayInput Tile TileCard TileCardGrid TimeField
  TimeRangeField ToolRail useActionClick useChatClampUnfold useGoogleFonts useHostJson useRovingItem useRowSelection
  valueSummary WeekdayField weekdayFullName weekdayOrder weekdayTwoLetters weekStart WindowChromeButton WindowLight
  WindowLightMark WindowLights
`
  .trim()
  .split(/\s+/)

// Importing the namespace loads the modules behind it, so an error while one of them loads also
// fails this test. Names count as exported, after any alias: ControlBadge must appear as Badge.
test('the namespace of controls gives every published name, and no other', () => {
  // An export whose value is undefined counts as not given, so a name that exists without anything
  // behind it fails as missing.
  const given = Object.entries(controls).filter(([, value]) => value !== undefined)
  // Both sides need the same sort, which puts capitals before small letters, unlike the order in
  // which the list is written. A name listed twice fails too, since the namespace gives it once.
  expect(given.map(([name]) => name).sort()).toEqual(NAMES.toSorted())
})
