// The public face, for organizations' page code. Our own code imports the one module it needs.
// Here `Button` and `Input` are the basic ones; those of the control family are in `./controls`.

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
export { Badge, BadgeRow, badgeVariants } from '@quendal/design-system/badge'
export { BottomSheet, BottomSheetBody, BottomSheetFooter, BottomSheetHeader } from '@quendal/design-system/bottom-sheet'
export { Button, buttonVariants } from '@quendal/design-system/button'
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
  BasicInput,
  EnterInput,
  FIELD_SURFACE_CLASS,
  Input,
  InputWithPrefix,
  Label,
} from '@quendal/design-system/fields'
export { announceLayerFront, LAYER_FRONT_EVENT } from '@quendal/design-system/focus'
export { DragCursorMonitor } from '@quendal/design-system/focus/drag-cursor-monitor'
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
export { getTapTargetLinkComponent, setTapTargetLinkComponent } from '@quendal/design-system/link-slot'
export { HostLink } from '@quendal/design-system/links'
export {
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
export {
  Popover,
  PopoverAnchor,
  PopoverContent,
  PopoverTrigger,
  useInsidePopover,
} from '@quendal/design-system/popover'
export {
  RelativeTime,
  useHydratedNow,
  useHydrationSafeText,
  useRelativeTimeText,
} from '@quendal/design-system/relative-time'
export { CODE_LOAD_FAILURE_LINE, RELOAD_PAGE_LABEL, ReloadPageButton } from '@quendal/design-system/reload'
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
export { Slider } from '@quendal/design-system/slider'
export { acquireTitleTooltips } from '@quendal/design-system/title-tooltips'
export {
  AdvancedTooltip,
  NATIVE_TITLE_OPT_OUT_ATTR,
  SimpleTooltip,
  Tooltip,
  TooltipContent,
  TooltipProvider,
  TooltipTrigger,
} from '@quendal/design-system/tooltip'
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
} from '@quendal/design-system/writing-hosts'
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
