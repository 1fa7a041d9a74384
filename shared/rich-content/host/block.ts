/** One piece of an answer, as whoever cut the answer hands it to its view. */
export interface Block {
  readonly type: string
  /** Markdown, code, JSON, a diagram's source and so on. */
  readonly content?: string
  /** The fence language of code. */
  readonly language?: string
  /** What others have found out about the block. Unknown keys pass through untouched. */
  readonly metadata?: Readonly<Record<string, unknown>>
  /** The payload of a typed block, as the agent service sent it. */
  readonly serverData?: unknown
  /** Left out when the producer doesn't say whether the block is still being written. */
  readonly isStreamingBlock?: boolean
  /** Of an image. */
  readonly src?: string
  readonly alt?: string
}

export interface BlockRendererProps {
  block: Block
  /** The block's place in its message. */
  index: number
  isStreamActive?: boolean
  requestId?: string
  conversationId?: string
  messageId?: string
  taskId?: string
  isLastReasoningBlock?: boolean
  /** Without it no view offers editing. */
  onContentChange?(content: string): void
  replaceBlockContent(before: string, after: string, options?: { origin?: string }): void
  handleOpenEditor?(): void
  /** The schema that the run declared for its answer. */
  outputSchema?: Readonly<Record<string, unknown>> | null
  /** For the renderer inside a view that is drawn while its value still arrives. */
  suppressLoadingGate?: boolean
}
