// Where a card's answers lie: on its edges, or among the further ones.
import { confirmSteps, pinnedEdgeOf } from './answers'
import { warnOfDeck } from './deck-warnings'
import { DECK_DIRECTIONS, type Direction, isDirection } from './directions'
import type { CardChoice, Choice, DeckItem, EdgeMap, Proposal } from './records'

/** Each has a glyph. */
const DECK_MEANINGS = [
  'yes',
  'no',
  'later',
  'skip',
  'approve',
  'flag',
  'edit',
  'merge',
  'keep',
  'archive',
  'delete',
  'note',
  'info',
  'star',
  'send',
] as const

export type Meaning = (typeof DECK_MEANINGS)[number]

/**
 * A lookup in the list rather than on an object, so inherited names such as "toString" do not pass
 * as meanings.
 */
export const isMeaning = (word: unknown): word is Meaning => (DECK_MEANINGS as readonly unknown[]).includes(word)

const MAX_STAMP = 16

/**
 * Only a choice that lands on an edge gets the rank; the tone is a default that the choice's own
 * `tone` overrides.
 */
const EDGES: Readonly<Record<Direction, { readonly rank: number; readonly tone: string }>> = {
  right: { rank: 3, tone: 'success' },
  up: { rank: 2, tone: 'info' },
  down: { rank: 1, tone: 'warning' },
  left: { rank: 0, tone: 'destructive' },
}
/**
 * The order in which choices without a wish fill the free edges. Those for later follow
 * `DECK_DIRECTIONS` instead.
 */
const EDGE_ORDER = ['right', 'left', 'up', 'down'] as const

export interface Finality {
  /** Every answer but those for later is final. */
  readonly final?: boolean
  /**
   * Makes the same choices final as `final` does.
   */
  readonly noTakeBack?: boolean
  /** Final answers are pressed, not swiped. */
  readonly irreversible?: boolean
}

/**
 * Gives back the same array, or the same choice object, wherever nothing changes, so callers can
 * compare by identity.
 */
export function applyFinality(choices: readonly Choice[], finality: Finality): readonly Choice[] {
  const { final, noTakeBack, irreversible } = finality
  if (!final && !noTakeBack && !irreversible) return choices
  return choices.map((choice) => {
    // A choice's own `final` stands even when it is for later; the deck-wide flags pass over
    // those.
    const isFinal = Boolean(choice.final || (!choice.later && (final || noTakeBack)))
    // `swipe` exempts a choice by its own wish, and a hidden one has no edge to be swiped to.
    const mustBePressed = irreversible && isFinal && !choice.later && !choice.swipe && !choice.hidden
    // The choice's own value wins, even `false`. Turning false into undefined lets an untouched
    // choice compare equal in the next line.
    const pressOnly = choice.pressOnly ?? (mustBePressed || undefined)
    if (isFinal === Boolean(choice.final) && pressOnly === choice.pressOnly) return choice
    return { ...choice, final: isFinal, pressOnly }
  })
}

function knownWordsKind(wordsKind: string | undefined): 'text' | 'secret' {
  if (wordsKind === 'secret') return wordsKind
  if (wordsKind !== undefined && wordsKind !== 'text') {
    warnOfDeck(`wordsKind="${wordsKind}" is not "text" or "secret"; the box takes plain words.`)
  }
  return 'text'
}

/**
 * An unknown meaning is dropped with a warning, so the card choice carries no `meaning` at all.
 */
function knownMeaning(meaning: string | undefined): string | undefined {
  if (meaning === undefined || isMeaning(meaning)) return meaning
  warnOfDeck(`meaning "${meaning}" is not one of ${DECK_MEANINGS.join(', ')}: the tone's glyph is drawn.`)
  return undefined
}

/**
 * A blank stamp becomes undefined. One over the limit is kept whole and only warned of: "seventeen
 * letters" has 17 characters, one too many, and still passes through.
 */
function knownStamp(stamp: string | undefined): string | undefined {
  const word = stamp?.trim()
  if (word && word.length > MAX_STAMP) {
    warnOfDeck(`stamp "${word}" is over ${MAX_STAMP} characters: it is the drag's one word, keep it short.`)
  }
  return word || undefined
}

/**
 * Builds the record for one place. The same choice on two edges is built twice, each time with
 * that edge's rank and default tone; without an edge the tone is "neutral" and there is no rank.
 */
function toCardChoice(choice: Choice, proposal: Proposal | undefined, edge?: Direction): CardChoice {
  const { id, label, options, words, wordsStart } = choice
  // A `confirm` function needs the proposal to word its question. Where choices are spread without
  // one, it is not called and no steps result.
  const confirm =
    typeof choice.confirm === 'function' ? proposal && choice.confirm(proposal) : (choice.confirm ?? undefined)
  const steps = confirm ? confirmSteps(confirm) : []
  // The kind is looked at only when there are words. A secret never carries its `wordsStart`
  // along.
  const secret = words !== undefined && knownWordsKind(choice.wordsKind) === 'secret'
  const meaning = knownMeaning(choice.meaning)
  const stamp = knownStamp(choice.stamp)
  const shortcuts = choice.shortcuts?.length ? choice.shortcuts : undefined
  // Empty and false fields are left out rather than set, except `pressOnly`, where an explicit
  // `false` is kept.
  return {
    id,
    label,
    tone: choice.tone ?? (edge ? EDGES[edge].tone : 'neutral'),
    ...(edge && { rank: EDGES[edge].rank }),
    ...(choice.title && { title: choice.title }),
    ...(choice.shortcut && { shortcut: choice.shortcut }),
    ...(shortcuts && { shortcuts }),
    ...(choice.icon !== undefined && { icon: choice.icon }),
    ...(choice.later && { requeue: true }),
    ...(choice.hidden && { hidden: true }),
    ...(choice.final && { final: true }),
    ...(options?.length && { options }),
    ...(options?.length && choice.optionChosen && { optionChosen: choice.optionChosen }),
    ...(choice.pressOnly !== undefined && { pressOnly: choice.pressOnly }),
    ...(meaning && { meaning }),
    ...(stamp && { stamp }),
    ...(choice.transient && { transient: true }),
    ...(choice.tally && { tally: choice.tally }),
    ...(words && { words }),
    ...(words && wordsStart && !secret && { wordsStart }),
    ...(secret && { wordsKind: 'secret' }),
    ...(steps.length > 0 && { confirm: steps }),
  }
}

