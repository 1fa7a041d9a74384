// What a page needs that draws tables, but no artifacts.
import type { BlockViewProps } from '@quendal/rich-content/renderer/view-props'
import type { ReactNode } from 'react'
import { StreamingTableGate } from './streaming-table-gate'

export const StreamingTableRenderer = ({ onCodeChange, ...props }: BlockViewProps['StreamingTableRenderer']) => (
  <StreamingTableGate {...props} onContentChange={onCodeChange} />
)

/** Tables in prose ask for a view of their own, and stay as they are. */
export const SourceTableBody = ({ fallback }: { fallback: ReactNode }): ReactNode => fallback
