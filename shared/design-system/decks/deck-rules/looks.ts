/*
 * Holds a table of ready-made decks, each pairing display and behaviour settings with the answers
 * it offers. The answers are built first as shared constants and lists, and the table points to
 * those lists, so a change to one constant reaches each look that uses it. A caller hands a word
 * to the lookup at the end and gets a whole entry back, with the confirm look standing in when
 * nothing is found. The type of valid words is taken from the table's own keys, so a new entry
 * needs no second list.
 */
import type { Word } from '@quendal/design-system/attributes'
import { ownValue } from '@quendal/kit/own-value'
import { DECK_DIRECTIONS, type Direction } from './directions'
import type { Choice } from './records'

/**
 * YES and GOOD both take the right edge, NO and AGAIN both the left, so a list in which each
 * answer has its own edge can hold only one of each pair.
 */
const YES: Choice = { id: 'yes', label: 'Yes', tone: 'success', edge: 'right', shortcut: 'Y' }
const NO: Choice = { id: 'no', label: 'No', tone: 'destructive', edge: 'left', shortcut: 'N' }
/**
 * `later` declares that the card comes back, which SKIP does not. NOT_SURE is spread from this
 * record, so it keeps the id `later` and follows changes made here.
 */
const LATER: Choice = {
  id: 'later',
  label: 'Later',
  tone: 'warning',
  edge: 'up',
  shortcut: 'L',
  later: true,
  meaning: 'later',
}
const SKIP: Choice = { id: 'skip', label: 'Skip', tone: 'neutral', edge: 'down', shortcut: 'S', meaning: 'skip' }
const AGAIN: Choice = { id: 'again', label: 'Again', tone: 'destructive', edge: 'left', shortcut: '1' }
const GOOD: Choice = { id: 'good', label: 'Good', tone: 'success', edge: 'right', shortcut: '2' }

/** The same answer as Later, for hosts that would rather call it so. */
export const NOT_SURE: Choice = { ...LATER, label: 'Not sure' }

/**
 * As a full Record over Direction, this fails to type-check when a direction has no category. The
 * edge is left out because it is the key, and CATEGORIES adds it.
 */
const EDGE_CATEGORIES: Readonly<Record<Direction, Pick<Choice, 'id' | 'label' | 'tone'>>> = {
  right: { id: 'good', label: 'Good', tone: 'success' },
  left: { id: 'bad', label: 'Bad', tone: 'destructive' },
  up: { id: 'important', label: 'Important', tone: 'info' },
  down: { id: 'other', label: 'Other', tone: 'neutral' },
}

const YES_NO = [YES, NO]
const YES_NO_LATER = [YES, NO, LATER]
const GRADES = [AGAIN, GOOD, LATER, SKIP]
/**
 * The order is that of DECK_DIRECTIONS, not of the record above: important (up), bad (left), good
 * (right), other (down).
 */
const CATEGORIES = DECK_DIRECTIONS.map((edge): Choice => ({ ...EDGE_CATEGORIES[edge], edge }))

/**
 * Leaving this out differs from giving an empty object: quiz has no `browse` at all, while the
 * other looks give at least `{}`.
 */
export interface BrowseSettings {
  readonly back?: readonly string[]
  readonly forward?: readonly string[]
  /** Offers the list of cards; "pinned" keeps it beside the deck. */
  readonly jump?: unknown
  /** Lets the person go on from a study card without a grade. */
  readonly free?: boolean
}

/**
 * Only `clean` is required. An optional setting left out is not the same as false: rows leaves
 * `choicesOnCard` unset, so spreading its settings over defaults would keep the default there.
 */
export interface LookSettings {
  readonly clean: true
  readonly choicesOnCard?: boolean
  readonly refusal?: 'card' | 'band'
  readonly titleSize?: 'page' | 'fit'
  /**
   * Separate from the `later` flag of a choice: picture and rows offer LATER without setting this.
   */
  readonly laterReturns?: boolean
  readonly browse?: BrowseSettings
  readonly cardTakesSides?: boolean
  readonly photoYields?: boolean
  readonly choiceIdentity?: boolean
  readonly reveal?: 'required'
  readonly study?: boolean
  readonly undoKeys?: readonly string[]
  readonly mediaLayout?: 'stage' | 'thumb'
  readonly editParts?: boolean
  readonly allowNewCategories?: boolean
}

