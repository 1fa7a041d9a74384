/** What a person who prints or exports should know about their text. */
export interface DocumentNotice {
  readonly code: string
  /** What happened, in one sentence. */
  readonly message: string
  /** What to write instead. */
  readonly remedy: string
}

export type RecordNotice = (notice: DocumentNotice) => void
