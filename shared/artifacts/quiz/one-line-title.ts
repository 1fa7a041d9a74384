/*
 * Makes a one-line plain title from a text. Text that mentions a kind key gets its title from
 * summaryTitleOf, other text from its first line of prose, and both lose their markup in
 * plainLine.
 */
import { summaryTitleOf } from '@quendal/content-ir/text-surfaces/summary-title'
import { fenceLineRoles } from '@quendal/rich-content/code-ranges/fenced-code'
import { mentionsKindKey } from '@quendal/rich-content/kind-json/key-forms'
import { markdownToPlainText } from '@quendal/rich-content/plain-text'
import { SetAside } from '@quendal/rich-content/set-aside'

const LONGEST = 200

/** The text in one plain line, as a name for something that was made of it. It may be empty. */
export function oneLineTitle(text: string): string {
  if (!mentionsKindKey(text)) return plainLine(firstProseLine(text))
  const title = summaryTitleOf(text, LONGEST)
  // Where removing the markup leaves nothing, the title stays as it was.
  return plainLine(title) || title
}

/**
 * Three or more of the same sign, with or without spaces between them, as in "---" or "* * *".
 */
const RULE = /^\s*([-=*_])(?:\s*\1){2,}\s*$/

function firstProseLine(text: string): string {
  const lines = text.split(/\r?\n/)
  const roles = fenceLineRoles(lines.join('\n'))
  // Front matter counts only if it opens on the first line and is closed again. Otherwise end is
  // -1 and no line is skipped.
  const end = lines[0] === '---' ? lines.findIndex((line, at) => at > 0 && /^(?:---|\.\.\.)\s*$/.test(line)) : -1
  return lines.find((line, at) => at > end && roles[at] === 'prose' && line.trim() !== '' && !RULE.test(line)) ?? ''
}

function plainLine(line: string): string {
  // Escaped signs are set aside before tags and markdown are removed and put back afterwards, so
  // "\*" ends as a plain star and is not read as emphasis.
  const escaped = new SetAside('\ue003')
  const withoutTags = escaped
    .open(line)
    .replace(/\\([!-/:-@[-`{-~])/g, (_, sign: string) => escaped.take(sign))
    .replace(/\s#+\s*$/, '')
    .replace(/<(https?:[^\s<>]+)>/gi, '$1')
    .replace(/<\/?[a-z][^<>]*>/gi, '')
  return escaped.putBack(markdownToPlainText(withoutTags)).replace(/\s+/g, ' ').trim()
}
