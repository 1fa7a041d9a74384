// How one change alters a deck's state, and what takes it back.
import type { Direction } from './directions'
import { partsOfItem } from './marks'
import type { AnswerDetail, CardChoice, DeckItem, DeckOp, DeckState, DeckStep } from './records'

export const normalDeckState = (state: Partial<DeckState> | null | undefined): DeckState => ({
  answers: state?.answers ?? {},
  details: state?.details ?? {},
  picks: state?.picks ?? {},
  parts: state?.parts ?? {},
  categories: state?.categories ?? {},
})

/** Names the thing that a change writes: a newer write of the same thing replaces an older one. */
export function opKey(op: DeckOp): string {
  switch (op.kind) {
    case 'pick':
      return `pick:${op.group}`
    case 'category':
      return `category:${op.name}`
    default:
      return `${op.kind}:${op.itemId}`
  }
}

/** The record with the entry set, or without it. */
function withEntry<Value>(record: Readonly<Record<string, Value>>, key: string, value: Value | null | undefined) {
  if (value != null) return { ...record, [key]: value }
  if (!Object.hasOwn(record, key)) return record
  const { [key]: _, ...others } = record
  return others
}

function applyDeckOp(state: DeckState, op: DeckOp): DeckState {
  switch (op.kind) {
    case 'answer':
      return {
        ...state,
        answers: withEntry(state.answers, op.itemId, op.answer),
        details: withEntry(state.details, op.itemId, op.answer === null ? null : op.detail),
      }
    case 'pick':
      return { ...state, picks: withEntry(state.picks, op.group, op.itemId) }
    case 'parts':
      return { ...state, parts: { ...state.parts, [op.itemId]: op.parts } }
    case 'category': {
      const { name, answer, row, remove } = op
      const category = remove ? null : { name, answer, ...(row !== undefined && { row }) }
      return { ...state, categories: withEntry(state.categories, name, category) }
    }
    default:
      return state
  }
}

export const applyDeckOps = (state: DeckState, ops: readonly DeckOp[]): DeckState => ops.reduce(applyDeckOp, state)

/** The change that takes this one back, read from the state before it. */
function undoOpFor(
  before: DeckState,
  op: DeckOp,
  itemOf: (id: string) => Pick<DeckItem, 'text' | 'parts'> | undefined,
): DeckOp {
  switch (op.kind) {
    case 'pick':
      return { ...op, itemId: before.picks[op.group] ?? null }
    case 'parts': {
      const item = itemOf(op.itemId)
      return { ...op, parts: before.parts[op.itemId] ?? (item ? partsOfItem(item) : []) }
    }
    case 'category': {
      const { kind, name } = op
      const category = before.categories[name]
      return category ? { kind, name, answer: category.answer } : { kind, name, answer: null, remove: true }
    }
    default: {
      const { kind, itemId } = op
      return { kind, itemId, answer: before.answers[itemId] ?? null, detail: before.details[itemId] ?? null }
    }
  }
}

/** The step of these changes, which undoing walks back from the last to the first. */
export function stepOfOps(
  state: DeckState,
  ops: readonly DeckOp[],
  itemOf: (id: string) => Pick<DeckItem, 'text' | 'parts'> | undefined,
  from: Direction | null = null,
): DeckStep {
  const inverse: DeckOp[] = []
  let before = state
  for (const op of ops) {
    inverse.unshift(undoOpFor(before, op, itemOf))
    before = applyDeckOp(before, op)
  }
  return { ops, inverse, from }
}

/** The step of one answer, with what the answer itself asks for. */
export function stepOfAnswer(
  state: DeckState,
  item: DeckItem,
  { id, requeue, transient, final }: CardChoice,
  detail: AnswerDetail | null | undefined,
  from: Direction | null = null,
): DeckStep {
  return {
    ...stepOfOps(state, [{ kind: 'answer', itemId: item.id, answer: id, detail }], () => item, from),
    ...(requeue && { requeue }),
    ...((requeue || transient) && { transient: true }),
    ...(final && { final }),
  }
}

/** The detail as an answer carries it: without what holds nothing. */
export function normalDetail(
  item: Pick<DeckItem, 'members'>,
  detail: AnswerDetail | null | undefined,
): AnswerDetail | null {
  const off = item.members?.filter(({ id }) => detail?.off?.includes(id)).map(({ id }) => id)
  const entries = Object.entries({ ...detail, off }).filter(
    ([, value]) => value !== undefined && value !== null && !(Array.isArray(value) && value.length === 0),
  )
  return entries.length > 0 ? Object.fromEntries(entries) : null
}
