import { escapeHtml } from '@quendal/kit/escape-html'
import { BacktickRunIndex, inlineCodeText, mapInlineCodeSpans } from '@quendal/rich-content/code-ranges'
import { unescapeTablePipes } from '@quendal/rich-content/pipe-tables'
import { placeholderTags } from '@quendal/rich-content/tag-names'
import { element } from './elements'
import { applyEmphasis } from './emphasis'
import { replaceBracketedAddresses, replaceInlinePictures, replaceLinks } from './links'
import type { PlaceholderStore } from './placeholders'
import type { SkinClasses } from './skins'
import { TAG, withoutBlockTags } from './tags'

function codePiece(written: string, { inlineCode }: SkinClasses, store: PlaceholderStore): string {
  const code = store.writtenOf(inlineCodeText(written))
  return store.inline(element('code', inlineCode, escapeHtml(code)), code, written)
}

/** Sets aside the code between two runs of backticks on one line. A backslash protects none: it belongs to the code. */
export const hideInlineCode = (text: string, skin: SkinClasses, store: PlaceholderStore): string =>
  text
    .split('\n')
    .map((line) => (line.includes('`') ? hideCodeOfLine(line, skin, store) : line))
    .join('\n')

function hideCodeOfLine(line: string, skin: SkinClasses, store: PlaceholderStore): string {
  const runs = new BacktickRunIndex(line)
  const parts: string[] = []
  let copied = 0
  for (const { start, length } of runs.all) {
    const closer = start < copied ? -1 : runs.next(length, start + length)
    if (closer === -1) continue
    parts.push(line.slice(copied, start), codePiece(line.slice(start, closer + length), skin, store))
    copied = closer + length
  }
  return parts.join('') + line.slice(copied)
}

/** Sets aside each sign that a backslash protects. One before the next line asks for a break, which stands there anyway. */
export const hideEscapes = (text: string, store: PlaceholderStore): string =>
  text.replaceAll(/\\([!-/:-@[-`{-~])/g, (_, sign: string) => store.sign(sign)).replaceAll(/\\(?=\n[ \t]*\S)/g, '')

const TAG_OR_BRACKET = new RegExp(`${TAG.source}|<(?=[a-z])`, 'gi')

/** The text of a cell or a note as HTML. */
export function renderCellInline(text: string, skin: SkinClasses, store: PlaceholderStore): string {
  const withCode = mapInlineCodeSpans(unescapeTablePipes(text), (_, written) => codePiece(written, skin, store))
  const linked = replaceBracketedAddresses(withCode, skin, store)
  const isPlaceholder = placeholderTags()
  const written = linked.replaceAll(TAG_OR_BRACKET, (found) =>
    found === '<' || isPlaceholder(found) ? store.sign('<') + found.slice(1) : found,
  )
  const plain = hideEscapes(withoutBlockTags(written), store)
  return applyEmphasis(replaceLinks(replaceInlinePictures(plain, skin, store), skin, store), skin)
}
