// The text of an answer may name links and notes that it defines behind a block, where its next piece stands.

import { findCodeRanges } from '@quendal/rich-content/code-ranges'
import { DOCUMENT_FOOTNOTES_MARKER, type DocumentNumbering } from '@quendal/rich-content/document-numbering'
import { linkDefinitionLines } from '@quendal/rich-content/link-definitions'
import { scanContentSource } from '@quendal/rich-content/scanner'

interface Definition {
  /** As it is named, such as `[^1]`. */
  readonly name: string
  readonly raw: string
}

interface SharedDefinitions {
  /** The same texts, each with the definitions that it lacks. */
  readonly texts: readonly string[]
  readonly numbering: DocumentNumbering | null
}

const NAME = /^\s*(\[[^\]]+\]):/
const NOTE = /\[\^([^\]\s]+)\](?!:)/g

function definitionsIn(text: string): Definition[] {
  const lines = text.split('\n')
  const links = linkDefinitionLines(text).map((line) => lines[line] ?? '')
  const notes = text.includes('[^')
    ? scanContentSource(text).flatMap(({ islandType, raw }) => (islandType === 'footnote_def' ? [raw.trim()] : []))
    : []
  return [...links, ...notes].flatMap((raw) => {
    const name = NAME.exec(raw)?.[1]?.toLowerCase()
    return name ? [{ name, raw }] : []
  })
}

/** The notes by their places in the whole answer. */
function numberNotes(text: string): DocumentNumbering | null {
  const code = findCodeRanges(text)
  const isCode = (at: number) => code.some(({ start, end }) => start <= at && at < end)
  const names = [...text.matchAll(NOTE)].flatMap(({ 1: name = '', index }) =>
    isCode(index) ? [] : [name.toLowerCase()],
  )
  const footnotes = new Map([...new Set(names)].map((name, index) => [name, index + 1]))
  return footnotes.size > 0 ? { footnotes, byLabel: new Map(), byCaption: new Map() } : null
}

export function shareDefinitions(own: readonly string[], isStreaming: boolean): SharedDefinitions {
  const written = own.join('\n\n')
  const asWritten = { texts: own, numbering: null }
  if (!written.includes(']:') || own.filter(Boolean).length < 2) return asWritten
  const definitions = definitionsIn(written)
  if (definitions.length === 0) return asWritten
  const last = own.findLastIndex((text) => text !== '')
  const notes = definitions.filter(({ name }) => name.startsWith('[^'))
  // Where sections count their notes anew, each text lists its own.
  const areShared = new Set(notes.map(({ name }) => name)).size === notes.length
  const hasList = notes.length > 0 && areShared && !isStreaming
  const texts = own.map((text, index) => {
    // What still arrives may end within code, which would take the definitions in.
    if (text === '' || (isStreaming && index === own.length - 1)) return text
    const lower = text.toLowerCase()
    // Below the last text all notes are listed, once it is the last.
    const isList = hasList && index === last
    const isWanted = (name: string) => lower.includes(name) || (isList && name.startsWith('[^'))
    const lacking = definitions.filter(({ name }) => isWanted(name) && !lower.includes(`${name}:`))
    const added = [...lacking.map(({ raw }) => raw), ...(isList ? [DOCUMENT_FOOTNOTES_MARKER] : [])]
    return added.length > 0 ? `${text.trimEnd()}\n\n${added.join('\n\n')}\n` : text
  })
  return { texts, numbering: areShared ? numberNotes(written) : null }
}
