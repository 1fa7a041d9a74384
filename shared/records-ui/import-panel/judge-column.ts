// What the store would do with the cells of one column.
import { distinctWords } from '@quendal/kit/any-case'
import { ROWS_READ_PER_STEP, runAtOnce, runInSlices, type Steps } from '@quendal/kit/run-in-slices'
import type { TableField } from '@quendal/records'
import { KERNEL_TABLE_IDS, predictedRefusals } from '@quendal/records'
import type { FieldOption } from '@quendal/records/client/tables/fields'
import { fieldKind } from '@quendal/records/field-kinds'
import {
  type ChoiceIndex,
  type ColumnSpelling,
  choiceIndexOf,
  decimalSignOfAnswer,
  NUMBER_KINDS,
  type RelationNameIndex,
  readDatesInRows,
  type TypedValue,
  valueFromTypedText,
} from '../typed-values'
import type { ImportRow, Mapping } from './plan'

export interface CellRefusal {
  readonly header: string
  /** The row's place among the rows to import, counted from 1. */
  readonly line: number
  readonly raw: string
  readonly why: string
}

export interface ColumnVerdict {
  readonly header: string
  readonly field: TableField
  /** How many cells were looked at. */
  readonly judged: number
  readonly refusals: readonly CellRefusal[]
  /** The field's choices, as far as they have been read. */
  readonly choices?: readonly string[]
  /** Words that are no choice of the field yet. */
  readonly newChoices: readonly string[]
  /** Its cells are still being looked at. */
  readonly isPending?: boolean
}

/** What a field is compared with, where that has been read. */
interface FieldIndexes {
  readonly options?: ChoiceIndex | undefined
  readonly names?: RelationNameIndex | undefined
}

export const choiceIndexFrom = (options: readonly FieldOption[]): ChoiceIndex => {
  const live = options.filter((option) => !option.deleted_at && !option.metadata?.retired)
  return (
    choiceIndexOf({ public_choices: live.map(({ id, label }) => ({ key: id, label })) }) ?? {
      byWord: new Map(),
      labels: [],
    }
  )
}

export const isChoiceField = (field: TableField): boolean => ['select', 'multi_select'].includes(fieldKind(field))

export const isLinkField = (field: TableField): boolean =>
  fieldKind(field) === 'relation' && Boolean(field.relation_target)

/** Fields of files and people say that they are such, and not that they link records. */
const KERNEL = { file: KERNEL_TABLE_IDS.File, person: KERNEL_TABLE_IDS.Person }

/** How the cells are written that go into the field. */
export function spellingFor(field: TableField, header: string, rows: readonly ImportRow[]): ColumnSpelling {
  const kind = fieldKind(field)
  const cells = rows.map((row) => row[header] ?? '')
  if (kind === 'datetime') return { locale: readDatesInRows(rows, header).locale }
  return NUMBER_KINDS.includes(kind) ? { decimalSign: decimalSignOfAnswer(cells, rows) } : {}
}

/** The verdict on one cell for one field. */
export const judgeImportValue = (
  field: TableField,
  text: string,
  { options, names }: FieldIndexes = {},
  spelling: ColumnSpelling = {},
): TypedValue =>
  valueFromTypedText(field, text, {
    kernel: KERNEL,
    ...(options && { options }),
    ...(names && { relationNames: names }),
    ...spelling,
  })

function reasonAgainst(field: TableField, { value, refusal, unmatched, unmatchedNames, ambiguousNames }: TypedValue) {
  // New choices, and names without exactly one record, are listed apart from the refusals.
  if (unmatched?.length || unmatchedNames?.length || ambiguousNames?.length) return undefined
  if (refusal !== undefined || value === undefined) return refusal
  return predictedRefusals([field], { [field.key]: value })[0]?.message
}

const nothingOf = (header: string, field: TableField): ColumnVerdict => ({
  header,
  field,
  judged: 0,
  refusals: [],
  newChoices: [],
})

export const judgeColumn = (...given: Parameters<typeof judgeInSteps>): ColumnVerdict =>
  runAtOnce(judgeInSteps(...given))

