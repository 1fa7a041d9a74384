import type { HostFullScreen } from '@quendal/rich-content/blocks/full-screen/host-controller'
import type { KindChatControlsProps } from '@quendal/rich-content/blocks/kind-chat/controls'
import type {
  CodeBlockProps,
  HtmlPreviewProps,
  JsonExplorerProps,
  JsonTreeProps,
  JsonViewerProps,
  MermaidBlockProps,
} from '@quendal/rich-content/blocks/plain-faces'
import type { ImagePolicy } from '@quendal/rich-content/contexts/image-policy'
import type { ComponentType, ReactElement, ReactNode } from 'react'
import type { IslandWebHost } from '../../host/contexts/islands'
import type { LoadImportHost } from './imports'
import type { CreatedNote, FoundPerson, NoteBody, PersonCardProps, WikiTarget } from './references'

type Maybe<Value> = Value | null | undefined
type Fields = Readonly<Record<string, unknown>>

export interface MenuItem {
  readonly key: string
  readonly label: string
  readonly icon?: ComponentType<{ className?: string }>
  readonly iconColor?: string
  readonly description?: string
  readonly category?: string
  readonly disabled?: boolean
  readonly hidden?: boolean
  readonly showToast?: boolean
  readonly children?: readonly MenuItem[]
  action?(): unknown
}

export interface AdvancedMenuProps {
  isOpen: boolean
  onClose(): void
  anchorElement?: HTMLElement | null
  items?: readonly MenuItem[]
  title?: string
  position?: string
  width?: string
  maxWidth?: string
  categorizeItems?: boolean
}

export interface AdvancedMenuState {
  readonly isOpen: boolean
  readonly anchorElement: HTMLElement | null
  open(anchor?: HTMLElement | null): void
  close(): void
  toggle(anchor?: HTMLElement | null): void
  readonly menuProps: Pick<AdvancedMenuProps, 'isOpen' | 'onClose'>
}

export interface AttachedCodeBlockProps extends CodeBlockProps {
  /** What the fence's first line says after the language. */
  meta?: string
  showSource?: boolean
  allowEdit?: boolean
  onCodeChange?(code: string): void
  headerLeftSlot?: ReactNode
  extraMenuItems?: readonly MenuItem[]
  conversationId?: string
  messageId?: string
  existingArtifactId?: string
}

export interface MarkdownStreamProps {
  content: unknown
  isStreamActive?: boolean
  className?: string
  imagePolicy?: ImagePolicy | 'inherit'
  hideCopyButton?: boolean
  allowFullScreenEditor?: boolean
  messageId?: string
  conversationId?: string
  analysisData?: unknown
  onContentChange?(content: string): void
  applyLocalEdits?: unknown
}

/** A value, or its `data` when there is none, and the kind that it is of. */
export interface ValueProps {
  value?: unknown
  data?: unknown
  kind?: string | null
  /** Said beside the value. */
  note?: ReactNode
  footer?: ReactNode
  /** Drawn when there is no value. */
  children?: ReactNode
}

interface FoundArtifactType {
  readonly canvasType: string
  /** It can be saved as an item of the canvas. */
  readonly materializable: boolean
}

export interface AppCanvas {
  open(content: Fields): boolean
  close(): void
  clear(): void
  update(content: Fields): void
  readonly isCanvasAvailable: boolean
  readonly disabledReason?: string
}

interface ContextMenuProps extends Fields {
  children?: ReactNode
}

export interface PresentationExportMenuProps {
  presentationData: unknown
  presentationTitle?: string
  slideContainerRef?: unknown
  slides?: unknown
}

export interface SaveToPresentationsProps {
  deck: unknown
  title?: string
  /** Opens what was saved. */
  openSaved?: IslandWebHost['openOnWeb']
}

interface CopyButtonsProps {
  /** The text, or what gives it when somebody wants it. */
  human: string | (() => string)
  /** What is copied, in words. */
  label?: string
  contentFlavor?: 'markdown' | 'text'
  /** Files and paper show nothing of what a model has thought aloud. */
  stripThinking?: boolean
  size?: 'xs' | 'sm'
  className?: string
}

interface RecordChromeProps extends Fields {
  kind: string
  children?: ReactNode
}

interface KindDataGateProps {
  /** The name of the view inside. */
  component?: string
  data?: unknown
  showSource?: boolean
  children?: ReactNode
}

/**
 * Hooks, whose names begin with "use", and other functions that the application around offers to content. A later package
 * adds the names that it binds, by `declare module '@quendal/rich-content/blocks/app-bindings/app-record'`.
 */
