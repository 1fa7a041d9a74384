/*
 * Splits a closing brace group off the last text and reads an id and the unnumbered mark from it.
 */
import type { DocumentInline } from './document-tree'

interface TextAttributes {
  readonly children: readonly DocumentInline[]
  readonly id?: string
  readonly isUnnumbered: boolean
}

const PIECE = /^(?:#[\w:.-]+|\.[\w-]+|-|[^\s=]+=\S*)$/

/** Takes `{#id .class -}` off the end of a heading or caption. */
export function takeAttributes(children: readonly DocumentInline[]): TextAttributes {
  const none = { children, isUnnumbered: false }
  const last = children.at(-1)
  const text = last?.type === 'text' ? last.value.trimEnd() : ''
  const start = text.lastIndexOf('{')
  // Words behind the braces make them ordinary text.
  if (start === -1 || text.indexOf('}', start) !== text.length - 1) return none
  const pieces = text
    .slice(start + 1, -1)
    .split(/\s+/)
    .filter(Boolean)
  // One misfit, as in `{a, b}`, leaves the whole group in the words.
  if (pieces.length === 0 || !pieces.every((piece) => PIECE.test(piece))) return none
  const rest = text.slice(0, start).trimEnd()
  const id = pieces.find((piece) => piece.startsWith('#'))?.slice(1)
  // `Tides {#tides -}` gives the text `Tides`, the id `tides` and no number.
  return {
    children: [...children.slice(0, -1), ...(rest === '' ? [] : [{ type: 'text', value: rest } as const])],
    ...(id && { id }),
    isUnnumbered: pieces.includes('-') || pieces.includes('.unnumbered'),
  }
}
