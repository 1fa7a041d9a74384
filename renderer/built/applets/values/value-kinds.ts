// The kinds that a page value can be read as, and what can be read as what.
import { kindAddressProblem, recordRelationAddress } from '@quendal/content-ir/addresses'
import { fieldOf, isFiniteNumber, isRecord, textFieldOf } from '@quendal/kit/unknown-value'

export const PAGE_VALUE_KINDS = ['text', 'number', 'date', 'record', 'file', 'shape'] as const
export type PageValueKind = (typeof PAGE_VALUE_KINDS)[number]

export const isPageValueKind = (kind: unknown): kind is PageValueKind => PAGE_VALUE_KINDS.some((one) => one === kind)

const DATE = /^\d{4}-\d{2}-\d{2}(?:T.+)?$/

const isTextOrAbsent = (value: unknown) => value === undefined || value === null || typeof value === 'string'
const hasTexts = (value: unknown, ...names: readonly string[]) =>
  isRecord(value) && names.every((name) => textFieldOf(value, name) !== '') && isTextOrAbsent(value.label)

/** A record is `{token, id, label?}`, a file `{file_id, label?}`, and a shape is a kind's address. */
const IS_WELL_FORMED: Readonly<Record<PageValueKind, (value: unknown) => boolean>> = {
  text: (value) => typeof value === 'string',
  number: isFiniteNumber,
  date: (value) => typeof value === 'string' && DATE.test(value) && !Number.isNaN(Date.parse(value)),
  record: (value) => hasTexts(value, 'token', 'id'),
  file: (value) => hasTexts(value, 'file_id'),
  shape: (value) => kindAddressProblem(value) === null,
}

export const isWellFormed = (value: unknown, kind: PageValueKind): boolean => IS_WELL_FORMED[kind](value)

/** Nothing for a value of no kind. Some texts are dates too: then the kind that is asked for counts. */
export function kindOfPageValue(value: unknown, asked?: PageValueKind): PageValueKind | undefined {
  if (asked && isWellFormed(value, asked)) return asked
  return PAGE_VALUE_KINDS.find((kind) => isWellFormed(value, kind))
}

const labelOf = (value: unknown) => {
  const label = fieldOf(value, 'label')
  return typeof label === 'string' ? label : undefined
}

type Convert = (value: unknown) => unknown

/** Only a record of the store has a shape that can be drawn by its address. */
function shapeOfRecord(value: unknown): unknown {
  if (fieldOf(value, 'token') !== 'record') return undefined
  const shape = recordRelationAddress(textFieldOf(value, 'id'))
  return isWellFormed(shape, 'shape') ? shape : undefined
}

const CONVERSIONS: Readonly<Partial<Record<PageValueKind, Readonly<Partial<Record<PageValueKind, Convert>>>>>> = {
  record: {
    text: labelOf,
    file: (value) =>
      fieldOf(value, 'token') === 'file'
        ? { file_id: textFieldOf(value, 'id'), label: labelOf(value) ?? 'File' }
        : undefined,
    shape: shapeOfRecord,
  },
  file: {
    text: labelOf,
    record: (value) => ({ token: 'file', id: textFieldOf(value, 'file_id'), label: labelOf(value) ?? 'File' }),
  },
  shape: { text: labelOf },
}

/** The value as one of another kind; nothing when it cannot be read so. */
export function convertPageValue(value: unknown, from: PageValueKind, to: PageValueKind): unknown {
  if (value === undefined || value === null || !isWellFormed(value, from)) return undefined
  return from === to ? value : CONVERSIONS[from]?.[to]?.(value)
}