export interface AppFunctions {
  // Canvas, artifacts, HTML pages, code and windows
  useFindHtmlPage(): Maybe<(page: { artifactId?: string }) => Promise<Maybe<{ url: string }>>>
  usePublishHtmlPage(): Maybe<(page: { html: string; title?: string } & Fields) => Promise<Maybe<{ url: string }>>>
  useCanvas(): AppCanvas
  useCanvasOpenGuard(): { readonly isCanvasAvailable: boolean; ensureCanvasReachable(): boolean }
  useOpenArtifactInCanvas(): {
    openArtifact(saved: Fields): Promise<boolean>
    readonly busy: boolean
    readonly lastResult: unknown
  }
  reportCanvasOpenDrop(drop: { reason: string; requested?: unknown; detail?: unknown }): boolean
  getArtifactDef(canvasType: string): Maybe<FoundArtifactType>
  resolveArtifactDef(blockType: string, artifactType?: string): Maybe<FoundArtifactType>
  hasArtifactRenderer(canvasType: string): boolean
  preloadArtifact(canvasType: string): void
  useOpenConvertToShapeWindow(): Maybe<(content: { initialJsonContent: string }) => void>
  useOpenSmartCodeEditorWindow(): Maybe<(editor: Fields) => void>
  useOpenTableViewerWindow(): Maybe<(table: { content: string; title?: string }) => void>
  useSaveAndOpenInCodeEditor(): Maybe<(file: Fields) => Promise<unknown>>
  useOpenOverlay(): Maybe<(overlay: { overlayId: string; instanceId?: string; data?: unknown }) => void>

  // Person, organization, admin, images and diagrams
  useThemeMode(): 'light' | 'dark'
  useHostUser(): Maybe<{ readonly id: Maybe<string> }>
  useIsAuthenticated(): boolean
  useActiveOrganizationId(): Maybe<string>
  useIsAdminDebugger(): boolean
  useAdminDebugMode(): boolean
  useHostDispatch(): (action: unknown) => unknown
  useHostGetState(): () => Fields
  useHideReasoning(conversationId?: string): boolean
  useHideToolResults(conversationId?: string): boolean
  useMachineFramesVisible(conversationId?: string): boolean
  ensureOrganizationContext(): Promise<unknown>
  isOrganizationSelectionCancelled(failure: unknown): boolean
  useImageKnob(organizationId: Maybe<string>, userId: Maybe<string>, knob: { feature: string; key: string }): unknown
  imageKnobPrincipals(): { readonly organizationId: Maybe<string>; readonly userId: Maybe<string> }
  setImageKnobMapEntry(entry: Fields): Promise<{ readonly ok: boolean; readonly reason?: string }>
  useMermaidPreferences(): { readonly theme?: string; readonly look?: string; readonly layout?: string }
  useSetMermaidPreferences(): (style: { theme?: string; look?: string; layout?: string }) => void
  useDiagramAgents(): readonly { readonly agentId: string; readonly name: string }[]
  createMermaidEditorScope(context: Fields): unknown
  useCheckOutputSchema(): Maybe<(schema: Fields) => Promise<unknown>>

  // Kinds, JSON, markdown, menus and exports
  kindHasRecordChrome(kind: string): boolean
  useKindFullScreenHost(): Maybe<HostFullScreen>
  useBlockMakeReal(): Maybe<BlockSaveTargets>
  useAdvancedMenu(): AdvancedMenuState
  loadExportTargets(): Promise<Maybe<{ pushTableToWorkbook(table: Fields, organization: unknown): Promise<Fields> }>>
  loadSendToGoogle(): Promise<Maybe<{ sendRowsToGoogleSheet(rows: readonly Fields[], name: string): Promise<Fields> }>>
  announceProposedGoogleWrite(proposal: unknown): void
  isProposedGoogleWrite(response: unknown): boolean

  // Learning artifacts and receipts of agents
  useFlashcardDeckWriter(): Maybe<{
    findDeckBySource(system: string, id: string): Promise<{ data?: Maybe<{ id: string }>; error?: unknown }>
    createDeckWithCards(deck: Fields): Promise<{ data?: Maybe<{ set: { id: string } }>; error?: unknown }>
    deckHref(id: string): string
  }>
  useFlashcardDeckLink(request: Fields): Maybe<{ saveDeck(): unknown; savingDeck: boolean; deckHref?: Maybe<string> }>
  useFlashModeRequested(): boolean
  flashcardWindows(): Maybe<{ open(window: { window: string; options?: unknown }): void; devWindows?: unknown }>
  useMathLessonsHref(): Maybe<string>
  resolveSlideImage(prompt: string): Promise<Maybe<{ url: string; credit?: string; creditUrl?: string }>>
  useOpenCommentThread(): Maybe<(thread: Fields) => void>

