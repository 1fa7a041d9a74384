// Agents write the sides of cards loosely. These repairs come before the markdown is read.
import { mapCodeRanges } from '@quendal/rich-content/code-ranges'
import { type GuardedMarkdown, guardMarkdownDelimiters } from '@quendal/rich-content/delimiter-guard'
import { normalizeProseMarkdown } from '@quendal/rich-content/prose-normaliser/normalize-prose-markdown'
import { protectedPieces } from '@quendal/rich-content/prose-normaliser/protected-pieces'
import { SetAside } from '@quendal/rich-content/set-aside'

/** Runs a repair on all but code and formulas, which mean what they say. */
function withCodeAside(text: string, repair: (prose: string) => string): string {
  const aside = new SetAside('\ue017')
  const withoutCode = mapCodeRanges(aside.open(text), (_, raw) => aside.take(raw))
  const parts: string[] = []
  let copied = 0
  for (const { start, end } of protectedPieces(withoutCode)) {
    parts.push(withoutCode.slice(copied, start), aside.take(withoutCode.slice(start, end)))
    copied = end
  }
  return aside.putBack(repair(parts.join('') + withoutCode.slice(copied)))
}

/** A card holds no HTML: what looks like a tag is what the card speaks of. */
const showTags = (text: string): string => text.replace(/<(\/?\w[\w-]*(?:[\s/][^<>]*)?)>/g, '&lt;$1&gt;')

const BULLET = /^\s*[*-] \S/
const NUMBERED = /^\s*\d+[.)] \S/
const PLAIN_START = /^[^\s\-#\d]/

/** Words right below a list begin a paragraph, and don't belong to its last item. */
function separateFromLists(text: string): string {
  const lines = text.split('\n')
  return lines
    .map((line, index) => {
      const next = lines[index + 1] ?? ''
      const isItem = BULLET.test(line) || NUMBERED.test(line)
      const endsList = isItem && PLAIN_START.test(next) && !(BULLET.test(line) && BULLET.test(next))
      return endsList ? `${line}\n` : line
    })
    .join('\n')
}

/** A paragraph of only this is drawn as a gap, which stands for the blank lines that somebody wrote. */
const SPACER = '&nbsp;\n\n'

const keepBlankLines = (text: string): string =>
  text.replace(/\n{2,}/g, (run, at: number) => {
    const isBetween = at > 0 && at + run.length < text.length
    return isBetween ? `\n\n${SPACER.repeat(run.length === 2 ? 1 : 2)}` : run
  })

/** The text of a card's side as its writer means it. */
export function repairFace(text: string): GuardedMarkdown {
  const lines = text.replace(/\r\n?/g, '\n')
  const repaired = withCodeAside(lines, (prose) => separateFromLists(keepBlankLines(showTags(prose))))
  return guardMarkdownDelimiters(normalizeProseMarkdown(repaired))
}
