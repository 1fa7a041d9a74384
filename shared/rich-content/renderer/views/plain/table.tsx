import { BasicMarkdownContent } from '@quendal/rich-content/chat-markdown/basic-markdown-content'
import type { ReactNode } from 'react'
import type { BlockViewProps } from '../../view-props'
import { PlainFrame } from './plain-frame'

/** A table as prose has it. */
export const StreamingTableRenderer = ({ content, isStreamActive }: BlockViewProps['StreamingTableRenderer']) => (
  <PlainFrame title="Table" source={content} streaming={isStreamActive}>
    <BasicMarkdownContent content={content} isStreamActive={isStreamActive} showCopyButton={false} />
  </PlainFrame>
)

/** Tables in prose ask the same family for a view of their own, and stay as they are. */
export const SourceTableBody = ({ fallback }: { fallback: ReactNode }): ReactNode => fallback
