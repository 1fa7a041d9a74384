import { isRecord } from '@quendal/kit/unknown-value'
import type { BlockControlDefinition } from '@quendal/rich-content/artifacts/editors/definition'
import type { BlockMenuOptions, GovernedMenuRow } from '@quendal/rich-content/contexts/block-menu-options'
import type { KindLoadingSlug } from '@quendal/rich-content/kinds/loading/slugs'

/** What a type says of itself. Whatever it leaves out is as most types have it. */
interface TypeRecord {
  /** What people call one, as in "This quiz could not be drawn". */
  readonly word: string
  /** By which an `<artifact>` names it; its own name alone when this is left out. */
  readonly aliases?: readonly string[]
  /** The types of blocks that are one. The first is what a block of this type is called. */
  readonly standaloneAliases?: readonly string[]
  /** Its values come under these kinds, and under the names of the type, as which models often write them. */
  readonly kinds?: readonly string[]
  /** What its view draws of such a value, where that isn't the value itself. */
  readonly dataOfKind?: (value: unknown) => unknown
  /** What it draws of a block's text, where the text alone would not do. */
  readonly dataOfText?: (text: string) => unknown
  /** The shape in which it is awaited while it arrives. */
  readonly placeholder?: KindLoadingSlug
  /** Its view draws a text that is still arriving, so that no placeholder has to stand there. */
  readonly drawsEarly?: true
  /** The fields through which people change its text. */
  readonly loadFields?: () => Promise<BlockControlDefinition>
  /** Its text is prose or a plain listing, also where it looks like JSON. */
  readonly isPlainText?: true
  /** Whether it can fill the screen; most can. */
  readonly fullScreen?: boolean
  /** What its block's menu offers besides its own rows. */
  readonly menuRows?: readonly GovernedMenuRow[]
  /** It isn't saved as an item of the canvas. */
  readonly isFleeting?: boolean
  /** Handed to the canvas of an embedding; nothing here reads them. */
  readonly persistenceStrategy?: 'custom' | 'generic'
  readonly adapter?: 'flashcards' | 'quiz' | 'html'
  readonly userEditable?: true
}

/**
 * All types of artifacts, by the names under which they open in a canvas. A new one is a line here, its folder, and the
 * line in `artifacts/loaders` that the compiler then asks for.
 */
