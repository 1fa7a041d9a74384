// What stands for a view while its code isn't there: what was written, without more.

import type { EnvelopeProblem } from '@quendal/content-ir/envelope-problems'
import { readableJson } from '@quendal/rich-content/json-text/readable-json'
import type { ComponentType, ReactNode } from 'react'
import type { BlockRendererProps } from '../../host/block'
import { PlainCode } from './plain-code'
import { PlainText } from './plain-text'

export interface ChatMarkdownProps {
  children: string
  streaming?: boolean
}

export interface CodeBlockProps {
  code: string
  /** By which the code is coloured. */
  language?: string
  fontSize?: number
  className?: string
  isStreamActive?: boolean
}

export interface HtmlPreviewProps {
  code: string
  /** Takes the height of its place. */
  fill?: boolean
  title?: string
  isComplete?: boolean
  messageId?: string
  conversationId?: string
  artifactId?: string
}

export const HtmlSource = ({ code }: HtmlPreviewProps) => <PlainCode code={code} />

export interface MermaidBlockProps {
  content: string
  metadata?: Readonly<Record<string, unknown>>
}

export const DiagramSource = ({ content }: MermaidBlockProps) => <PlainCode code={content} />

export interface JsonViewerProps {
  value?: unknown
  /** JSON that is shown instead of a value. */
  text?: string
  label?: string
  /** Shown behind the label, in words. */
  blockType?: string
  defaultView?: string
  readOnly?: boolean
  /** The text is still arriving. */
  streaming?: boolean
  maxHeight?: number
  className?: string
  /** Stands before the label. */
  leading?: ReactNode
  moreActions?: readonly JsonViewerAction[]
}

export interface JsonViewerAction {
  readonly key: string
  readonly label: string
  readonly icon?: ComponentType<{ className?: string }>
  readonly disabled?: boolean
  readonly reason?: string
  onSelect(): void
}

export const PlainJson = ({ value, text, maxHeight = 420, className, leading }: JsonViewerProps) => (
  <>
    {leading}
    <PlainCode code={text ?? readableJson(value)} {...{ maxHeight, className }} />
  </>
)

export interface JsonTreeProps {
  data: unknown
}

export const PlainJsonTree = ({ data }: JsonTreeProps) => <PlainJson value={data} />

export interface JsonExplorerProps {
  pageData: unknown
}

export const PlainJsonExplorer = ({ pageData }: JsonExplorerProps) => <PlainJson value={pageData} />

export interface StructuredValueTabsProps {
  value?: unknown
  /** The text that the value was read from. */
  raw?: string
  /** Stands above the value, however it is shown. */
  header?: ReactNode
  /** What is wrong with it. */
  problems?: readonly EnvelopeProblem[]
  /** The value as it is usually shown. */
  children?: ReactNode
}

export const PlainValueTabs = ({ header, children }: StructuredValueTabsProps) => (
  <>
    {header}
    {children}
  </>
)

export function BlockSource({ block: { type, content = '', serverData } }: BlockRendererProps) {
  if (content === '' && serverData !== undefined) return <PlainJson value={serverData} />
  return type === 'text' ? <PlainText text={content} /> : <PlainCode code={content} />
}

export interface DirectiveProps {
  content: string
  streaming?: boolean
  conversationId?: string
}

/** Stands in while the code of directives can't be had. */
export const DirectiveSource = ({ content }: DirectiveProps) => <PlainCode code={content} />
