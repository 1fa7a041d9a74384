import type { ListOptions } from '@quendal/data/entity'
import type { CategoryRow } from '@quendal/design-system/deck-answers/source'
import { DECK_DIRECTIONS, type Direction } from '@quendal/design-system/deck-rules/directions'
import { DECK_LOOKS, type LookWord } from '@quendal/design-system/deck-rules/looks'
import type { Choice } from '@quendal/design-system/deck-rules/records'
import { ownValue } from '@quendal/kit/own-value'

/** A table whose rows are the categories that people file parts under. */
interface CategoryTable {
  readonly source: string
  /** The keys of its columns. */
  readonly name: string
  readonly answer: string
}

/** Which columns of a source make its cards. Each is named by its key. */
export interface RowDeckConfig {
  /** What the card says. */
  readonly text: string
  /** Where the answer is kept. */
  readonly answer: string
  readonly kicker?: string
  readonly tag?: string
  /** The answer that somebody recommends, and why. */
  readonly suggested?: string
  readonly reason?: string
  /** What else the card shows. */
  readonly fields?: readonly string[]
  /** The column that groups the cards. People pick one card of each group, which is stored in the column `pick`. */
  readonly group?: string
  readonly pick?: string
  /** The marked parts of the text. */
  readonly parts?: string
  /** The conditions on other answers under which the card is asked. */
  readonly showIf?: string
  readonly categoryTable?: CategoryTable
  /** A list of answers, or the name of a look that brings its own. */
  readonly answers?: readonly Choice[] | LookWord
  /** What is stored for an answer, by its id. The answer's label when absent. */
  readonly answerValues?: Readonly<Record<string, unknown>>
  readonly query?: ListOptions
}

/** What people may change beside the answers. */
export interface RowDeckOffer {
  /** The names of categories to begin with. */
  readonly categories?: readonly string[]
  readonly categoryRows?: readonly CategoryRow[]
  /** False turns it off. */
  readonly pick?: boolean
  readonly mark?: boolean
  readonly category?: boolean
}

const edgePlace = ({ edge }: Choice) => DECK_DIRECTIONS.indexOf(edge as Direction)

export function deckAnswersOf(answers: RowDeckConfig['answers']): readonly Choice[] {
  if (Array.isArray(answers)) return answers
  const look = ownValue(DECK_LOOKS, answers as LookWord | undefined)
  const choices: readonly Choice[] = look && look.answers.length > 0 ? look.answers : DECK_LOOKS.tag.answers
  return choices.toSorted((one, other) => edgePlace(one) - edgePlace(other))
}

type Answers = Pick<RowDeckConfig, 'answerValues'> & { readonly answers: readonly Choice[] }

/** What an answer is stored as. Null takes it back. */
export function storedAnswer(id: string | null, { answers, answerValues = {} }: Answers): unknown {
  if (id === null) return null
  return ownValue(answerValues, id) ?? answers.find((answer) => answer.id === id)?.label ?? id
}

const plain = (value: unknown) =>
  String(value ?? '')
    .trim()
    .toLowerCase()

/** The answer behind a stored value, which people may have typed into the table themselves. */
export function answerIdOf(stored: unknown, { answers, answerValues = {} }: Answers): string | null {
  const sought = plain(stored)
  if (!sought) return null
  const found = answers.find(({ id, label }) => [id, label, ownValue(answerValues, id)].map(plain).includes(sought))
  return found?.id ?? null
}
