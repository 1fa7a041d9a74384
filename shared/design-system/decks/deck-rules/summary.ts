// What a deck knows at its end, and how it reads as text.
import { answerRecordOf } from './answers'
import { shownIds } from './conditions'
import { degreeAnswer, degreeMatches, degreeText } from './degrees'
import { DECK_DIRECTIONS } from './directions'
import { markAnswer, marksOf, wordsOfMark } from './marks'
import type { AnswerDetail, CardChoice, DeckCategory, DeckItem, DeckRules, DeckState, PartMark } from './records'
import { contendersOf, deckSteps, firstOpenStep, picksIn } from './steps'

/**
 * `start` and `end` are word indexes, both inclusive. `answer` may be set while `own` is false,
 * when it comes from the part's categories.
 */
interface SummaryPart extends Pick<PartMark, 'start' | 'end' | 'categories'> {
  readonly text: string
  readonly answer: CardChoice | null
  /** The person answered the part itself. */
  readonly own: boolean
}

/**
 * Hidden cards have an entry too, with `shown` false. They are treated as unanswered even if the
 * state still holds an answer for them.
 */
export interface SummaryEntry {
  readonly item: DeckItem
  readonly answer: CardChoice | null
  readonly parts: readonly SummaryPart[]
  /**
   * Null when there is no answer yet or the card declares nothing to check it against.
   */
  readonly right: boolean | null
  readonly detail: AnswerDetail | null
  readonly shown: boolean
}

/**
 * `total` leaves out hidden and read-only cards, while `counts` takes in the answers of read-only
 * ones, so its sum can exceed `answered`.
 */
export interface DeckSummary {
  readonly entries: readonly SummaryEntry[]
  readonly answered: number
  readonly total: number
  readonly complete: boolean
  readonly counts: Readonly<Record<string, number>>
  readonly picks: Readonly<Record<string, DeckItem>>
  readonly categories: readonly DeckCategory[]
  readonly state: DeckState
  readonly score: { readonly right: number; readonly graded: number } | null
}

/** The answer's record; that of the card's own scale is among no edge's answers. */
export function givenAnswer(
  rules: DeckRules | undefined,
  item: Pick<DeckItem, 'answers' | 'more' | 'degree'>,
  id: string | null | undefined,
): CardChoice | undefined {
  const scale = item.degree && degreeAnswer(item.degree)
  // An edge's answer wins over the scale's, which is used only when its id is the one asked for.
  return answerRecordOf(rules, item, id) ?? (scale?.id === id ? scale : undefined)
}

/**
 * A `correctDegree` takes precedence over `correct` and is checked against the detail, not the
 * answer's id. Otherwise `flat` lets one id and a list be treated alike: 'b' becomes ['b'], and
 * ['a', 'b'] stays as it is.
 */
function isRight(item: DeckItem, answer: string | undefined, detail: AnswerDetail | null): boolean | null {
  if (answer === undefined) return null
  if (item.correctDegree) return degreeMatches(item.correctDegree, detail)
  return item.correct === undefined ? null : [item.correct].flat().includes(answer)
}

/**
 * A card whose marks were never changed still lists the parts it came with, because marksOf falls
 * back to them. A mark with no answer of its own, in one category answered 'yes', gets the record
 * for 'yes' with `own` false.
 */
const partsOfEntry = (item: DeckItem, state: DeckState, rules: DeckRules): SummaryPart[] =>
  marksOf(state, item).map((mark) => ({
    text: wordsOfMark(item.text, mark),
    start: mark.start,
    end: mark.end,
    categories: mark.categories,
    answer: answerRecordOf(rules, item, markAnswer(mark, state)) ?? null,
    own: mark.answer !== null,
  }))

