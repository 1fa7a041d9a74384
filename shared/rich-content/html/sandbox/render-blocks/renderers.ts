import type { RecordsResult } from '@quendal/data/types'
import type { ReactNode } from 'react'

export interface RecordAsKind {
  readonly kind: string
  readonly value: unknown
  /** The keys of fields that this person may not see. */
  readonly withheld: readonly string[]
  /** The keys of fields that the kind needs and the record lacks. */
  readonly missing?: readonly string[]
  /** Stands above the record. */
  readonly problem?: string
}

export type RunView =
  | { readonly status: 'loading' }
  | { readonly status: 'refused'; readonly sentence: string }
  | { readonly status: 'ready'; readonly view: unknown }

export interface SourceState {
  readonly state: 'live' | 'archived' | 'gone' | 'unchecked'
  readonly sentence?: string
}

/** What an embedding can draw for the pages that it frames. What it lacks, they hear of. */
export interface RenderBlockRenderers {
  readRecordAsKind?(recordId: string): Promise<RecordsResult<RecordAsKind>>
  restoreRecord?(recordId: string): Promise<RecordsResult<unknown>>
  /** What is drawn in place of a record's kind, around which it may put something of its own. */
  holdRecordState?(
    record: { readonly recordId: string; readonly kind: string; readonly value: unknown },
    drawn: ReactNode,
  ): ReactNode
  renderKind?(kind: string, value: unknown): ReactNode
  appletChannel?(appletId: string): unknown
  renderApplet?(channel: unknown): ReactNode
  renderDataPage?(pageId: string, section: undefined): ReactNode
  renderSpacePage?(pageId: string): ReactNode
  useRunView?(runId: string): RunView
  renderRun?(view: unknown): ReactNode
  readSourceState?(source: { readonly type: 'workflow_run'; readonly id: string }): Promise<SourceState>
}
