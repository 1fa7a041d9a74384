// What an answer is called once it was given, and how many got which.
import { edgeAnswers } from '@quendal/design-system/deck-rules/answers'
import { degreeAnswer, degreeValueLabel } from '@quendal/design-system/deck-rules/degrees'
import type { AnswerTone } from '@quendal/design-system/deck-rules/records'
import type { DeckSummary, SummaryEntry } from '@quendal/design-system/deck-rules/summary'
import type { DeckLabels } from '@quendal/design-system/deck-rules/texts'

/**
 * Blank text and values that aren't strings both come out empty, so callers can test for truth.
 */
const textOf = (value: unknown): string => (typeof value === 'string' ? value.trim() : '')

/**
 * The first rule that fits wins: degree value, tally, label of the detail, then the general word
 * or the answer's label. The result is also the key by which verdictGroups counts, so equal texts
 * fall into one group.
 */
function countedLabel({ item, answer, detail }: SummaryEntry, labels: DeckLabels): string {
  if (!answer) return ''
  const { degree } = item
  // The degree's value counts only if the degree's own answer was given.
  const scaled = degree && degreeAnswer(degree).id === answer.id && degreeValueLabel(degree, detail, labels.outOf)
  if (scaled) return scaled
  if (answer.tally) return answer.tally
  if (textOf(detail?.label)) return textOf(detail?.label)
  // The given answer is in this list too, unless it is filtered out.
  const others = [...edgeAnswers(item.answers), ...item.more].filter(
    ({ hidden, requeue, transient }) => !hidden && !requeue && !transient,
  )
  // True when the given answer is the single one left to choose.
  const isOnly = others.length === 1 && others[0]?.id === answer.id
  // Typed words would make nearly every entry its own group, so they are counted under one general
  // word. Secret words don't even lead to that.
  const hasWords = textOf(detail?.words) && answer.wordsKind !== 'secret'
  return hasWords && (answer.hidden || isOnly) ? labels.answered : answer.label
}

/**
 * Shows the typed words themselves, where the count has only a general word for them. Secret words
 * are passed over for the answer's label.
 */
export function reviewedAnswer(
  { item, answer, detail }: Pick<SummaryEntry, 'item' | 'answer' | 'detail'>,
  labels: DeckLabels,
): string {
  const scaled = item.degree && degreeValueLabel(item.degree, detail, labels.outOf)
  const words = answer?.wordsKind === 'secret' ? '' : textOf(detail?.words)
  return scaled || (typeof detail?.label === 'string' && detail.label) || words || answer?.label || ''
}

/**
 * The key equals what verdictKey gives for the entries counted in the group.
 */
interface VerdictGroup {
  readonly key: string
  readonly label: string
  readonly tone?: AnswerTone
  readonly count: number
}

/**
 * Needs both a score for the deck and a verdict for the entry.
 */
const isGraded = ({ score }: DeckSummary, entry: SummaryEntry) => score !== null && entry.right !== null

/** The group that an entry counts in; none while it is unanswered. */
export function verdictKey(result: DeckSummary, entry: SummaryEntry, labels: DeckLabels): string | undefined {
  if (!entry.answer) return undefined
  return isGraded(result, entry) ? (entry.right ? 'right' : 'wrong') : countedLabel(entry, labels)
}

export function verdictGroups(result: DeckSummary, labels: DeckLabels): VerdictGroup[] {
  const answered = result.entries.filter(({ answer }) => answer)
  const graded = answered.filter((entry) => isGraded(result, entry))
  // One graded entry is enough to count by right and wrong alone. Of 5 graded with 3 right, the
  // groups hold 3 and 2; a group of 0 is left out.
  if (graded.length > 0) {
    const right = graded.filter((entry) => entry.right).length
    return [
      { key: 'right', label: labels.right, tone: 'success', count: right },
      { key: 'wrong', label: labels.wrong, tone: 'destructive', count: graded.length - right },
    ].filter(({ count }) => count > 0)
  }
  // Groups stand in the order in which their labels first occur, and each takes its tone from its
  // first entry.
  const byLabel = Map.groupBy(answered, (entry) => countedLabel(entry, labels))
  return [...byLabel].map(([label, entries]) => ({
    key: label,
    label,
    tone: entries[0]?.answer?.tone,
    count: entries.length,
  }))
}