export interface DeckLook {
  readonly does: string
  readonly deck: LookSettings
  /**
   * Empty in sort, rate, quiz and answer, which bring no answers of their own.
   */
  readonly answers: readonly Choice[]
  readonly final?: boolean
  readonly irreversible?: boolean
  readonly neutralChoices?: boolean
  readonly many?: { readonly mode: 'rows'; readonly modes: readonly ['rows'] }
}

/**
 * `satisfies` checks each entry against DeckLook but keeps the literal keys. Annotating the
 * constant as a Record of strings instead would widen LookWord to any string.
 */
export const DECK_LOOKS = {
  confirm: {
    does: 'Yes, no, or later: a later card comes round again in line until it is answered; the person leaves when they choose.',
    deck: { clean: true, choicesOnCard: false, refusal: 'card', titleSize: 'page', laterReturns: true, browse: {} },
    answers: YES_NO_LATER,
  },
  decide: {
    does: 'Yes or no (or two or three named decisions), final: each is a deliberate press of its own button.',
    deck: { clean: true, choicesOnCard: false, refusal: 'card', titleSize: 'page', browse: {} },
    answers: YES_NO,
    final: true,
    irreversible: true,
  },
  sort: {
    does: 'Pick one of the categories, shown on the card.',
    deck: {
      clean: true,
      choicesOnCard: true,
      refusal: 'card',
      cardTakesSides: true,
      photoYields: true,
      titleSize: 'page',
      browse: {},
    },
    answers: [],
  },
  rate: {
    does: 'How much: the direction of the swipe is the value, or a tap on the row of values.',
    deck: { clean: true, choicesOnCard: false, refusal: 'card', browse: {} },
    answers: [],
  },
  quiz: {
    does: 'Choose the answer from the choices on the card; an attempt is final.',
    deck: {
      clean: true,
      choicesOnCard: true,
      refusal: 'card',
      cardTakesSides: true,
      photoYields: true,
      titleSize: 'fit',
      choiceIdentity: true,
    },
    answers: [],
    final: true,
    neutralChoices: true,
  },
  study: {
    does: "A two-sided card: turn it, then grade yourself on one row under the card, on the host's scale; up is Later, down is Skip.",
    deck: {
      clean: true,
      reveal: 'required',
      study: true,
      choicesOnCard: false,
      refusal: 'card',
      undoKeys: ['U'],
      laterReturns: true,
      browse: {},
    },
    answers: GRADES,
  },
  answer: {
    does: 'Type or pick an answer for each card; a skipped card comes round again.',
    deck: {
      clean: true,
      choicesOnCard: false,
      refusal: 'band',
      cardTakesSides: true,
      mediaLayout: 'thumb',
      photoYields: true,
      laterReturns: true,
      titleSize: 'page',
      browse: {},
    },
    answers: [],
  },
  picture: {
    does: 'The picture fills the card, uncropped; swipe it like a photo.',
    deck: { clean: true, mediaLayout: 'stage', choicesOnCard: false, refusal: 'card', browse: {} },
    answers: YES_NO_LATER,
  },
  rows: {
    does: 'Many at once: one line each, each line answered on its own.',
    deck: {
      clean: true,
      refusal: 'card',
      titleSize: 'page',
      browse: { back: ['ArrowUp'], forward: ['ArrowDown'] },
    },
    answers: YES_NO_LATER,
    many: { mode: 'rows', modes: ['rows'] },
  },
  tag: {
    does: 'Mark words of the card and file them under categories (new ones too); the card takes its own answer as well.',
    deck: {
      clean: true,
      choicesOnCard: false,
      refusal: 'card',
      titleSize: 'page',
      editParts: true,
      allowNewCategories: true,
      browse: {},
    },
    answers: CATEGORIES,
  },
} satisfies Record<string, DeckLook>

export type LookWord = keyof typeof DECK_LOOKS

/**
 * The fallback means that callers need no check for a missing look, and that the `confirm` entry
 * has to stay in the table.
 */
export const lookOf = (look: Word<LookWord>): DeckLook => ownValue<DeckLook>(DECK_LOOKS, look) ?? DECK_LOOKS.confirm
