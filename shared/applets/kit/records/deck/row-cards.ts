// The rows of a source as cards.
import type { DataPortRow, ListOptions } from '@quendal/data/entity'
import { spreadChoices } from '@quendal/design-system/deck-rules/choices'
import { checkShowIf, readShowIf } from '@quendal/design-system/deck-rules/conditions'
import type { Choice, PartMark, Proposal, ShowIf } from '@quendal/design-system/deck-rules/records'
import { sortRows } from '@quendal/design-system/rows/sort-rows'
import { ownValue } from '@quendal/kit/own-value'
import { parseJson } from '@quendal/kit/parse-json'
import { isFiniteNumber, isRecord, textOf } from '@quendal/kit/unknown-value'
import type { AppletColumn } from '../../../contract'
import { valueText } from '../value-text'
import { answerIdOf, type RowDeckConfig } from './deck-config'

export interface RowCard extends Proposal {
  readonly row: DataPortRow
}

/** A configuration with its answers read, and the columns that it names. */
export interface DeckRulesOfRows extends Omit<RowDeckConfig, 'answers'> {
  readonly answers: readonly Choice[]
  readonly columns: readonly AppletColumn[]
}

export const fieldIn = (row: DataPortRow, key: string | undefined) => (key ? ownValue(row, key) : undefined)

export const columnNamed = (rules: DeckRulesOfRows, key: string | undefined) =>
  rules.columns.find((column) => column.key === key)

/** What people read in the field. */
export const textIn = (row: DataPortRow, key: string | undefined, rules: DeckRulesOfRows): string =>
  valueText(fieldIn(row, key), columnNamed(rules, key))

/** A value that a text column holds as JSON. */
const structured = (value: unknown): unknown => (typeof value === 'string' ? parseJson(value) : value)

/** Sorted by the first column; the others decide between equal rows. */
export const sortedRows = (rows: readonly DataPortRow[], sort: ListOptions['sort'] = []): readonly DataPortRow[] =>
  sort.reduceRight(
    (sorted, { column, direction = 'asc' }) => sortRows(sorted, (row) => ownValue(row, column), direction),
    rows,
  )

export function readMarkedParts(value: unknown): PartMark[] {
  const parts = structured(value)
  const textOrNull = (text: unknown) => (typeof text === 'string' ? text : null)
  return (Array.isArray(parts) ? parts : []).flatMap((part) => {
    if (!isRecord(part)) return []
    const { start, end, categories, suggested, answer } = part
    if (!isFiniteNumber(start) || !isFiniteNumber(end)) return []
    const names = (Array.isArray(categories) ? categories : []).filter((name) => typeof name === 'string')
    return { start, end, categories: names, suggested: textOrNull(suggested), answer: textOrNull(answer) }
  })
}

const plain = (text: string) => text.trim().toLowerCase()

/** What an author wrote about when the card is asked. */
export const writtenLogic = (row: DataPortRow, { showIf }: Pick<RowDeckConfig, 'showIf'>): unknown =>
  structured(fieldIn(row, showIf)) ?? null

/** When each card is asked, by row. Authors name other cards by their ids, their numbers or their texts. */
export function cardConditions(rows: readonly DataPortRow[], rules: DeckRulesOfRows): ReadonlyMap<string, ShowIf> {
  const written = rows.flatMap((row) => {
    const logic = writtenLogic(row, rules)
    return logic === null ? [] : [[row._id, logic] as const]
  })
  if (written.length === 0) return new Map()
  const ids = new Set(rows.map(({ _id }) => _id))
  const idOfText = new Map(rows.toReversed().map((row) => [plain(textIn(row, rules.text, rules)), row._id]))
  const resolver = {
    ref(item: unknown): string {
      const text = textOf(item)
      if (ids.has(text)) return text
      const counted = Number.isInteger(Number(text)) ? rows[Number(text) - 1]?._id : undefined
      return counted ?? idOfText.get(plain(text)) ?? text
    },
    answer: (_item: string, answer: unknown) => answerIdOf(answer, rules),
  }
  return new Map(
    written.flatMap(([id, logic]) => {
      const condition = readShowIf(logic, resolver)
      return condition ? [[id, condition] as const] : []
    }),
  )
}

function cardsIn(condition: ShowIf): readonly string[] {
  if ('item' in condition) return [condition.item]
  if ('not' in condition) return cardsIn(condition.not)
  return ('all' in condition ? condition.all : condition.any).flatMap(cardsIn)
}

/** A card that waits for the answers of others comes after them. */
export function inAskingOrder(
  rows: readonly DataPortRow[],
  conditions: ReadonlyMap<string, ShowIf>,
): readonly DataPortRow[] {
  if (conditions.size === 0) return rows
  const byId = new Map(rows.map((row) => [row._id, row]))
  const placed = new Set<DataPortRow>()
  const begun = new Set<DataPortRow>()
  function place(row: DataPortRow): void {
    // Cards that wait for each other stay as they are.
    if (begun.has(row)) return
    begun.add(row)
    const condition = conditions.get(row._id)
    for (const id of condition ? cardsIn(condition) : []) {
      const other = byId.get(id)
      if (other) place(other)
    }
    placed.add(row)
  }
  for (const row of rows) place(row)
  return [...placed]
}

export function rowCard(row: DataPortRow, rules: DeckRulesOfRows, showIf?: ShowIf): RowCard {
  const text = (key: string | undefined) => textIn(row, key, rules)
  const [tag, group, reason] = [rules.tag, rules.group, rules.reason].map(text)
  const suggested = fieldIn(row, rules.suggested)
  const fields = (rules.fields ?? []).flatMap((key) => {
    const value = text(key)
    return value ? [{ label: columnNamed(rules, key)?.label ?? key, value }] : []
  })
  return {
    id: row._id,
    row,
    title: text(rules.kicker),
    // A card without any text would not be dealt.
    value: text(rules.text) || ' ',
    ...(tag && { tag }),
    ...((suggested || reason) && {
      recommendation: { answer: answerIdOf(suggested, rules) ?? '', ...(reason && { reason }) },
    }),
    ...(fields.length > 0 && { fields }),
    ...(group && { group }),
    ...(showIf && { showIf }),
  }
}

/** What is wrong with the conditions of the cards, for their author. */
export function logicProblems(
  rows: readonly DataPortRow[],
  rules: DeckRulesOfRows,
  conditions: ReadonlyMap<string, ShowIf>,
): readonly string[] {
  if (conditions.size === 0) return []
  const { edges: answers, more } = spreadChoices(rules.answers)
  return checkShowIf(
    rows.map((row) => {
      const showIf = conditions.get(row._id)
      return { id: row._id, text: textIn(row, rules.text, rules), answers, more, ...(showIf && { showIf }) }
    }),
  )
}
