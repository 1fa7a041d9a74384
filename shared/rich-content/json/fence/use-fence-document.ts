import { useMemo, useState } from 'react'
import { JsonDocument } from '../viewer/document'
import { useLaidOut } from '../viewer/use-document'
import { ClosedBrackets } from './closed-brackets'

const NOTHING = new JsonDocument('')

interface FenceDocument {
  readonly document: JsonDocument
  /** Whether it is known what the text holds. A long one is read while its first lines already show. */
  readonly isRead: boolean
}

/** The JSON of a fence. While it arrives it is only read when its brackets have closed. */
export function useFenceDocument(text: string, isStreaming: boolean): FenceDocument {
  const [brackets] = useState(() => new ClosedBrackets())
  const isWhole = !isStreaming || brackets.take(text)
  const document = useMemo(() => (isWhole ? new JsonDocument(text) : NOTHING), [isWhole, text])
  const isRead = useLaidOut(document, undefined, isWhole)
  return { document, isRead }
}
