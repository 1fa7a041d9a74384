import { use, useEffect, useReducer, useRef } from 'react'
import { JsonDocument } from './document'
import { KnownDocumentContext } from './known-document'
import { runInSlices } from './run-in-slices'

interface Given {
  readonly text: string | undefined
  readonly value: unknown
  readonly document: JsonDocument
}

/** The document of what the owner gives. It stays the same as long as the text does, however often the owner draws. */
export function useGivenDocument(text: string | undefined, value: unknown): JsonDocument {
  const known = use(KnownDocumentContext)
  const last = useRef<Given>(undefined)
  if (last.current && last.current.text === text && Object.is(last.current.value, value)) return last.current.document
  const read = () => (known?.text === text ? known : undefined) ?? new JsonDocument(text ?? '')
  const given = text === undefined ? JsonDocument.ofValue(value) : read()
  const document = last.current?.document.text === given.text ? last.current.document : given
  last.current = { text, value, document }
  return document
}

/** More than a screen shows. */
const LINES_AT_FIRST = 100

/** The text with a line for each member. Of a long one the first lines stand until it is laid out. */
export const useLaidOutText = (document: JsonDocument): string =>
  useLaidOut(document, undefined, true) ? document.prettyText : document.firstLines(LINES_AT_FIRST)

/**
 * Whether a layout of the document can be had without a pause, by default that of all levels. If not, it is prepared
 * in slices, and the caller is drawn again when it is there.
 */
export function useLaidOut(document: JsonDocument, level: number | undefined, isNeeded: boolean): boolean {
  const [, draw] = useReducer((count: number) => count + 1, 0)
  const isReady = document.isLaidOut(level)
  useEffect(
    () => (isNeeded && !isReady ? runInSlices(document.layInSlices(level), draw) : undefined),
    [document, level, isNeeded, isReady],
  )
  return isReady
}
