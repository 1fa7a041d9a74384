/**
 * Where the application begins, and what builds and serves it, as patterns of files. What organizations' own code may
 * import is reached from here too: the built page loads those modules as a whole.
 */
export const ENTRIES = [
  'main/index.ts',
  'window-layer/host/{index,browser/index}.ts',
  'window-layer/in-page/{watcher,scroll-by,finger-pointers,screen-reader,bridge-hidden,bridge-page}.ts',
  'bridges/scripts/*.ts',
  'renderer/*/main.{ts,tsx}',
  // The build reads these pages as texts.
  'renderer/built/templates/*.tsx',
  'tools/{build,check,generate,packaging,releasing,start}/*.ts',
  'local-platform/serve.ts',
]

/** The names of exports that stay although no entry reaches them, by the reason. Each keeps what it uses. */
export const KEPT: Readonly<Record<string, string>> = {
  'A host gives or asks them, and this application has nothing to give there yet.': `
    annotationsAssociations ArtifactCard ArtifactRender AudioSessionProvider bindDiagnostics BlockEditHistoryProvider
    CanvasPresentationProvider dbOverSource earlyPress FixItBarScope FlashcardGradeRow
    FlashcardVoiceTest IconInputWithValidation initFieldFormats installEmojiEngine installMathEngine
    isUnboundHostProxy LinkRendererProvider MediaProvider NativeTitleScope NOT_SURE onAudioSeek
    onTableWrite preloadAppBinding readBusinessZones registerFixes registerSurfaceManifests
    registerSvgIcons RUN_BUTTON_SCRIPT setPageZone startTransformWorker surfaceManifests TableRowBrivelProvider
    TableSurroundingsProvider useDataPort useHideToolResults useRecordsActor useShowHtmlAsPage
    useTableDoors useViewportPhoneHint VIEWPORT_HINT_NAME viewportHintValue watchEarlyPress WritingFieldAddOnsProvider`,
  'Whole features that no page of the application shows yet.': `
    AnswerTextView DrillBar DrillHeadlineRow endedByDeliberateSignOut FlatIslandView followLiveResult
    initRecordsMenuActions installHandedSession invokeAction invokeOnlyAction KitFileButton KitLinkButton
    linkPreparedCode MENU_ITEM_DOORS nestPageBus PageFrame readFrontMatter readWorkbookBytes readZip
    recordsWorkbook refreshAnnotations rowsFromGrid ScopeBar signInWithOAuth signInWithOtp
    signInWithPassword signOut useAnnotations useNamesArrangement useNodeDensity usePageValue verifyMagicLink
    verifyOtp`,
  'Single steps of what the application only does as a whole.': `
    answeredCall answerGroupingSet applyShrinkRules autoSliceRules bucketRange callPaged cardTranscript cellsQuestion
    chartBoundsDomain columnFilterMatches copiesUnderWayOf delimitedFromColumns downloadRemote drillVocabulary
    durationSecondsText editJsonMember extractFirstJsonObject findChoice findCoveredTarget findNoticeTextFaults
    formulaDisplayFormat groupRowsByValue hasThinkingContent highlightJsonTokens isJsonText islandEdit
    isMarkdownCoreLoaded isNotGenericXmlContainer isPlatformMediaUrl isRunHold itemTitle jsonLength
    keepEditedRowsPlaced keysAtPath kindValueMarkdown layerMatches listFields mathToSvg measureValues mergeActionSlots
    mergeCanvasNodes needsNarrowStack nestingDepth normalDeckState nudgeCard outputUnusableSentence PAGE_BREAK_MARKER
    parseJsonInput pathText pickIslandOption plainNoticeTextPass prettySafeJson rankedSearch readRecordAsKind
    recordTitleOf refusalSentenceOrTimedOut regionSlots resolveTableStyle rowOpeningShowsFields ruleRefusals
    scrubScriptsAndHandlers shadowCss splitAtPageBreaks timeValueMs updateByKey useToolbarFold uuidOrNull
    valueAtAccessPath visibleLabelPieces waitUntilDequeued whereKeyOf withBlockMenuDefaults zoneParts`,
  'Members of a set that would have a gap without them.': `
    BottomSheetHeaderAction BottomSheetRow BulbSparkGlyph BUNDLED_STYLE_IDS COMMON_IMPORT_PROPS CONTENT_IR_FAMILIES
    CubeFrameGlyph customMarkNames DATA_TABLE_LINK DESK_PATH DragHandleDotsIcon15 featureGlyph FramedPageMessage
    FrameMessage hasDocument hasOpenWays HttpError IrRouteBinding isAuthDatabaseError isLinkItem isSignatureField
    isStoredKind isVerticalLayout KpiValue MarkdownLink MenuConfig NodeRaysCountGlyph NodeRaysGlyph
    OPERATIONS_BY_LINK_ROUTE PlatformUrlMatcher PORTAL_PAGE_KEYS RenderBlockMessage SECURITY_NAMES SOCIAL_HOSTS
    STORED_PAGE_IMPORT_PROPS STROKE_ICON_VIEWBOXES STRUCTURED_MAP_TYPES STYLE_COLOURS TABLE_LAYOUTS TwinPeaksGlyph
    withGlyphAir`,
}
