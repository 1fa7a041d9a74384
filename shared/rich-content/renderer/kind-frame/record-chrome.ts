import { isUuid } from '@quendal/kit/format'

export interface RecordFacts {
  /** Of the block's value. */
  readonly kind: string
  /** The block stands inside the view of a half value. */
  readonly isSuppressed: boolean
  /** As the embedding calls the message that the block is in. */
  readonly transcriptMessageId: string | undefined
  /** As it is stored. */
  readonly durableMessageId: string | undefined
  /** The kind is kept as a record of its own, wherever it is shown. */
  readonly isRecorded: boolean
  readonly isSettled: boolean
  readonly isComplete: boolean
  readonly needsRowId: boolean
}

interface RecordChromeChoice {
  readonly shows: boolean
  /** Why the record can't be used yet, or whole. */
  readonly pending?: 'streaming' | 'cut_off'
}

const HIDDEN: RecordChromeChoice = { shows: false }

/** Whether the embedding's tools for a stored record stand at a value. */
export function chooseRecordChrome(facts: RecordFacts): RecordChromeChoice {
  const { kind, transcriptMessageId, durableMessageId, isSettled } = facts
  if (!kind || facts.isSuppressed) return HIDDEN
  const isOfMessage = Boolean(transcriptMessageId || durableMessageId)
  if (!isOfMessage && !facts.isRecorded) return HIDDEN
  if (facts.needsRowId && isOfMessage && isSettled && !isUuid(durableMessageId)) return HIDDEN
  if (!isSettled || (isOfMessage && !durableMessageId)) return { shows: true, pending: 'streaming' }
  return facts.isComplete ? { shows: true } : { shows: true, pending: 'cut_off' }
}
