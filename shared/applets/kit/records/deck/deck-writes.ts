// Writes what people do in a deck into the rows that its cards are made of.
import type { DataPortRow } from '@quendal/data/entity'
import type { DeckCategory, PartMark } from '@quendal/design-system/deck-rules/records'
import { stableJson } from '@quendal/kit/stable-json'
import type { RowWrites } from '../../rows/use-row-writes'
import { valueText } from '../value-text'
import { answerIdOf, storedAnswer } from './deck-config'
import { columnNamed, type DeckRulesOfRows, fieldIn, textIn, writtenLogic } from './row-cards'

/** What the writes need to know at the time when their turn comes. */
interface DeckTables {
  readonly rules: DeckRulesOfRows
  readonly rows: readonly DataPortRow[]
  readonly writes: RowWrites
  readonly categoryRows: readonly DataPortRow[]
  readonly categoryWrites: RowWrites
}

/** A card, and when it is to be asked. */
interface CardLogic {
  readonly id: string
  readonly showIf?: unknown
}

export const isPicked = (value: unknown): boolean => value === true || /^(?:true|yes|1)$/i.test(String(value ?? ''))

export function createDeckWrites(tables: () => DeckTables) {
  /** What stood in the fields that have been answered here, and was no answer: "Open" before "Packed". */
  const replaced = new Map<string, unknown>()
  /** The ids of new categories, which the list doesn't show yet. */
  const newCategories = new Map<string, string>()
  let last: Promise<unknown> = Promise.resolve()

  /** Runs the writes one after the other, so that an earlier answer to a card never replaces a later one. */
  function inTurn<Result>(work: () => Promise<Result>): Promise<Result> {
    const result = last.then(work)
    last = result.catch(() => {})
    return result
  }

  function structured(key: string, value: unknown): unknown {
    return columnNamed(tables().rules, key)?.type === 'json' || value === null ? value : JSON.stringify(value)
  }

  const set = (id: string, key: string, value: unknown) => inTurn(() => tables().writes.update(id, { [key]: value }))

  return {
    answer: (id: string, answer: string | null) =>
      inTurn(() => {
        const { rules, rows, writes } = tables()
        const row = rows.find(({ _id }) => _id === id)
        const held = row && fieldIn(row, rules.answer)
        // A list of open orders no longer has the one that was just answered.
        if (row && answer !== null && answerIdOf(held, rules) === null) replaced.set(id, held)
        const value = answer === null ? (replaced.get(id) ?? null) : storedAnswer(answer, rules)
        return writes.update(id, { [rules.answer]: value })
      }),

    pick: (group: string, id: string | null) =>
      inTurn(async () => {
        const { rules, rows, writes } = tables()
        const { pick: field, group: groupField } = rules
        if (!field) return
        const members = rows.filter((row) => textIn(row, groupField, rules) === group)
        // The chosen one first: a break in between leaves two picked rather than none.
        for (const row of members.toSorted((one, other) => Number(other._id === id) - Number(one._id === id))) {
          const isChosen = row._id === id
          if (isPicked(fieldIn(row, field)) !== isChosen) await writes.update(row._id, { [field]: isChosen })
        }
      }),

    async mark(id: string, parts: readonly PartMark[]) {
      const { parts: field } = tables().rules
      if (field) await set(id, field, structured(field, parts))
    },

    category: (name: string, category: DeckCategory | null) =>
      inTurn(async () => {
        const { rules, categoryRows, categoryWrites } = tables()
        const table = rules.categoryTable
        if (!table) return
        const id =
          newCategories.get(name) ?? categoryRows.find((row) => valueText(fieldIn(row, table.name)) === name)?._id
        if (!category) {
          if (id) await categoryWrites.archive(id)
          newCategories.delete(name)
          return
        }
        const answer = storedAnswer(category.answer, rules)
        if (id) await categoryWrites.update(id, { [table.answer]: answer })
        else {
          const { data } = await categoryWrites.create({ [table.name]: name, [table.answer]: answer })
          newCategories.set(name, data._id)
        }
      }),

    saveLogic: (cards: readonly CardLogic[]) =>
      inTurn(async () => {
        const { rules, rows, writes } = tables()
        const { showIf: field } = rules
        if (!field) throw new Error('This table has no field for when a card is asked.')
        for (const { id, showIf = null } of cards) {
          const row = rows.find(({ _id }) => _id === id)
          if (!row || stableJson(writtenLogic(row, rules)) === stableJson(showIf)) continue
          await writes.update(id, { [field]: structured(field, showIf) })
        }
      }),
  }
}
