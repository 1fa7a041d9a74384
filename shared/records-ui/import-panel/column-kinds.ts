import { isNumbering } from '@quendal/design-system/written-dates'
import { distinctWords } from '@quendal/kit/any-case'
import { currencyOfColumn } from '@quendal/kit/written-number'
import { COLUMN_KINDS, type ColumnKind, fieldTypeEntry } from '@quendal/records/field-kinds'
import {
  areCodes,
  guessColumnType,
  isEmailAddress,
  isPhoneNumber,
  isWebAddress,
  keepsItsDigits,
  readsAsLongText,
} from '../table-candidates'
import { NUMBER_KINDS, splitChoiceList } from '../typed-values'
import type { PlanColumn } from './plan'

export type NewKind = ColumnKind | 'date'

/** What a column can become as a new field. People choose here whether dates have a time. */
export const NEW_KINDS: readonly NewKind[] = COLUMN_KINDS.flatMap((kind) =>
  kind === 'datetime' ? (['date', kind] as const) : [kind],
)

const OWN_LABELS: Readonly<Record<string, string>> = { date: 'Date', datetime: 'Date and time', boolean: 'Yes / no' }

export const kindLabel = (type: string): string =>
  (Object.hasOwn(OWN_LABELS, type) ? OWN_LABELS[type] : undefined) ?? fieldTypeEntry(type)?.label ?? 'Text'

const SAME_KINDS: ReadonlyMap<string, NewKind> = new Map([
  ['string', 'text'],
  ['integer', 'number'],
  ['range', 'number'],
  ['boolean', 'checkbox'],
  ['list', 'select'],
])

export const kindOfPlanType = (type: string): NewKind | undefined =>
  NEW_KINDS.find((kind) => kind === type) ?? SAME_KINDS.get(type)

const LOOKS = [
  ['email', isEmailAddress],
  ['url', isWebAddress],
  ['phone', (text: string) => isPhoneNumber(text) && /[()\s.+-]/.test(text)],
] as const

function textKind(values: readonly string[]): NewKind {
  const fits = (look: (text: string) => boolean) => {
    const count = values.filter(look).length
    return count >= 2 && count >= 0.6 * values.length
  }
  return LOOKS.find(([, look]) => fits(look))?.[0] ?? (values.some(readsAsLongText) ? 'long_text' : 'text')
}

/** The kind that suits the column's values best. `holdsMany`: combined rows hold several of them in a cell. */
export function guessedKind(
  { type, header }: PlanColumn,
  values: readonly string[],
  holdsMany: boolean,
): NewKind | undefined {
  const kind = kindOfPlanType(type)
  // "100; 250" is no number, and no choice.
  if (holdsMany) return kind === 'long_text' ? kind : 'text'
  switch (kind) {
    case 'text': {
      // The store may know one order of day and month only, and numbers only as they are written in English.
      const guess = guessColumnType(values, header)
      if (guess.type === 'datetime') return guess.kind ?? 'date'
      return NUMBER_KINDS.includes(guess.type) ? guess.type : textKind(values)
    }
    case 'number':
      // The store may take "+49 30 123456" for a number, with blanks between thousands.
      if (guessColumnType(values).type === 'phone') return 'phone'
      return values.every(keepsItsDigits) && !areCodes(values) ? kind : 'text'
    case 'date':
    case 'datetime': {
      if (isNumbering(header)) return 'text'
      const guess = guessColumnType(values)
      return guess.type === 'datetime' ? (guess.kind ?? kind) : kind
    }
    case 'select':
      return values.some(readsAsLongText) ? 'long_text' : kind
    default:
      return kind
  }
}

/** The currency of a column that becomes a field of money. */
export const newCurrencyOf = ({ unit }: PlanColumn, values: readonly string[]): string | undefined =>
  unit ?? currencyOfColumn(values)

/** What the kind adds to a new field's declaration. */
export function kindSpec(
  kind: NewKind,
  column: PlanColumn,
  values: readonly string[],
): Readonly<Record<string, unknown>> {
  switch (kind) {
    case 'date':
    case 'datetime':
      return { type: 'datetime', kind }
    case 'currency': {
      const unit = newCurrencyOf(column, values)
      return { type: kind, ...(unit && { unit }) }
    }
    case 'select':
    case 'multi_select':
      return { type: kind, options: choicesOf(kind, values) }
    case 'text':
    case 'long_text':
    case 'number':
    case 'percent':
    case 'checkbox':
    case 'email':
    case 'url':
    case 'phone':
      return { type: kind }
  }
}

/** The choices of a new field for these values. */
export const choicesOf = (kind: 'select' | 'multi_select', values: readonly string[]): string[] => [
  ...distinctWords(values.flatMap((value) => (kind === 'select' ? value.trim() || [] : splitChoiceList(value)))),
]

const COMPARED = [
  ['number', 'currency', 'percent', 'range', 'integer'],
  ['date', 'datetime'],
  ['checkbox', 'boolean'],
  ['email'],
  ['url'],
]

/** Values of the first kind make no sense in a field of the second one. */
export function doKindsClash(type: string, fieldKind: string): boolean {
  const home = COMPARED.find((kinds) => kinds.includes(fieldKind))
  const own = COMPARED.find((kinds) => kinds.includes(type))
  return home !== undefined && own !== home
}
