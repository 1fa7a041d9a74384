// Rich content draws with pieces that draw rich content in turn, or that belong to a later package. They are loaded
// here (artifacts in `artifacts/loaders`) and nowhere else, since each line closes a circle of imports.

import type { ComponentType } from 'react'
import type { AdvancedMenuProps } from './blocks/app-bindings/app-record'
import type { TasksImportProps, TranscriptImportProps } from './blocks/app-bindings/imports'
import type {
  ChatMarkdownProps,
  CodeBlockProps,
  DirectiveProps,
  HtmlPreviewProps,
  JsonExplorerProps,
  JsonTreeProps,
  JsonViewerProps,
  MermaidBlockProps,
  StructuredValueTabsProps,
} from './blocks/plain-faces'
import type { TableChartPanelProps } from './figures/table-chart'
import type { BlockRendererProps } from './host/block'
import type { RenderBlockHoleLayerProps } from './html/sandbox/render-blocks/render-block-layer'
import type { ProseJsonFenceProps } from './json/fence/prose-json-fence'
import type { RichContentInlineProps } from './markdown/rich-content/rich-content-inline'
import type { BlockViewProps } from './renderer/view-props'

type LatePart<Props> = () => Promise<{ default: ComponentType<Props> }>

/** With all that it needs to draw its first text. */
export const loadChatMarkdown: LatePart<ChatMarkdownProps> = async () => {
  const part = await import('./markdown/chat-markdown/chat-markdown')
  await part.preloadChatMarkdown()
  return part
}
/** What copies texts as they are drawn. */
export const loadRichCopy = () => import('./markdown/rich-copy/rich-copy')
export const loadRichContentInline: LatePart<RichContentInlineProps> = () => import('./markdown/rich-content/rich-content-inline')
export const loadBlockRendererPart: LatePart<BlockRendererProps> = () => import('./renderer/block-renderer')
export const loadSafeBlockRenderer: LatePart<BlockRendererProps> = async () => ({
  default: (await import('./renderer/block-frame/safe-block-renderer')).SafeBlockRenderer,
})

export const loadAdvancedMenu: LatePart<AdvancedMenuProps> = async () => ({
  default: (await import('@quendal/design-system/advanced-menu')).PackageAdvancedMenuImpl,
})

export const loadCodeFamily = () => import('./renderer/code-family')
/** With the menu rows that the package itself has for code. */
export const loadBareCodeBlock: LatePart<CodeBlockProps> = () => import('./code/bare-code-block')
export const loadProseJsonFence: LatePart<ProseJsonFenceProps> = () => import('./json/fence/prose-json-fence')
export const loadHtmlPreview: LatePart<HtmlPreviewProps> = () => import('./html/bare-html-preview')
/** Draws what pages in frames ask for, which may be frames again. */
export const loadRenderBlockLayer: LatePart<RenderBlockHoleLayerProps> = async () => ({
  default: (await import('./html/sandbox/render-blocks/render-block-layer')).RenderBlockHoleLayer,
})
export const loadMermaidBlock: LatePart<MermaidBlockProps> = () => import('@quendal/diagrams/mermaid/block')
/** The drawing alone, in the person's style and in everybody's. */
export const loadMermaidViews = () => import('@quendal/diagrams/mermaid/views')
/** The view of its block family. */
export const loadVisualMapBlock = () => import('@quendal/diagrams/visual-map/block')

export const loadCsvBlock: LatePart<BlockViewProps['CsvBlock']> = () => import('@quendal/artifacts/csv')
export const loadTableChartPanel: LatePart<TableChartPanelProps> = () => import('@quendal/artifacts/table-chart')

export const loadOrvekJson: LatePart<JsonViewerProps> = async () => ({
  default: (await import('./json/viewer')).OrvekJson,
})
export const loadJsonTree: LatePart<JsonTreeProps> = async () => ({
  default: (await import('./json/panes/json-tree-viewer')).JsonTreeViewer,
})
export const loadJsonExplorer: LatePart<JsonExplorerProps> = async () => ({
  default: (await import('./json/explorer')).RawJsonExplorer,
})
export const loadStructuredValueTabs: LatePart<StructuredValueTabsProps> = async () => ({
  default: (await import('./json/fence/structured-value-tabs')).StructuredValueTabs,
})

export const loadDirectiveTier: LatePart<DirectiveProps> = () => import('@quendal/agents-ui/receipts/directive-tier')
/** Takes the receipt's fields as the agent service names them. */
export const loadDirectiveReceiptBlock: LatePart<Readonly<Record<string, unknown>>> = () =>
  import('@quendal/agents-ui/receipts/directive-receipt-block')

export const loadTasksImport: LatePart<TasksImportProps> = async () => ({
  default: (await import('@quendal/artifacts/imports/tasks/tasks-dialog')).BlockImportIntoTasksDialog,
})
export const loadTranscriptImport: LatePart<TranscriptImportProps> = async () => ({
  default: (await import('@quendal/artifacts/imports/transcript/transcript-dialog')).BlockImportTranscriptDialog,
})
