// The public face, for organizations' page code. Our own code imports the one module it needs.
// Here `Button` and `Input` are the basic ones; those of the control family are in `./controls`.

export {
  Accordion,
  AccordionContent,
  AccordionItem,
  AccordionTrigger,
  useAccordionSize,
} from '@quendal/design-system/accordion'
export { AdaptiveOverlay } from '@quendal/design-system/adaptive-overlay'
export { AddTile } from '@quendal/design-system/add-tile'
export {
  Alert,
  AlertDescription,
  AlertTitle,
  alertVariants,
} from '@quendal/design-system/alert'
export {
  AlertDialog,
  AlertDialogAction,
  AlertDialogCancel,
  AlertDialogContent,
  AlertDialogContentPrimitive,
  AlertDialogDescription,
  AlertDialogFooter,
  AlertDialogHeader,
  AlertDialogOverlay,
  AlertDialogPortal,
  AlertDialogTitle,
  AlertDialogTrigger,
} from '@quendal/design-system/alert-dialog'
export {
  AuthGateDialog,
  ClipboardFallbackDialog,
  EmailInputDialog,
  SandboxGateDialog,
  ScopeMismatchDialog,
  TextInputDialog,
  ValuePromptsDialog,
} from '@quendal/design-system/app-dialogs'
export { AppRail, AppRailAvatar, AppRailGroup, AppRailItem, AppRailSpacer } from '@quendal/design-system/app-rail'
export {
  ARCHIVE_FILTER_LABELS,
  ARCHIVE_FILTER_VALUES,
  ARCHIVE_LABEL,
  ARCHIVED_SWITCH_LABELS,
  ArchiveFilter,
  archiveFilterFromDisclosure,
  DEFAULT_ARCHIVE_FILTER,
  toArchiveFilter,
} from '@quendal/design-system/archive-filter'
export { AssistPeekCard, AssistPeekHover, AssistTray } from '@quendal/design-system/assist-cards'
export { Avatar, AvatarFallback, AvatarImage } from '@quendal/design-system/avatar'
export { Badge, BadgeRow, badgeVariants } from '@quendal/design-system/badge'
export { BottomSheet, BottomSheetBody, BottomSheetFooter, BottomSheetHeader } from '@quendal/design-system/bottom-sheet'
export { Button, buttonVariants } from '@quendal/design-system/button'
export { CandidateCard } from '@quendal/design-system/candidate-card'
export { CandidateIdentity, CandidatePickList, formatAudience } from '@quendal/design-system/candidates'
export {
  CARD_SELECTED_CLASS,
  Card,
  CardAction,
  CardContent,
  CardDescription,
  CardFooter,
  CardHeader,
  CardTitle,
  useCardSize,
} from '@quendal/design-system/card'
export { Checkbox } from '@quendal/design-system/checkbox'
export { cn, setClassMerger } from '@quendal/design-system/cn'
export { CodeLoadFailure } from '@quendal/design-system/code-load-failure'
export { Collapsible, CollapsibleContent, CollapsibleTrigger } from '@quendal/design-system/collapsible'
export {
  Command,
  CommandDialog,
  CommandEmpty,
  CommandGroup,
  CommandInput,
  CommandItem,
  CommandList,
  CommandRowClose,
  CommandSeparator,
  CommandShortcut,
} from '@quendal/design-system/command'
export { ConfirmDialog } from '@quendal/design-system/confirm'
export {
  AddressValue,
  CONTACT_STATE_LABEL,
  ContactValue,
  ContactValuesHostProvider,
  EmailValue,
  PhoneValue,
  SocialHandleValue,
  SocialMark,
  UrlValue,
  useContactValuesHost,
} from '@quendal/design-system/contacts'
export {
  addressText,
  compactCount,
  mailtoHref,
  mapsHref,
  parseEmail,
  parseSocial,
  parseUrl,
  platformKey,
  SOCIAL_PLATFORMS,
  webSearchHref,
} from '@quendal/design-system/contacts/addresses'
export {
  normalizePhoneE164,
  parsePhone,
  phoneKeyOrNull,
  phoneTelHref,
  smsBodyHref,
  smsHref,
  splitPhoneExtension,
  telHref,
} from '@quendal/design-system/contacts/phone'
export {
  ContextMenu,
  ContextMenuCheckboxItem,
  ContextMenuContent,
  ContextMenuGroup,
  ContextMenuItem,
  ContextMenuLabel,
  ContextMenuPortal,
  ContextMenuRadioGroup,
  ContextMenuRadioItem,
  ContextMenuSeparator,
  ContextMenuShortcut,
  ContextMenuSub,
  ContextMenuSubContent,
  ContextMenuSubTrigger,
  ContextMenuTrigger,
} from '@quendal/design-system/context-menu'
export { controlValue } from '@quendal/design-system/control-value'
export { CreatablePicker } from '@quendal/design-system/creatable-picker'
export { deferredDialog } from '@quendal/design-system/deferred-dialog'
export {
  Dialog,
  DialogClose,
  DialogContent,
  DialogContentPrimitive,
  DialogDescription,
  DialogFooter,
  DialogHeader,
  DialogModalProvider,
  DialogOverlay,
  DialogPortal,
  DialogTitle,
  DialogTrigger,
  LOOK_ATTRIBUTE,
  LookScope,
  useDialogContainer,
  useDialogModal,
  useLook,
} from '@quendal/design-system/dialog'
export { ClipboardFallbackHost, ConfirmDialogHost } from '@quendal/design-system/dialog-hosts'
export {
  Drawer,
  DrawerBody,
  DrawerClose,
  DrawerContent,
  DrawerContentPrimitive,
  DrawerDescription,
  DrawerFooter,
  DrawerHeader,
  DrawerOverlay,
  DrawerPortal,
  DrawerTitle,
  DrawerTrigger,
  useDrawerDirection,
} from '@quendal/design-system/drawer'
export {
  DropdownMenu,
  DropdownMenuCheckboxItem,
  DropdownMenuContent,
  DropdownMenuGroup,
  DropdownMenuItem,
  DropdownMenuLabel,
  DropdownMenuPortal,
  DropdownMenuRadioGroup,
  DropdownMenuRadioItem,
  DropdownMenuSeparator,
  DropdownMenuShortcut,
  DropdownMenuSub,
  DropdownMenuSubContent,
  DropdownMenuSubTrigger,
  DropdownMenuTrigger,
  useScrollFade,
} from '@quendal/design-system/dropdown-menu'
export { EditableLabel } from '@quendal/design-system/editable-label'
export {
  ErrorActions,
  ErrorActionsProvider,
  ErrorBox,
  ErrorCardMenusProvider,
  ErrorNotice,
  ErrorNoticeBoundary,
  ErrorRawDetailProvider,
  useErrorActions,
  useErrorCardMenus,
  useErrorRawDetailAllowed,
} from '@quendal/design-system/errors'
export {
  COUNT_FAILED_TEXT,
  COUNT_RETRY_TEXT,
  CountFailed,
  CountFailed as UntrustedCount,
  countIsStale,
  countReadState,
  unavailableCountLabel,
} from '@quendal/design-system/failed-count'
export {
  BasicInput,
  EnterInput,
  FIELD_SURFACE_CLASS,
  Input,
  InputWithPrefix,
  Label,
} from '@quendal/design-system/fields'
export { BalancedFloatingDock, FloatingDock } from '@quendal/design-system/floating-dock'
export { FloatingSheet } from '@quendal/design-system/floating-sheet'
export { announceLayerFront, LAYER_FRONT_EVENT } from '@quendal/design-system/focus'
export { DragCursorMonitor } from '@quendal/design-system/focus/drag-cursor-monitor'
export {
  FORM_BACKGROUNDS,
  FORM_BUTTON_STYLES,
  FORM_FONTS,
  FORM_THEME_LABELS,
  formThemeClasses,
} from '@quendal/design-system/form-themes'
export {
  boxesCollide,
  clampBox,
  compactGrid,
  GRID_CANVAS_COLUMNS,
  GRID_CANVAS_GAP_PX,
  GRID_CANVAS_PHONE_MAX_PX,
  GRID_CANVAS_ROW_PX,
  GridCanvas,
  gridRows,
  insertLines,
  nudgeBox,
  packLines,
  phoneGrid,
  placeBox,
  placementOf,
  reflowGrid,
  resolveGrid,
  resolveGridCanvas,
  samePlacement,
  stepLines,
} from '@quendal/design-system/grid-canvas'
export {
  FIRST_USE_HINT_DETAIL_MAX,
  FIRST_USE_HINT_TITLE_MAX,
  FirstUseHint,
  FirstUseHintLine,
  FirstUseHintProvider,
  useFirstUseHint,
} from '@quendal/design-system/hints'
export { HoverCard, HoverCardContent, HoverCardTrigger } from '@quendal/design-system/hover-card'
export { IconButton } from '@quendal/design-system/icon-button'
export { IndicatorStrip, indicatorText } from '@quendal/design-system/indicator-strip'
export { formatTapShortcut } from '@quendal/design-system/input-mode'
export {
  announceTopLayerHost,
  CENTERED_DIALOG,
  escapeLayerDepth,
  FLOATING_LAYER_ATTR,
  FloatingLayer,
  floatingLayerZIndex,
  getTopLayerHost,
  HoldLatestRef,
  isInsideFloatingLayer,
  isModalLayerOpen,
  keepFloatingLayersInside,
  MODAL_LAYER_Z,
  MOTION_BOTTOM_SHEET,
  MOTION_DIALOG,
  MOTION_HINT_BEACON,
  MOTION_OVERLAY,
  MOTION_POPPER,
  MOTION_PULSE,
  MOTION_SHEET,
  MOTION_SHIMMER,
  MOTION_SPIN,
  PANEL_MOTION_CLASS,
  PANEL_MOTION_DURATION_VAR,
  PANEL_MOTION_EASE_VAR,
  POPPER_OFFSET,
  PortalContainerProvider,
  pushEscapeLayer,
  registerModalLayer,
  subscribeTopLayerHost,
  useEscapeLayer,
  useFloatingLayerZIndex,
  useLatestRef,
  useModalLayer,
  useModalLayerOpen,
  usePortalContainer,
} from '@quendal/design-system/layers'
export {
  enablePillGuard,
  enableTableActionTextGuard,
  findPillViolation,
  findTableActionText,
  PILL_MAX_WIDTH_PX,
} from '@quendal/design-system/layout-guards'
export { getTapTargetLinkComponent, setTapTargetLinkComponent } from '@quendal/design-system/link-slot'
export { HostLink } from '@quendal/design-system/links'
export {
  LoadingSpinner,
  OrvekMiniLoader,
  SHIMMER_STYLE,
  ShimmerText,
  ShowMoreRow,
  SKELETON_FILL_ALPHA as SKELETON_TINT_ALPHA,
  Skeleton,
  SuspenseLoader,
  skeletonTone,
  useShimmerSweep,
} from '@quendal/design-system/loaders'
export { MediaOption } from '@quendal/design-system/media-option'
export {
  MENU_CONTROL_COLUMN_CLASS,
  MENU_END_MARK_CLASS,
  MENU_LABEL_SIZE_CLASS,
  MENU_PANEL_WIDTH_CLASS,
  MENU_ROW_SIZE_CLASS,
  MENU_SEPARATOR_SIZE_CLASS,
  MENU_WIDTH_VAR_CLASS,
  PICKER_LIST_CLASS,
  PICKER_ROW_CLASS,
  PICKER_ROW_END_CHECK_CLASS,
} from '@quendal/design-system/menu-geometry'
export { ModeSwitch } from '@quendal/design-system/mode-switch'
export { ORGANIZATION_CHIP_MARK_SIZE, OrganizationChip } from '@quendal/design-system/organization-chip'
export {
  ARCHIVED_NEVER_DESTROYED,
  ArchivedDisclosure,
  matchesOrganizationQuery,
  ORGANIZATION_MARK_SIZES,
  OrganizationMark,
  orderOrganizationsForPicker,
  organizationColor,
  PersonMark,
} from '@quendal/design-system/organization-mark'
export { OrganizationPicker } from '@quendal/design-system/organization-mark/organization-picker'
export { OverflowToolbar, openToolbarAction } from '@quendal/design-system/overflow-toolbar'
export {
  ALL_MOTION_CLASSES,
  FORBIDDEN_HOST_MOTION_UTILITIES,
  FORM_COLUMN_CLASS,
  FORM_COLUMN_START_CLASS,
  PAGE_MAX_WIDTH_VAR,
  PAGE_WIDTH_CLASS,
} from '@quendal/design-system/page-layout'
export { NotThePagesRecordId } from '@quendal/design-system/pages-record-id'
export {
  capPeekDoors,
  PEEK_CARD_SIZES,
  PEEK_DOORS,
  PEEK_MAX_RECORD_DOORS,
  Peek,
  PeekEntityRendererProvider,
  PeekHoverCard,
  PeekInlineProvider,
  PeekPartRendererProvider,
  PeekPopover,
  PeekWindow,
  peekRecordData,
} from '@quendal/design-system/peek'
export { PeekNotice } from '@quendal/design-system/peek-notice'
export {
  Popover,
  PopoverAnchor,
  PopoverContent,
  PopoverTrigger,
  useInsidePopover,
} from '@quendal/design-system/popover'
export { Progress } from '@quendal/design-system/progress'
export { RadioGroup, RadioGroupItem, RadioList } from '@quendal/design-system/radio-group'
export {
  ReadFailure,
  ReadGate,
  ReadStatusNotice as ReadStaleNotice,
  readStatus as readStatusOf,
  StaleDataNotice,
  toReadState as readOf,
  WholeReadGate as ReadEmpty,
} from '@quendal/design-system/read-state'
export { isRecordUuid, RecordId } from '@quendal/design-system/record-id'
export {
  RelativeTime,
  useHydratedNow,
  useHydrationSafeText,
  useRelativeTimeText,
} from '@quendal/design-system/relative-time'
export { CODE_LOAD_FAILURE_LINE, RELOAD_PAGE_LABEL, ReloadPageButton } from '@quendal/design-system/reload'
export {
  CanvasLayout,
  PHONE_PANE_OFF_CLASS,
  ResizableHandle,
  ResizablePanel,
  ResizablePanelGroup,
  ResizableSplit,
} from '@quendal/design-system/resizable'
export {
  acceptSuggestions,
  canCommitChanges,
  ReviewChanges,
  unansweredQuestions,
} from '@quendal/design-system/review-changes'
export { RunButtonFeedback, useCostDoor, useRunLock, useRunLocks } from '@quendal/design-system/run-button'
export {
  DEFAULT_SCORE_THRESHOLDS,
  ScoreRing,
  scoreAccentBgClasses,
  scoreRingColorClasses,
} from '@quendal/design-system/score-ring'
export { Scrim } from '@quendal/design-system/scrim'
export { ScrollArea, ScrollBar } from '@quendal/design-system/scroll-area'
export { ScrollFade, useScrollMaskFade } from '@quendal/design-system/scroll-fade'
export {
  Select,
  SelectChevron,
  SelectContent,
  SelectGroup,
  SelectItem,
  SelectLabel,
  SelectScrollDownButton,
  SelectScrollUpButton,
  SelectSeparator,
  SelectTrigger,
  SelectValue,
  selectTriggerVariants,
} from '@quendal/design-system/select'
export { Separator } from '@quendal/design-system/separator'
export {
  Sheet,
  SheetClose,
  SheetContent,
  SheetDescription,
  SheetFooter,
  SheetHeader,
  SheetOverlay,
  SheetPortal,
  SheetTitle,
  SheetTrigger,
  sheetVariants,
} from '@quendal/design-system/sheet'
export {
  Sidebar,
  SidebarContent,
  SidebarFooter,
  SidebarGroup,
  SidebarGroupAction,
  SidebarGroupContent,
  SidebarGroupLabel,
  SidebarHeader,
  SidebarInput,
  SidebarInset,
  SidebarMenu,
  SidebarMenuAction,
  SidebarMenuBadge,
  SidebarMenuButton,
  SidebarMenuItem,
  SidebarMenuSkeleton,
  SidebarMenuSub,
  SidebarMenuSubButton,
  SidebarMenuSubItem,
  SidebarProvider,
  SidebarRail,
  SidebarSeparator,
  SidebarTrigger,
  sidebarMenuButtonVariants,
  useSidebar,
} from '@quendal/design-system/sidebar'
export { publicSiteHostname, resolveSiteIcon, SiteIcon, siteHostname } from '@quendal/design-system/site-icon'
export { Slider } from '@quendal/design-system/slider'
export { StatusDot } from '@quendal/design-system/status-dot'
export { NestedStepList, StepPlan } from '@quendal/design-system/step-plan'
export { Switch } from '@quendal/design-system/switch'
export { TabbedBottomSheet } from '@quendal/design-system/tabbed-bottom-sheet'
export {
  Table,
  TableBody,
  TableCaption,
  TableCell,
  TableFooter,
  TableHead,
  TableHeader,
  TableRow,
  useTableSize,
} from '@quendal/design-system/table'
export {
  SegmentedControl,
  TABS_CONTENT_PADDING_CLASS,
  Tabs,
  TabsContent,
  TabsList,
  TabsTrigger,
  TabsTriggerCore,
} from '@quendal/design-system/tabs'
export { BasicTextarea, Textarea, TextareaWithPrefix } from '@quendal/design-system/textarea'
export { acquireTitleTooltips } from '@quendal/design-system/title-tooltips'
export { Toggle, ToggleGroup, ToggleGroupItem, toggleVariants } from '@quendal/design-system/toggle'
export {
  AdvancedTooltip,
  NATIVE_TITLE_OPT_OUT_ATTR,
  SimpleTooltip,
  Tooltip,
  TooltipContent,
  TooltipProvider,
  TooltipTrigger,
} from '@quendal/design-system/tooltip'
export { useMountOnIntent } from '@quendal/design-system/use-mount-on-intent'
export { useRead } from '@quendal/design-system/use-read'
export {
  clampRectToViewport,
  DRAG_CURSORS,
  DRAG_IGNORE_SELECTOR,
  holdDragCursor,
  RESIZE_EDGE_CURSOR,
  readViewport,
  resizeRect,
  startPointerDrag,
  useDragMove,
} from '@quendal/design-system/window-drag'
export {
  useWritingBox,
  useWritingInput,
  WritingBoxProvider,
  WritingInputProvider,
} from '@quendal/design-system/writing-box'
export {
  errorSentenceOf,
  FALLBACK_ERROR_SENTENCE,
  isOfflineError,
  isRawErrorText,
  isTimedOutError,
  peopleErrorSentence,
  TIMED_OUT_SENTENCE,
} from '@quendal/kit/error-sentences'
export { displayId } from '@quendal/kit/format'
export { shortUtcDate as stableDateText } from '@quendal/kit/format-time'
export { MOBILE_BREAKPOINT, useIsMobile } from '@quendal/kit/media-query'
export {
  enableTapTargetGuard,
  TapDefaultVariant,
  TapSurface,
  TapTargetButton,
  TapTargetButtonDestructive,
  TapTargetButtonForGroup,
  TapTargetButtonGroup,
  TapTargetButtonOutline,
  TapTargetButtonSolid,
  TapTargetButtonTransparent,
  TapTargetCopyButton,
  TapTargetLabeled,
  TapTargetSearchGroup,
  useTapDefaultVariant,
  useTapSurface,
} from '@quendal/tap-target'
