import { isRecord } from '@quendal/kit/unknown-value'
import type { DelimitedTable } from '@quendal/rich-content/figures/table-chart'
import type { RichDocumentActionContext } from './registry'

export interface CodeRunResult {
  readonly exitCode: number
  readonly durationMs: number
  readonly command: string
  readonly stdout: string
  readonly stderr: string
}

/** Where it runs, as in "on this computer"; a run without a place is in the sandbox. */
interface RunPlace {
  readonly place?: string
}

export type CodeRunStatus = RunPlace &
  (
    | { readonly status: 'running' }
    | { readonly status: 'done'; readonly result: CodeRunResult }
    | { readonly status: 'error'; readonly message: string }
  )

/** The piece of code that a row is for. */
export interface CodeBlockEntry {
  readonly code: string
  readonly language: string
  readonly title?: string
  /** Null closes the output. */
  readonly onRunResult?: (status: CodeRunStatus | null) => void
  readonly onToggleChart?: () => void
  /** Asks where the rows go; absent where the page around has no tables. */
  readonly onSaveToTable?: (grid: DelimitedTable) => void
}

export function codeBlockOf({ metadata }: Pick<RichDocumentActionContext, 'metadata'>): CodeBlockEntry | undefined {
  const { codeBlock } = metadata
  if (!isRecord(codeBlock) || typeof codeBlock.code !== 'string') return undefined
  return { language: '', ...codeBlock } as CodeBlockEntry
}