/**
 * A choice that wished for several edges stands under each of them; `more` holds the hidden ones
 * first, then those that found no edge.
 */
interface SpreadChoices {
  readonly edges: EdgeMap
  readonly more: readonly CardChoice[]
}

/** Pinned choices take their edges first; the others take what is free, and what finds no edge is a further answer. */
export function spreadChoices(choices: readonly Choice[], proposal?: Proposal): SpreadChoices {
  const edges: Record<Direction, CardChoice | null> = { right: null, up: null, left: null, down: null }
  const more: CardChoice[] = []
  const waiting: Choice[] = []
  const place = (choice: Choice, edge: Direction) => {
    edges[edge] = toCardChoice(choice, proposal, edge)
  }
  const isFree = (edge: Direction) => edges[edge] === null

  // The first to claim an edge gets it. With "a" and "b" both pinned to `up`, "b" stays unplaced
  // and later takes `right`.
  const unplaced = choices.filter((choice) => {
    const pinned = choice.hidden ? undefined : pinnedEdgeOf(choice)
    if (!pinned || !isFree(pinned)) return true
    place(choice, pinned)
    return false
  })
  for (const choice of unplaced) {
    // Only lists still count here, and each free edge in the list is taken, so `['right', 'left']`
    // fills both.
    const wished = Array.isArray(choice.edge) ? choice.edge.filter(isDirection).filter(isFree) : []
    if (choice.hidden) more.push(toCardChoice(choice, proposal))
    else if (wished.length > 0) for (const edge of wished) place(choice, edge)
    else waiting.push(choice)
  }
  // These wait until all lists are served, so that a choice without a wish cannot take an edge
  // that a later one asks for. Five plain choices fill right, left, up and down, and the fifth
  // goes to `more`.
  for (const choice of waiting) {
    const edge = (choice.later ? DECK_DIRECTIONS : EDGE_ORDER).find(isFree)
    if (edge) place(choice, edge)
    else more.push(toCardChoice(choice, proposal))
  }
  return { edges, more }
}

/**
 * Copied as they are whenever they are not undefined, so null and false get through. `showIf` is
 * still in the author's form here; `readShowIfs` reads it once all cards are known.
 */
const PASSED_THROUGH = [
  'line',
  'media',
  'fields',
  'group',
  'degree',
  'members',
  'back',
  'reveal',
  'titleMax',
  'mediaLayout',
  'showIf',
  'correctDegree',
  'choicesOnCard',
  'predict',
  'correct',
  'quoted',
  'teachPhrase',
] as const

/** The card of a proposal. `held` is an answer that the host holds while the person answers anew. */
export function toDeckItem(
  proposal: Proposal,
  fallback: readonly Choice[],
  finality: Finality | boolean = {},
  held: string | null = null,
): Omit<DeckItem, 'showIf'> & { showIf?: unknown } {
  // An empty `answers` list is not replaced by the fallback: such a card has no answers.
  const choices = applyFinality(
    proposal.answers ?? fallback,
    typeof finality === 'boolean' ? { final: finality } : finality,
  )
  const { edges, more } = spreadChoices(choices, proposal)
  const { id, title, value, recommendation } = proposal
  // A held id that matches no choice is shown itself. With the tag "Food" and a held answer
  // labelled "Yes", the tag reads "Food · Now · Yes".
  const now = held === null ? undefined : `Now · ${choices.find((choice) => choice.id === held)?.label ?? held}`
  const tag = [proposal.tag, now].filter(Boolean).join(' · ')
  // A blank reason counts as none, so the recommendation's reason takes its place.
  const reason = proposal.reason?.trim() || recommendation?.reason
  // A value becomes the card's text and moves the title to the kicker; with a blank value the
  // title is the text and the kicker stays empty.
  const hasValue = Boolean(value?.trim())
  return {
    id,
    text: hasValue ? value : title,
    kicker: hasValue ? title : '',
    answers: edges,
    more,
    ...(tag && { tag }),
    ...(recommendation && { suggested: recommendation.answer }),
    ...(recommendation?.label && { suggestedLabel: recommendation.label }),
    ...(reason && { reason }),
    ...Object.fromEntries(
      PASSED_THROUGH.map((name) => [name, proposal[name]]).filter(([, given]) => given !== undefined),
    ),
    ...(proposal.readOnly && { readOnly: true }),
    ...(proposal.parts?.length && { parts: proposal.parts }),
  }
}
