// The stops of a deck's walk: its cards, the groups of which one card is picked, and the end.
import { answerRecordOf } from './answers'
import { shownIds } from './conditions'
import type { DeckItem, DeckRules, DeckState } from './records'

export type SequenceStep =
  | { readonly kind: 'card'; readonly id: string; readonly item: DeckItem }
  | { readonly kind: 'pick'; readonly id: string; readonly group: string; readonly items: readonly DeckItem[] }
  | { readonly kind: 'end'; readonly id: 'end' }

export const cardStepId = (itemId: string): string => `card:${itemId}`

const END: SequenceStep = { kind: 'end', id: 'end' }

export const picksIn = ({ pickOne }: DeckRules, group: string): boolean =>
  Array.isArray(pickOne) ? pickOne.includes(group) : Boolean(pickOne)

/** The members that were answered best, by the rank of their edge. None contends that was turned down. */
export function contendersOf(members: readonly DeckItem[], state: DeckState, rules: DeckRules): DeckItem[] {
  const ranks = members.map((item) => answerRecordOf(rules, item, state.answers[item.id])?.rank ?? 0)
  const best = Math.max(...ranks)
  return best > 0 ? members.filter((_, at) => ranks[at] === best) : []
}

function groupsOf(items: readonly DeckItem[], rules: DeckRules): ReadonlyMap<string, DeckItem[]> {
  return Map.groupBy(
    items.filter(({ group }) => group !== undefined && picksIn(rules, group)),
    ({ group = '' }) => group,
  )
}

/** The steps, in one walk over the list. */
export function deckSteps(items: readonly DeckItem[], state: DeckState, rules: DeckRules): SequenceStep[] {
  const shown = items.some(({ showIf }) => showIf) ? shownIds(items, state) : undefined
  const kept = shown ? items.filter(({ id }) => shown.has(id)) : items
  const groups = rules.pickOne ? groupsOf(kept, rules) : undefined
  const steps: SequenceStep[] = []
  for (const item of kept) {
    steps.push({ kind: 'card', id: cardStepId(item.id), item })
    const members = groups?.get(item.group ?? '')
    if (!members || members.at(-1) !== item || members.some(({ id }) => state.answers[id] === undefined)) continue
    const contenders = contendersOf(members, state, rules)
    const { group = '' } = item
    if (contenders.length > 1) steps.push({ kind: 'pick', id: `pick:${group}`, group, items: contenders })
  }
  steps.push(END)
  return steps
}

/** Cards that were set aside count as done until they are asked again. */
export function stepDone(step: SequenceStep, state: DeckState, setAside?: ReadonlySet<string>): boolean {
  if (step.kind === 'card') {
    const { id, readOnly } = step.item
    return Boolean(readOnly) || state.answers[id] !== undefined || setAside?.has(id) === true
  }
  if (step.kind === 'pick') return step.items.some(({ id }) => id === state.picks[step.group])
  return false
}

/** The end is never done, so there is always one. */
export const firstOpenStep = (steps: readonly SequenceStep[], state: DeckState): number =>
  steps.findIndex((step) => !stepDone(step, state))
