import type { ReactNode } from 'react'
import type { BlockRendererProps } from '../../host/block'

/** All that the drawing of one block may need. */
export interface DispatchContext extends BlockRendererProps {
  readonly isStreamActive: boolean
  /** The message's id as it is stored; nothing before it is. */
  readonly durableMessageId: string | undefined
  /** Writes a view's new text back. Nothing while the message may not be changed. */
  readonly onCodeChange: ((text: string) => void) | undefined
  /**
   * By which the view is chosen: the block's text, as it was before somebody began to change it here. Else a view would go
   * from under their hands when they empty it, or write something that another view draws.
   */
  readonly textOfView: string
  readonly unified: boolean
  readonly hideReasoning: boolean
  readonly machineFramesVisible: boolean
  /** The host can show HTML as a page. */
  readonly canPublishPages: boolean
  renderBasicMarkdown(text: string): ReactNode
}

export type DrawBlock = (context: DispatchContext) => ReactNode
