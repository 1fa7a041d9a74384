// Fits a host's source to the look of its deck.
import type { ProposalSource } from '@quendal/design-system/deck-answers/source'
import { passesCard } from '@quendal/design-system/deck-rules/answers'
import type { DeckLook } from '@quendal/design-system/deck-rules/looks'
import type { Choice, Degree, DegreeBand, Proposal } from '@quendal/design-system/deck-rules/records'
import { isRecord } from '@quendal/kit/unknown-value'

/** The look's own answers for a source without any, its tones, and its finality. */
export function applyLook(look: DeckLook, source: ProposalSource): ProposalSource {
  // Only a missing tone becomes neutral; a tone set by the host stays.
  const toned = (choices: readonly Choice[]) =>
    look.neutralChoices ? choices.map((choice) => (choice.tone ? choice : { ...choice, tone: 'neutral' })) : choices
  // An error with proposals in hand is reported as ready, so the cards stay in view. The look can
  // make a deck final or irreversible, but a source cannot undo that.
  return {
    ...source,
    status: source.status === 'error' && source.proposals.length > 0 ? 'ready' : source.status,
    answers: toned(source.answers.length > 0 ? source.answers : look.answers),
    proposals: look.neutralChoices
      ? source.proposals.map((proposal) =>
          proposal.answers ? { ...proposal, answers: toned(proposal.answers) } : proposal,
        )
      : source.proposals,
    final: look.final || source.final,
    irreversible: look.irreversible || source.irreversible,
  }
}

/** One band for each number, and none left over above the last. */
const bandsOf = (bands: readonly Omit<DegreeBand, 'from' | 'to' | 'value'>[]): DegreeBand[] =>
  bands.map((band, at) => ({ ...band, from: at + 1, to: Math.min(at + 2, bands.length), value: at + 1 }))

/**
 * The five labels become bands with the values 1 to 5. The first runs from 1 to 2, the last from 5
 * to 5, as bandsOf stops at the number of bands.
 */
const PREDICTION: Degree = {
  answer: { id: 'predict', label: 'How sure are you?', tone: 'info' },
  min: 1,
  max: 5,
  bands: bandsOf(['Guess', 'Unsure', 'Maybe', 'Likely', 'Sure'].map((label) => ({ label, tone: 'info' }))),
}

/**
 * Ordered from worst to best, and matched by position with the five answers in gradingScale, so
 * both lists must keep the same length and order.
 */
const FIVE_POINTS = [
  ['No idea', 'destructive'],
  ['Barely', 'warning'],
  ['Shaky', 'warning'],
  ['Knew it', 'success'],
  ['Easy', 'success'],
] as const

/**
 * Hidden choices and those that pass the card are no grades and keep their place and keys.
 */
const isGrade = (choice: Choice) => !choice.hidden && !passesCard(choice)

function gradingScale(grades: readonly Choice[], scale: string): Degree {
  const [first] = grades
  const last = grades.at(-1)
  // Caught in shape, which shows the sentence in place of the deck.
  if (!first || !last) throw new Error('A study source names its grades (worst first), or none for Again / Good.')
  // With four grades this is the second, as floor(3 / 2) is 1; with five it is the third. Below
  // three grades the first stands in, and the Set further down removes the double.
  const middle = grades.length >= 3 ? (grades[Math.floor((grades.length - 1) / 2)] ?? first) : first
  const own = ({ id, label, tone }: Choice) => ({ answer: id, label, tone })
  // Bands point to answers by id. With the two grades Again and Good, "three" gives two bands,
  // while a scale of five maps to Again, Again, Again, Good, Good.
  const bands =
    scale === 'again-good' || grades.length < 2
      ? [...new Set([first, last])].map(own)
      : scale === 'three'
        ? [...new Set([first, middle, last])].map(own)
        : FIVE_POINTS.map(([label, tone], at) => ({
            label,
            tone,
            answer: [first, first, middle, last, last][at]?.id,
          }))
  return {
    answer: { id: 'grade', label: 'Grade', tone: 'primary' },
    min: 1,
    max: bands.length,
    bands: bandsOf(bands),
    edges: { left: 1, right: bands.length },
  }
}

/** A study card is graded on a row; only the worst and the best grade keep a side. */
function gradeChoices(choices: readonly Choice[], grades: readonly Choice[]): Choice[] {
  // The first and last grade of the source decide, also for cards with answers of their own. A
  // card's own grade with another id is therefore hidden.
  const outer = [grades[0]?.id, grades.at(-1)?.id]
  return choices.map((choice) => {
    if (!isGrade(choice)) return choice
    const { shortcut: _, shortcuts: __, edge, ...others } = choice
    // Hidden rather than removed, because a band of the scale may still name this answer by its
    // id.
    if (!outer.includes(choice.id)) return { ...others, hidden: true }
    return edge === 'left' || edge === 'right' ? { ...others, edge } : others
  })
}

export function shapeStudy(source: ProposalSource, scale: unknown, predicts: boolean): ProposalSource {
  const grades = source.answers.filter(isGrade)
  // A scale record is used as it is and needs no grades. Without a scale, three or more grades
  // give "three" and fewer give "again-good"; other words give five points.
  const degree = isRecord(scale)
    ? (scale as Degree)
    : gradingScale(grades, typeof scale === 'string' ? scale : grades.length >= 3 ? 'three' : 'again-good')
  return {
    ...source,
    answers: gradeChoices(source.answers, grades),
    proposals: source.proposals.map((proposal) => {
      const { answers } = proposal
      // A card whose own answers are all hidden offers nothing to grade, so it gets neither a
      // scale nor a prediction. An empty list does not count as such.
      if (answers?.length && answers.every(({ hidden }) => hidden)) return proposal
      return {
        ...proposal,
        degree: proposal.degree ?? degree,
        predict: predicts ? PREDICTION : undefined,
        ...(answers && { answers: gradeChoices(answers, grades) }),
      }
    }),
  }
}

/** Numbers the choices, and lets each card be put off like the others. */
export function shapeQuiz(source: ProposalSource): ProposalSource {
  const later = source.answers.filter((choice) => choice.later)
  const numbered = (choices: readonly Choice[]) => {
    let number = 0
    return choices.map((choice) => {
      if (choice.later || choice.hidden) return choice
      number++
      // A choice with its own shortcut still uses up its number, so keys match positions: the
      // third choice is 3 even if the second has a letter. From the tenth on there is no digit.
      return number > 9 || choice.shortcut ? choice : { ...choice, shortcut: String(number) }
    })
  }
  return {
    ...source,
    proposals: source.proposals.map(({ back: _, ...proposal }: Proposal) => {
      const { answers } = proposal
      // A card without answers of its own uses the shared ones, which are not numbered here.
      if (!answers) return proposal
      // A later choice the card already has, by id, is not added twice.
      const others = later.filter(({ id }) => answers.every((choice) => choice.id !== id))
      return { ...proposal, answers: [...numbered(answers), ...others] }
    }),
  }
}

export function shapeDegree(source: ProposalSource, scale: Degree | undefined, ends: Degree['ends']): ProposalSource {
  // Without a scale nothing changes, not even for proposals with a degree of their own.
  if (!scale) return source
  // Ends set on a degree win over those of the deck. The same holds one step up: a proposal's own
  // degree is kept, and the deck's scale only fills the gap.
  const withEnds = (degree: Degree) => (ends && !degree.ends ? { ...degree, ends } : degree)
  const own = withEnds(scale)
  return {
    ...source,
    proposals: source.proposals.map((proposal) => ({
      ...proposal,
      degree: proposal.degree ? withEnds(proposal.degree) : own,
    })),
  }
}