const TYPES = {
  flashcards: {
    word: 'flashcard set',
    kinds: ['flashcard_set'],
    placeholder: 'flashcards',
    drawsEarly: true,
    persistenceStrategy: 'custom',
    adapter: 'flashcards',
  },
  quiz: { word: 'quiz', kinds: ['quiz_set'], placeholder: 'quiz', persistenceStrategy: 'custom', adapter: 'quiz' },
  presentation: { word: 'presentation', kinds: ['presentation_deck'], placeholder: 'deck' },
  timeline: { word: 'timeline', kinds: ['timeline'], placeholder: 'timeline' },
  research: { word: 'research report', kinds: ['research_report'], placeholder: 'document' },
  resources: { word: 'resource list', kinds: ['resource_collection'], placeholder: 'list' },
  progress: {
    word: 'progress tracker',
    aliases: ['progress', 'progress_tracker'],
    standaloneAliases: ['progress_tracker'],
    kinds: ['progress_tracker'],
    placeholder: 'progress',
    loadFields: async () => (await import('../editors/progress-tracker')).progressTrackerControl,
  },
  troubleshooting: { word: 'troubleshooting guide', kinds: ['troubleshooting_guide'], placeholder: 'list' },
  'decision-tree': {
    word: 'decision tree',
    aliases: ['decision-tree', 'decision_tree'],
    standaloneAliases: ['decision_tree'],
    kinds: ['decision_tree'],
    placeholder: 'tree',
    loadFields: async () => (await import('../editors/decision-tree')).decisionTreeControl,
  },
  comparison: {
    word: 'comparison',
    standaloneAliases: ['comparison_table'],
    kinds: ['comparison_set'],
    placeholder: 'table',
    loadFields: async () => (await import('../editors/comparison-table')).comparisonTableControl,
  },
  diagram: { word: 'diagram', kinds: ['diagram_spec'], placeholder: 'diagram' },
  recipe: {
    word: 'recipe',
    aliases: ['recipe', 'cooking_recipe'],
    standaloneAliases: ['cooking_recipe'],
    kinds: ['cooking_recipe'],
    placeholder: 'document',
  },
  math_problem: {
    word: 'math problem',
    kinds: ['math_problem'],
    dataOfKind: (value) => (isRecord(value) && !Object.hasOwn(value, 'math_problem') ? { math_problem: value } : value),
    placeholder: 'notes',
    loadFields: async () => (await import('../editors/math-problem')).mathProblemControl,
  },
  mermaid: {
    word: 'diagram',
    menuRows: ['fullscreen', 'copy'],
    userEditable: true,
    loadFields: async () => (await import('../editors/mermaid')).MERMAID_CONTROL,
  },
  svg: {
    word: 'SVG image',
    menuRows: ['fullscreen', 'copy'],
    loadFields: async () => (await import('../editors/svg')).svgSourceControl,
  },
  chart: {
    word: 'chart',
    kinds: ['chart'],
    menuRows: ['fullscreen', 'copy'],
    loadFields: async () => (await import('../editors/chart')).chartControl,
  },
  map: {
    word: 'map',
    kinds: ['map'],
    fullScreen: false,
    loadFields: async () => (await import('../editors/map')).mapControl,
  },
  stats: {
    word: 'stats card',
    kinds: ['stats'],
    fullScreen: false,
    loadFields: async () => (await import('../editors/stats')).statsControl,
  },
  diff: { word: 'diff' },
  questionnaire: {
    word: 'questionnaire',
    kinds: ['questionnaire'],
    placeholder: 'form',
    drawsEarly: true,
    persistenceStrategy: 'generic',
    loadFields: async () => (await import('../editors/questionnaire')).questionnaireControl,
  },
  tasks: {
    word: 'task list',
    aliases: ['tasks', 'task'],
    standaloneAliases: ['tasks'],
    kinds: ['task_list'],
    placeholder: 'list',
    // Plain text counts as a checklist only in a record. JSON is a task list of its own.
    dataOfText: (text) => (/^\s*(?:\{|$)/.test(text) ? undefined : { content: text }),
    fullScreen: false,
    persistenceStrategy: 'custom',
    loadFields: async () => (await import('../editors/tasks')).tasksControl,
  },
  html: { word: 'HTML page', persistenceStrategy: 'custom', adapter: 'html' },
  react: { word: 'React component', aliases: ['react', 'jsx', 'tsx'], standaloneAliases: ['react'] },
  table: {
    word: 'table',
    kinds: ['table'],
    menuRows: ['fullscreen', 'window', 'copy'],
    isPlainText: true,
    loadFields: async () => (await import('../editors/table')).tableControl,
  },
  transcript: { word: 'transcript' },
  structured_info: { word: 'summary card' },
  tree: { word: 'tree', isPlainText: true },
  iframe: { word: 'web view', standaloneAliases: [], isPlainText: true },
  code: { word: 'code block', standaloneAliases: [], userEditable: true },
  image: { word: 'image', standaloneAliases: [], isPlainText: true },
  visual_map: { word: 'visual map', standaloneAliases: [], kinds: ['visual_map'], placeholder: 'map' },
  markdown: { word: 'document', aliases: [], standaloneAliases: [], isPlainText: true, isFleeting: true },
  kind_value: { word: 'structured value', standaloneAliases: [], isFleeting: true },
} as const satisfies Readonly<Record<string, TypeRecord>>

export type ArtifactType = keyof typeof TYPES

export interface ArtifactTypeDef extends Omit<TypeRecord, 'fullScreen' | 'menuRows' | 'isFleeting'> {
  readonly canvasType: ArtifactType
  /** How its block is framed. */
  readonly presentation: BlockMenuOptions
  readonly aliases: readonly string[]
  readonly standaloneAliases: readonly string[]
  /** It can be saved as an item of the canvas, and a stored text of one of its kinds is read as the value. */
  readonly materializable: boolean
}

const defined = (canvasType: ArtifactType): ArtifactTypeDef => {
  const { fullScreen = true, menuRows = [], isFleeting = false, kinds, ...record }: TypeRecord = TYPES[canvasType]
  const { standaloneAliases = [canvasType] } = record
  return {
    aliases: [canvasType],
    ...record,
    standaloneAliases,
    ...(kinds && { kinds: [...new Set([...kinds, canvasType, ...standaloneAliases])] }),
    materializable: !isFleeting,
    canvasType,
    presentation: { title_fallback: 'none', full_screen: fullScreen, menu_rows: menuRows },
  }
}

export const ARTIFACT_TYPE_DEFS: readonly ArtifactTypeDef[] = (Object.keys(TYPES) as ArtifactType[]).map(defined)
