import remend, { type RemendOptions } from 'remend'
import { scanFences } from '../code-ranges/fence-scan'
import { closeElements, endsInHtml } from './html-elements'
import { hidesLineBreaks, showsLineBreaks } from './paragraph-lines'
import {
  pendingBlockMarker,
  pendingHeadingId,
  pendingReasoningSpan,
  pendingTable,
  pendingTaskBox,
} from './pending-blocks'
import { pendingFrontMatter } from './pending-front-matter'
import {
  pendingBracketedTail,
  pendingCharacter,
  pendingEmptyEmphasis,
  pendingInlineSyntax,
  pendingMarks,
  pendingSigns,
  pendingTag,
} from './pending-inline'
import { pendingFence, pendingItem, pendingLastLine, pendingListMark } from './pending-lines'
import { pendingInlineMath, pendingMath } from './pending-math'
import { pendingPictureLinks, pendingReferenceDefinition, pendingReferenceUses } from './pending-references'
import { LIBRARY, openLineEnd, type RepairHandler } from './places'

const ESCAPED = { '[': '\ue012', ']': '\ue013' } as const

/** The library takes an escaped bracket for that of a link, and drops it. */
const hidesEscapedBrackets: RepairHandler = {
  name: 'orvek-hide-escaped-brackets',
  priority: 19,
  handle: (text) => text.replace(/\\([[\]])/g, (_, bracket: keyof typeof ESCAPED) => ESCAPED[bracket]),
}
const showsEscapedBrackets: RepairHandler = {
  name: 'orvek-show-escaped-brackets',
  priority: 21,
  handle: (text) => text.replaceAll(ESCAPED['['], '\\[').replaceAll(ESCAPED[']'], '\\]'),
}

const QUOTED = { '*': '\ue016', _: '\ue017' } as const

/** A mark that stands alone in quotes or brackets, as in `"*"`, is only named there and opens nothing. */
const hidesQuotedMarks: RepairHandler = {
  name: 'orvek-hide-quoted-marks',
  priority: 19,
  handle: (text) => text.replace(/(?<=["'(])[*_](?=["')])/g, (mark) => QUOTED[mark as keyof typeof QUOTED]),
}
const showsQuotedMarks: RepairHandler = {
  name: 'orvek-show-quoted-marks',
  priority: 21,
  handle: (text) => text.replaceAll(QUOTED['*'], '*').replaceAll(QUOTED._, '_'),
}

const HANDLERS: readonly RepairHandler[] = [
  pendingItem,
  pendingFence,
  pendingHeadingId,
  pendingMath,
  pendingFrontMatter,
  pendingTaskBox,
  pendingReasoningSpan,
  pendingBracketedTail,
  pendingInlineMath,
  pendingBlockMarker,
  pendingTable,
  pendingInlineSyntax,
  pendingSigns,
  pendingTag,
  pendingCharacter,
  pendingReferenceDefinition,
  pendingPictureLinks,
  pendingReferenceUses,
  pendingMarks,
  pendingLastLine,
  hidesLineBreaks,
  showsLineBreaks,
  hidesEscapedBrackets,
  showsEscapedBrackets,
  hidesQuotedMarks,
  showsQuotedMarks,
  pendingEmptyEmphasis,
  pendingListMark,
]

const inOrder = HANDLERS.toSorted((one, other) => one.priority - other.priority)
const BEFORE_LIBRARY = inOrder.filter(({ priority }) => priority < LIBRARY)
const BEHIND_LIBRARY = inOrder.filter(({ priority }) => priority > LIBRARY)

const inTurn = (handlers: readonly RepairHandler[], text: string) =>
  handlers.reduce((rest, { handle }) => handle(rest), text)

/** Those that also matter behind a block of HTML, in which no mark of markdown is open. */
const OF_WHOLE_TEXT: readonly RepairHandler[] = [
  pendingReasoningSpan,
  pendingTag,
  pendingCharacter,
  pendingPictureLinks,
  pendingReferenceUses,
]

const MARKS: RemendOptions = {
  linkMode: 'text-only',
  // Formulas are held back instead: closing their marks would typeset the prose behind a lone `$$`.
  katex: false,
  // The library cuts all that follows a lone `<`, over any number of paragraphs.
  htmlTags: false,
  // `~x~` is a subscript here.
  singleTilde: false,
  // The finished text shows a quote there, so the arriving one does too.
  comparisonOperators: false,
  // Lone dashes are held back instead.
  setextHeadings: false,
}

const endsInOneBlank = (text: string) => text.endsWith(' ') && !text.endsWith('  ')

/**
 * What can be shown of a text that is still arriving: marks that are half written are closed, or held back with what they
 * would change.
 */
export function repairStreamingMarkdown(text: string): string {
  if (text === '') return text
  return closeElements(endsInHtml(text) ? inTurn(OF_WHOLE_TEXT, text) : closeMarks(text))
}

const closeMarks = (text: string): string => inTurn(BEHIND_LIBRARY, closeMarksOfParagraph(inTurn(BEFORE_LIBRARY, text)))

/** No mark reaches over a blank line or code, and what stands above could only mislead the library. */
function closeMarksOfParagraph(text: string): string {
  const { fences, endsInFence } = scanFences(text)
  if (endsInFence) return text
  const top = fences.at(-1)?.end ?? 0
  const lineEnd = openLineEnd(text)
  let start = lineEnd
  while (start > top) {
    const lineStart = text.lastIndexOf('\n', start - 1) + 1
    if (/^[\s>]*$/.test(text.slice(lineStart, start))) break
    start = Math.max(lineStart - 1, top)
  }
  // The library drops a single blank at the end, which would let the last word jump with every other piece.
  const end = Math.max(start, lineEnd - (endsInOneBlank(text.slice(0, lineEnd)) ? 1 : 0))
  return text.slice(0, start) + remend(text.slice(start, end), MARKS) + text.slice(end)
}