export function* judgeInSteps(
  header: string,
  field: TableField,
  rows: readonly ImportRow[],
  indexes: FieldIndexes = {},
): Steps<ColumnVerdict> {
  const isUnread = (isChoiceField(field) && !indexes.options) || (isLinkField(field) && !indexes.names)
  const nothing = nothingOf(header, field)
  if (isUnread) return nothing
  const spelling = spellingFor(field, header, rows)

  const known = new Map<string, TypedValue & { readonly why?: string | undefined }>()
  const verdictOn = (text: string) => {
    const before = known.get(text)
    if (before) return before
    const verdict = judgeImportValue(field, text, indexes, spelling)
    const after = { ...verdict, why: reasonAgainst(field, verdict) }
    known.set(text, after)
    return after
  }

  let judged = 0
  const refusals: CellRefusal[] = []
  const words: string[] = []
  for (const [index, row] of rows.entries()) {
    if (index % ROWS_READ_PER_STEP === 0) yield
    const raw = (row[header] ?? '').trim()
    if (!raw) continue
    judged++
    const { why, unmatched = [] } = verdictOn(raw)
    if (why) refusals.push({ header, line: index + 1, raw, why })
    words.push(...unmatched)
  }
  const { options } = indexes
  return {
    ...nothing,
    judged,
    refusals,
    newChoices: [...distinctWords(words)],
    ...(options && { choices: options.labels }),
  }
}

export interface RuleRefusal extends CellRefusal {
  readonly judged: number
  readonly field: TableField
}

/** The cells that the fields' rules would refuse. */
export function ruleRefusals(
  fields: readonly TableField[],
  rows: readonly ImportRow[],
  mapping: Mapping,
  options: ReadonlyMap<string, ChoiceIndex>,
  names: ReadonlyMap<string, RelationNameIndex>,
): RuleRefusal[] {
  return Object.entries(mapping).flatMap(([header, key]) => {
    const field = fields.find((one) => one.key === key)
    if (!field) return []
    const { judged, refusals } = judgeColumn(header, field, rows, {
      options: options.get(key),
      names: names.get(header),
    })
    return refusals.map((refusal) => ({ ...refusal, judged, field }))
  })
}

/** More rows than these are judged in slices. Fewer take no time, and their notes stand there from the first draw. */
const ROWS_AT_ONCE = 1000

type Asked = readonly [header: string, field: TableField, rows: readonly ImportRow[], indexes: FieldIndexes]

const isSame = ([, field, rows, one]: Asked, [, otherField, otherRows, other]: Asked) =>
  field === otherField && rows === otherRows && one.options === other.options && one.names === other.names

/** Judges a column again only when its field, its rows or what they are compared with has changed. */
export class ColumnVerdicts {
  readonly #known = new Map<string, { readonly of: Asked; readonly verdict: ColumnVerdict }>()
  readonly #waiting = new Map<string, Asked>()
  #isJudging = false

  /** The verdict on many rows comes with `judgeWaiting`. */
  of(...asked: Asked): ColumnVerdict {
    const [header, field, rows] = asked
    const known = this.#known.get(header)
    if (known && isSame(known.of, asked)) return known.verdict
    if (rows.length > ROWS_AT_ONCE) {
      const waiting = this.#waiting.get(header)
      if (!waiting || !isSame(waiting, asked)) this.#waiting.set(header, asked)
      return { ...nothingOf(header, field), isPending: true }
    }
    const verdict = judgeColumn(...asked)
    this.#known.set(header, { of: asked, verdict })
    return verdict
  }

  /** Judges one column after the other, and lets the page answer presses meanwhile. */
  async judgeWaiting(onJudged: () => void): Promise<void> {
    if (this.#isJudging) return
    this.#isJudging = true
    try {
      for (;;) {
        const [asked] = this.#waiting.values()
        if (!asked) return
        const [header] = asked
        const verdict = await runInSlices(judgeInSteps(...asked))
        this.#known.set(header, { of: asked, verdict })
        // Meanwhile the column may have been sent elsewhere.
        if (this.#waiting.get(header) === asked) this.#waiting.delete(header)
        onJudged()
      }
    } finally {
      this.#isJudging = false
    }
  }
}
