// When a card is asked: a condition on the answers to the cards before it.
import { fieldOf, isFiniteNumber, isRecord, textOf } from '@quendal/kit/unknown-value'
import { withoutUndefined } from '@quendal/kit/without-undefined'
import { findAnswer } from './answers'
import { degreeMatches } from './degrees'
import type { DeckItem, DeckState, DegreeCondition, ShowIf } from './records'

export interface ShowIfResolver {
  /** Turns an author's reference to a card into its id. */
  ref(item: unknown): string
  /** The id of the answer that an author meant. */
  answer(itemId: string, answer: unknown): string | null | undefined
}

function readMembers(list: readonly unknown[], resolver: ShowIfResolver): ShowIf[] {
  return list.map((member) => readShowIf(member, resolver)).filter((member) => member !== null)
}

function readDegreeCondition(raw: unknown): DegreeCondition | undefined {
  if (!isRecord(raw)) return undefined
  const bounds = ['gte', 'gt', 'lte', 'lt', 'near', 'within'].map((name) => {
    const bound = raw[name]
    return [name, isFiniteNumber(bound) ? bound : undefined]
  })
  const bands = [raw.band].flat().filter(isFiniteNumber)
  const band = Array.isArray(raw.band) ? bands : bands[0]
  return withoutUndefined({ band, ...Object.fromEntries(bounds) })
}

/** Reads what an author wrote. What cannot be read is left out, and nothing at all reads as null. */
export function readShowIf(raw: unknown, resolver: ShowIfResolver): ShowIf | null {
  if (Array.isArray(raw)) {
    const all = readMembers(raw, resolver)
    return all.length > 0 ? { all } : null
  }
  if (!isRecord(raw)) return null
  if (Array.isArray(raw.all)) return { all: readMembers(raw.all, resolver) }
  if (Array.isArray(raw.any)) return { any: readMembers(raw.any, resolver) }
  if (raw.not !== undefined) {
    const not = readShowIf(raw.not, resolver)
    return not && { not }
  }
  if (raw.item == null) return null

  const item = resolver.ref(raw.item)
  const answers = (given: unknown) =>
    given == null
      ? undefined
      : [given]
          .flat()
          .map((answer) => resolver.answer(item, answer) ?? textOf(answer ?? '').trim())
          .filter(Boolean)
  return withoutUndefined({
    item,
    is: answers(raw.is),
    isNot: answers(raw.is_not ?? raw.isNot),
    answered: typeof raw.answered === 'boolean' ? raw.answered : undefined,
    degree: readDegreeCondition(raw.degree),
  }) as ShowIf
}

const sameText = (one: string, other: string) => one.trim().toLowerCase() === other.trim().toLowerCase()

/** The cards with their authors' conditions read. A card is named by its id, its number from 1 or its text. */
export function readShowIfs(items: readonly (Omit<DeckItem, 'showIf'> & { showIf?: unknown })[]): DeckItem[] {
  const byId = new Map(items.map((item) => [item.id, item]))
  const resolver: ShowIfResolver = {
    ref(item) {
      const text = textOf(item)
      if (byId.has(text)) return text
      const counted = Number.isInteger(Number(text)) ? items[Number(text) - 1] : undefined
      return (counted ?? items.find((other) => sameText(other.text, text)))?.id ?? text
    },
    answer(itemId, answer) {
      const item = byId.get(itemId)
      if (!item) return undefined
      const text = textOf(answer ?? '')
      const own = [...Object.values(item.answers), ...item.more].filter((choice) => choice !== null)
      return (findAnswer(item.answers, text, item.more) ?? own.find(({ label }) => sameText(label, text)))?.id
    },
  }
  return items.map(({ showIf, ...item }) => {
    const read = showIf === undefined ? null : readShowIf(showIf, resolver)
    return read ? { ...item, showIf: read } : item
  })
}

/** `shown` tells which cards are shown: the answer to a hidden card does not count. */
export function showIfHolds(condition: ShowIf, state: DeckState, shown: ReadonlySet<string>): boolean {
  if ('all' in condition) return condition.all.every((member) => showIfHolds(member, state, shown))
  if ('any' in condition) return condition.any.some((member) => showIfHolds(member, state, shown))
  if ('not' in condition) return !showIfHolds(condition.not, state, shown)
  const { item, is, isNot, answered, degree } = condition
  const answer = shown.has(item) ? state.answers[item] : undefined
  if (answered === false) return answer === undefined
  if (answer === undefined) return false
  if (degree && !degreeMatches(degree, state.details[item])) return false
  return (!is || is.includes(answer)) && !isNot?.includes(answer)
}

/** The ids of the cards whose condition holds, in one walk: a condition relies on the cards before it. */
export function shownIds(items: readonly Pick<DeckItem, 'id' | 'showIf'>[], state: DeckState): ReadonlySet<string> {
  const shown = new Set<string>()
  for (const { id, showIf } of items) if (!showIf || showIfHolds(showIf, state, shown)) shown.add(id)
  return shown
}

type Test = Extract<ShowIf, { item: string }>

function testsOf(condition: ShowIf): Test[] {
  if ('item' in condition) return [condition]
  if ('not' in condition) return testsOf(condition.not)
  return ('all' in condition ? condition.all : condition.any).flatMap(testsOf)
}

type CheckedItem = Pick<DeckItem, 'id' | 'text' | 'answers' | 'more' | 'showIf'>

/** What an author should know: the conditions that can never be met. */
export function checkShowIf(items: readonly CheckedItem[]): string[] {
  const places = new Map(items.map(({ id }, place) => [id, place]))
  return items.flatMap((item, place) =>
    (item.showIf ? testsOf(item.showIf) : []).flatMap((test) => {
      const testedPlace = places.get(test.item)
      const tested = items[testedPlace ?? -1]
      if (!tested || testedPlace === undefined) {
        return [`"${item.text}" depends on a card that is not in the deck (${test.item}).`]
      }
      const name = tested.text || tested.id
      if (testedPlace >= place) {
        return [`"${item.text}" depends on "${name}", which comes after it, so it can never be asked.`]
      }
      return [...(test.is ?? []), ...(test.isNot ?? [])]
        .filter((answer) => fieldOf(findAnswer(tested.answers, answer, tested.more), 'id') !== answer)
        .map((answer) => `"${item.text}" waits for an answer "${answer}" that "${tested.text}" does not have.`)
    }),
  )
}
