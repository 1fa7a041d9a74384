import { clientLazy } from '@quendal/kit/lazy'
import { useIsAdminDebugger } from '@quendal/rich-content/blocks/app-bindings/people'
import { lazyFamilyComponent, mayHaveBlockFamily } from '@quendal/rich-content/blocks/families'
import { type ComponentProps, createContext, type ReactNode, use } from 'react'
import type { ElementNodeProps } from '../element-components'
import { ProseTable } from '../prose/prose-table'

const LONGEST_PREVIEW = 120

/** Which block a table belongs to, for those who look into how it was drawn. */
export interface TableRenderDiagnostic {
  readonly blockType?: string
  readonly conversationId?: string
  readonly messageId?: string
  readonly requestId?: string
  readonly contentPreview?: string
}

interface TableSurroundings {
  readonly isStreamActive: boolean
  readonly content: string
  readonly diagnostic?: TableRenderDiagnostic
}

export const SourceTableContext = createContext<TableSurroundings>({ isStreamActive: false, content: '' })

interface SourceTableBodyProps {
  /** The table as it was written. */
  markdown: string
  fallback: ReactNode
  isStreamActive: boolean
}

const SourceTableBody = lazyFamilyComponent<SourceTableBodyProps>(
  'table',
  'SourceTableBody',
  ({ fallback }) => fallback,
)

const DiagnosticBody = clientLazy(() => import('./table-diagnostic'))

function Diagnostic() {
  const { diagnostic, content } = use(SourceTableContext)
  const isWanted = useIsAdminDebugger()
  if (!isWanted || !diagnostic) return null
  const contentPreview = diagnostic.contentPreview ?? content.slice(0, LONGEST_PREVIEW).replace(/\r\n?|\n/g, ' ')
  return <DiagnosticBody context={{ ...diagnostic, renderPath: 'BasicMarkdownContent', contentPreview }} />
}

/** A table that is drawn from its markdown, where the page has a view for that. */
export function SourceTable(props: ComponentProps<'table'> & ElementNodeProps) {
  const { isStreamActive } = use(SourceTableContext)
  const { orvekRawHtmlTable: isRawHtml, orvekTableSource: markdown } = props.node?.data ?? {}
  const table = <ProseTable {...props} after={!isRawHtml && <Diagnostic />} />
  if (!markdown || isRawHtml || !mayHaveBlockFamily('table')) return table
  return (
    <SourceTableBody markdown={markdown} fallback={table} isStreamActive={isStreamActive} loadingFallback={table} />
  )
}
