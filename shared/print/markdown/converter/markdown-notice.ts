/** What whoever prints a text should know about it. */
export interface MarkdownNotice {
  readonly code: 'empty-output' | 'html-stripped' | 'flashcard-malformed'
  readonly message: string
  readonly remedy: string
}

export type OnNotice = (notice: MarkdownNotice) => void