export function deckSummary(items: readonly DeckItem[], state: DeckState, rules: DeckRules): DeckSummary {
  const shown = shownIds(items, state)
  const entries = items.map((item): SummaryEntry => {
    const answer = shown.has(item.id) ? state.answers[item.id] : undefined
    // A detail counts only together with an answer, so one left in the state without an answer is
    // not shown.
    const detail = answer === undefined ? null : (state.details[item.id] ?? null)
    return {
      item,
      answer: givenAnswer(rules, item, answer) ?? null,
      parts: partsOfEntry(item, state, rules),
      right: isRight(item, answer, detail),
      detail,
      shown: shown.has(item.id),
    }
  })
  const counted = entries.filter((entry) => entry.shown && !entry.item.readOnly)
  // Unanswered cards stay in the graded number: three right, one wrong and one unanswered give 3
  // of 5.
  const graded = entries.filter(
    ({ shown, item }) => shown && (item.correct !== undefined || item.correctDegree !== undefined),
  )
  const counts: Record<string, number> = {}
  // Only ids that were given get a key, so a reader has to take a missing one as zero.
  for (const { answer } of entries) if (answer) counts[answer.id] = (counts[answer.id] ?? 0) + 1

  const picks: Record<string, DeckItem> = {}
  // The same condition as in deckSteps, so both see the same groups. The filter has already
  // removed cards without a group, and the empty string below only satisfies the type.
  const groups = Map.groupBy(
    entries.filter(({ item, shown }) => shown && item.group !== undefined && picksIn(rules, item.group)),
    ({ item }) => item.group ?? '',
  )
  for (const [group, members] of groups) {
    const contenders = contendersOf(
      members.map(({ item }) => item),
      state,
      rules,
    )
    // A stored pick holds only while it is still among the contenders. Without one, a sole
    // contender is taken, even before the whole group is answered; two tied contenders leave the
    // group without a pick.
    const picked =
      contenders.find(({ id }) => id === state.picks[group]) ?? (contenders.length === 1 ? contenders[0] : undefined)
    if (picked) picks[group] = picked
  }

  // Completion follows the steps rather than `answered` and `total`, so an open pick keeps the
  // deck incomplete although each card has its answer.
  const steps = deckSteps(items, state, rules)
  return {
    entries,
    answered: counted.filter(({ answer }) => answer).length,
    total: counted.length,
    complete: steps[firstOpenStep(steps, state)]?.kind === 'end',
    counts,
    picks,
    categories: Object.values(state.categories),
    state,
    score: graded.length > 0 ? { right: graded.filter(({ right }) => right).length, graded: graded.length } : null,
  }
}

interface TranscriptLabels {
  readonly suggestion: string
  readonly reason: string
  readonly answer: string
  readonly unanswered: string
}

/** The text without its empty parts. */
const joined = (parts: readonly (string | undefined | false)[], between: string) => parts.filter(Boolean).join(between)

/** A field's value may be drawn content, which has no text of its own. */
const textOfValue = (value: unknown) => (typeof value === 'string' || typeof value === 'number' ? String(value) : '')

/**
 * Each entry of the array becomes a line, and absent or empty ones are dropped at the end, so
 * optional parts need no branches.
 */
export function cardTranscript(item: DeckItem, state: DeckState, rules: DeckRules, labels: TranscriptLabels): string {
  const detail = state.details[item.id]
  const suggested = answerRecordOf(undefined, item, item.suggested)
  // Read straight from the state without asking whether the card is shown, unlike in deckSummary.
  const given = givenAnswer(rules, item, state.answers[item.id])
  return [
    joined([item.kicker, item.text && (item.quoted ? `“${item.text}”` : item.text)], ': '),
    item.tag,
    ...(item.members ?? []).map(({ id, label }) => `- ${label}${detail?.off?.includes(id) ? ' (off)' : ''}`),
    suggested && `${labels.suggestion}: ${item.suggestedLabel ?? suggested.label}`,
    item.reason && `${labels.reason}: ${item.reason}`,
    ...(item.fields ?? []).map(({ label, value }) => `${label}: ${textOfValue(value)}`),
    ...marksOf(state, item).map((mark) => {
      const answer = answerRecordOf(rules, item, markAnswer(mark, state))
      // With the answer "Good" and the categories "Food" and "Travel", the line ends in "Good ·
      // Food · Travel"; without an answer only the categories follow.
      return `- ${wordsOfMark(item.text, mark)}: ${joined([answer?.label, ...mark.categories], ' · ')}`
    }),
    `${labels.answer}: ${given ? joined([given.label, degreeText(item.degree, detail)], ' ') : labels.unanswered}`,
  ]
    .filter((line) => line !== undefined && line !== '')
    .join('\n')
}

export function deckTranscript({ entries, picks }: DeckSummary, rules: DeckRules): string {
  const lines = Object.entries(picks).map(([group, item]) => `${group}: ${item.text}`)
  // A Map keeps the order of insertion, which sets the order of the sections: the deck's own
  // answers by direction, then the others as the cards bring them.
  const answers = new Map<string, CardChoice>()
  for (const direction of DECK_DIRECTIONS) {
    const answer = rules.key[direction]
    if (answer) answers.set(answer.id, answer)
  }
  // The check keeps the deck's record, so a card's answer with the same id but another label is
  // listed under the deck's label.
  for (const { answer } of entries) if (answer && !answers.has(answer.id)) answers.set(answer.id, answer)

  for (const { id, label } of answers.values()) {
    const given = entries.filter(({ answer }) => answer?.id === id)
    // The deck's answers are in the map whether given or not; this leaves out headings with no
    // cards.
    if (given.length === 0) continue
    // The blank line separates sections, so none is added before the first.
    if (lines.length > 0) lines.push('')
    lines.push(`${label}:`)
    for (const { item, detail } of given) {
      const degree = degreeText(item.degree, detail)
      lines.push(`- ${item.text}${degree && ` (${degree})`}`)
    }
  }

  // Parts whose answer comes only from their categories are left out here.
  const own = entries.flatMap(({ parts }) => parts.filter((part) => part.own))
  if (own.length > 0) lines.push('', ...own.map(({ text, answer }) => `- ${text}: ${answer?.label ?? ''}`))
  return lines.join('\n')
}
