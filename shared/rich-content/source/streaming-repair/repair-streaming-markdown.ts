import remend from 'remend'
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
import type { RepairHandler } from './places'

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
  pendingEmptyEmphasis,
  pendingListMark,
]

/** Those that also matter behind a block of HTML, in which no mark of markdown is open. */
const OF_WHOLE_TEXT: readonly RepairHandler[] = [
  pendingReasoningSpan,
  pendingTag,
  pendingCharacter,
  pendingPictureLinks,
  pendingReferenceUses,
]

const endsInOneBlank = (text: string) => text.endsWith(' ') && !text.endsWith('  ')

/**
 * What can be shown of a text that is still arriving: marks that are half written are closed, or held back with what they
 * would change.
 */
export function repairStreamingMarkdown(text: string): string {
  if (text === '') return text
  return closeElements(
    endsInHtml(text) ? OF_WHOLE_TEXT.reduce((rest, { handle }) => handle(rest), text) : closeMarks(text),
  )
}

function closeMarks(text: string): string {
  // The library drops a single blank at the end, which would let the last word jump with every other piece.
  let last = ''
  const keepsInput: RepairHandler = {
    name: 'orvek-preserve-single-trailing-space-input',
    priority: Number.MIN_SAFE_INTEGER,
    handle: (received) => (endsInOneBlank(text) && received === text.slice(0, -1) ? text : received),
  }
  const capturesOutput: RepairHandler = {
    name: 'orvek-capture-single-trailing-space-output',
    priority: Number.MAX_SAFE_INTEGER,
    handle(received) {
      last = received
      return received
    },
  }
  const repaired = remend(text, {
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
    handlers: [keepsInput, ...HANDLERS, capturesOutput],
  })
  return endsInOneBlank(last) && repaired === last.slice(0, -1) ? last : repaired
}