  // Notes, records and people that a text names
  useWikiTarget(target: string): Maybe<WikiTarget>
  createNote(page: string): Promise<CreatedNote>
  loadNoteBody(id: string): Promise<NoteBody>
  lookUpPerson(userId: string): Promise<Maybe<FoundPerson>>

  // Imports into the application; a door answers nothing while it can't be offered
  tasksHost(): Maybe<LoadImportHost>
  onTasksImported(imported: unknown): void
  TranscriptImport(): Maybe<LoadImportHost>
  onTranscriptImported(imported: unknown): void

  // Values
  useArtifactContentToggle(artifact: Fields): { readonly isVisible: boolean; closeIfVisible(): boolean }
}

/** The properties of the components that it offers. */
export interface AppPartProps {
  // Canvas, artifacts, HTML pages, code and windows
  ArtifactCard: Fields
  ArtifactTasksTracker: Fields
  TableArtifactSaved: Fields
  ArtifactDebugStrip: Fields
  ArtifactVersionHistory: { canvasItemId: string; triggerClassName?: string }
  CodeBlockWithContextAttach: AttachedCodeBlockProps
  SmallCodeEditor: Fields

  // Person, organization, admin, images and diagrams
  OpenDestinationDialog: {
    open: boolean
    onOpenChange(open: boolean): void
    title?: string
    resourceName?: string
    route?: string
  }

  // Kinds, JSON, markdown, menus and exports
  KindDataGate: KindDataGateProps
  KindRecordChrome: RecordChromeProps
  KindFixItBar: { kind?: string | null; value: unknown }
  KindViewTools: { kind: string; value: unknown }
  KindChatControls: KindChatControlsProps
  OrvekJson: JsonViewerProps
  MarkdownStream: MarkdownStreamProps
  CitationMarkerInline: { id?: string; label?: ReactNode; children?: ReactNode } & Fields
  CopyButtons: CopyButtonsProps
  PersonCard: PersonCardProps
  AdvancedMenu: AdvancedMenuProps
  NonEditableContextMenu: ContextMenuProps
  EditableContextMenu: ContextMenuProps
  IconInputWithValidation: Fields

  // Learning artifacts and receipts of agents
  FlashcardFlashView: Fields
  FlashcardGradeRow: Fields
  FlashcardVoiceTest: Fields
  FlashcardsCanvasView: Fields
  SaveToPresentationsButton: SaveToPresentationsProps
  PresentationExportMenu: PresentationExportMenuProps
  AgentBuildProgress: { buildId: string }
  DirectiveRecordCard: { fallback?: ReactElement } & Fields
  ProjectPicker: Fields

  // Values
  ArtifactRender: ValueProps
  StructuredValueView: ValueProps
  KindValueFrontDoor: ValueProps
  KindInstanceRender: ValueProps & { showRoutingNote?: boolean; variant?: string }
  JsonTreeViewer: JsonTreeProps
  RawJsonExplorer: JsonExplorerProps
  HtmlArtifactPreview: HtmlPreviewProps & { language?: string }
  ReactCodeRunner: { code: string } & Fields
  MermaidCanvasWorkbench: {
    source: string
    metadata?: MermaidBlockProps['metadata']
    viewerMode?: boolean
  }
}

interface AppValues {
  HTMLPageService: {
    createPage(
      html: string,
      title: string,
      description: string,
      userId: string,
    ): Promise<{ pageId: string; url: string }>
    deletePage(pageId: string, userId: string): Promise<unknown>
  }
  mermaidEditorManifest: { readonly surfaceName: string }
}

/** The members of the capability "app". Each may carry a `preload` that loads its code ahead of use. */
export type AppBindings = AppFunctions & AppValues & { [Name in keyof AppPartProps]: ComponentType<AppPartProps[Name]> }

export interface BlockSaveTargets {
  saveToNotes(title: string, text: string): unknown
  saveAsContact(text: string): unknown
  canSaveAsContact(text: string): boolean
  /** Follows changes of the rule by which a text counts as a contact. */
  readonly useContactRuleVersion?: () => unknown
}
