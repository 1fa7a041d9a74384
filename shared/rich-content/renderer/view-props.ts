import type { ComponentType } from 'react'
import type { Block, BlockRendererProps } from '../host/block'

type Metadata = Block['metadata']

interface OfMessage {
  conversationId?: string
  messageId?: string
}

interface EditableText {
  content: string
  isStreamActive?: boolean
  onCodeChange?(text: string): void
}

/** What the renderer hands to each view that it looks up by name. An embedding can put another one under the name. */
export interface BlockViewProps {
  CodeBlock: OfMessage & {
    code: string
    language: string
    meta?: string
    fontSize?: number
    showSource?: boolean
    isStreamActive?: boolean
    /** Off where a change would be written nowhere, and its author would lose it. */
    allowEdit?: boolean
    onCodeChange?(code: string): void
  }
  HtmlPageFence: OfMessage & {
    html: string
    isComplete?: boolean
    artifactId?: string
    onCodeChange?(html: string): void
  }
  ReasoningVisualization: { reasoningText: string; showReasoning: boolean; isStreaming: boolean }
  ConsolidatedReasoningVisualization: { reasoningTexts: readonly string[]; showReasoning: boolean }
  ProtocolCard: { tag: string; content: string; isStreaming: boolean }
  ImageBlock: { src: string; alt?: string }
  DiagramFromSource: OfMessage & { source: string; serverData?: unknown; blockIndex: number }
  MermaidBlock: OfMessage & {
    content: string
    metadata?: Metadata
    isStreamActive?: boolean
    taskId?: string
    blockIndex?: number
  }
  StreamingTableRenderer: EditableText & { metadata?: Metadata }
  StreamingDiffBlock: { content: string; language: string; isStreamActive?: boolean }
  SearchReplaceBlock: { serverData?: unknown; content?: string; language: string; isStreamActive?: boolean }
  YamlBlock: EditableText
  XmlBlock: EditableText
  TomlBlock: EditableText
  JsonBlock: EditableText
  MarkdownPreviewBlock: EditableText
  CsvBlock: EditableText & { delimiter: ',' | ';' | '\t' }
  TreeBlock: { content: string }
  MarkdownKindBlock: { content: string; metadata?: Metadata; isStreamActive?: boolean }
  VisualMap: { value: Readonly<Record<string, unknown>>; isStreaming: boolean }
  ListChangeProposalBlock: { serverData: unknown; messageId?: string }
  /** Of the family `artifact`, which no page has to have. */
  ArtifactBlock: { type: string; content: string; data?: unknown }
  /** The following only where a host has them. */
  swipe_deck: Omit<BlockRendererProps, 'replaceBlockContent'> & {
    /** Nothing while the message may not be changed. */
    replaceBlockContent?: BlockRendererProps['replaceBlockContent']
  }
  UnknownDataEventBlock: OfMessage & { dataType: string; data: unknown }
}

export type BlockViewName = keyof BlockViewProps

/** Which views come together, once the first of them is needed. */
export const VIEWS_OF_FAMILIES = {
  code: ['HtmlPageFence'],
  reasoning: ['ReasoningVisualization', 'ConsolidatedReasoningVisualization', 'ProtocolCard'],
  media: ['ImageBlock'],
  diagram: ['DiagramFromSource'],
  mermaid: ['MermaidBlock'],
  table: ['StreamingTableRenderer'],
  diff: ['StreamingDiffBlock'],
  searchReplace: ['SearchReplaceBlock'],
  data: ['YamlBlock', 'XmlBlock', 'TomlBlock', 'JsonBlock', 'MarkdownPreviewBlock', 'CsvBlock', 'TreeBlock'],
  nested: ['MarkdownKindBlock'],
  visualMap: ['VisualMap'],
  listChange: ['ListChangeProposalBlock'],
  artifact: ['ArtifactBlock'],
} as const satisfies Readonly<Record<string, readonly BlockViewName[]>>

export type ViewFamily = keyof typeof VIEWS_OF_FAMILIES

/** What the code of a family has to export. */
export type ViewsOfFamily<Family extends ViewFamily> = {
  readonly [Name in (typeof VIEWS_OF_FAMILIES)[Family][number]]: ComponentType<BlockViewProps[Name]>
}
