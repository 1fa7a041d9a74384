// The words that are marked, and what they are filed under. It draws nothing.

import { answerRecordOf } from '@quendal/design-system/deck-rules/answers'
import { markAnswer, wordsOf } from '@quendal/design-system/deck-rules/marks'
import type { PartMark } from '@quendal/design-system/deck-rules/records'
import { useState } from 'react'
import { chipRows, type NewCategory } from './category-rows'
import type { PartScreenProps } from './props'
import { phraseOf, type WordRange } from './word-selection'

/**
 * Order counts: switching Bill off and on turns Bill, Note into Note, Bill, which is a change.
 */
const sameList = (one: readonly string[], other: readonly string[]) =>
  one.length === other.length && one.every((value, at) => value === other[at])

export function usePart({ item, parts, state, rules, initial, ...props }: PartScreenProps) {
  // A press inside a part opens all of it: with a part from 2 to 5, a start of 4 gives 2 to 5.
  const opened = parts.find(({ start, end }) => initial.start >= start && initial.start <= end)
  const [range, setRange] = useState<WordRange>(opened ?? initial)
  const [chosen, setChosen] = useState<readonly string[]>(opened?.categories ?? [])
  const [added, setAdded] = useState<readonly NewCategory[]>([])
  /** A new category, which is answered before the words go on. */
  const [asks, setAsks] = useState<NewCategory | null>(null)

  // Both ends must match, unlike the search for the opened part.
  const partAt = ({ start, end }: WordRange) => parts.find((part) => part.start === start && part.end === end)
  const existing = partAt(range)
  // Made anew at each render. Moving an end by one word drops the suggestion and the answer of the
  // part, while the chosen categories stay.
  const mark: PartMark = {
    ...range,
    categories: chosen,
    suggested: existing?.suggested ?? null,
    answer: existing?.answer ?? null,
  }
  const words = wordsOf(item.text)
  const applies = answerRecordOf(rules, item, markAnswer(mark, state))
  const rows = chipRows(props.rows, props.categories, added)

  return {
    words,
    range,
    mark,
    chosen,
    rows,
    asks,
    // Only the question ends; the category stays added and chosen.
    endAsking: () => setAsks(null),
    /** The answer that the words have already. */
    applies,
    phrase: asks?.name ?? phraseOf(words, range),
    nowLine: existing && [applies?.label, ...existing.categories].filter(Boolean).join(' · '),
    isChanged: existing ? !sameList(existing.categories, chosen) : chosen.length > 0,
    // Choices carry over to a new range, unless that range is a part with categories of its own.
    select(next: WordRange): void {
      setRange(next)
      // Looks up the next range, because the state still holds the old one until the next render.
      const same = partAt(next)
      if (same) setChosen(same.categories)
    },
    toggle: (name: string) =>
      setChosen(chosen.includes(name) ? chosen.filter((other) => other !== name) : [...chosen, name]),
    // A name that some row has already gets no second chip, but it is still chosen.
    addCategory(category: NewCategory): void {
      const { name } = category
      if (!rows.some(({ categories }) => categories.includes(name))) setAdded([...added, category])
      if (!chosen.includes(name)) setChosen([...chosen, name])
      // An answered category raises no question; a missing entry and a null answer both do.
      if (state.categories[name]?.answer == null) setAsks(category)
    },
  }
}

export type Part = ReturnType<typeof usePart>
