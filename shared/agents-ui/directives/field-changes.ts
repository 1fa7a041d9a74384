import type { DirectiveItem } from '@quendal/content-ir/directives'
import { humanizeLabel } from '@quendal/kit/format'
import { sameValue } from '@quendal/kit/same-value'
import { textOf } from '@quendal/kit/unknown-value'
import { shortened } from '@quendal/kit/whole-characters'
import { readableJson } from '@quendal/rich-content/json-text/readable-json'
import { KIND_KEY } from '@quendal/rich-content/kind-key'

const VALUE_MAX_CHARS = 280

interface FieldDisplay {
  readonly value: string
  /** The whole text, where `value` is cut or only counts. */
  readonly full: string
  /** The value empties the field. */
  readonly clears: boolean
}

export interface FieldChange extends FieldDisplay {
  readonly key: string
  readonly label: string
  /** Only when the record's earlier values are known. */
  readonly before?: FieldDisplay
  readonly same?: boolean
}

type ValueWord = (text: string) => string | null | undefined

const EMPTY: FieldDisplay = { value: 'None', full: 'None', clears: true }

const whole = (text: string): FieldDisplay => ({ value: text, full: text, clears: false })

const counted = (count: number, one: string, many: string, full: string): FieldDisplay =>
  count === 0 ? EMPTY : { value: `${count} ${count === 1 ? one : many}`, full, clears: false }

export function fieldDisplay(value: unknown, wordOf?: ValueWord): FieldDisplay {
  if (value == null) return EMPTY
  if (Array.isArray(value)) return counted(value.length, 'entry', 'entries', readableJson(value))
  if (typeof value === 'object') return counted(Object.keys(value).length, 'field', 'fields', readableJson(value))
  if (typeof value !== 'string') return whole(textOf(value))

  const full = value.trim()
  if (!full) return EMPTY
  const word = wordOf?.(full)
  if (word) return whole(word)
  const line = full.replace(/\s+/g, ' ')
  return {
    value: shortened(line, VALUE_MAX_CHARS),
    full,
    clears: false,
  }
}

interface FieldChangeOptions {
  /** The record's values before the change. */
  readonly before?: Readonly<Record<string, unknown>> | null
  readonly titleColumn?: string | null
  valueLabel?(field: string, value: string): string | null | undefined
}

export function fieldChanges(
  item: DirectiveItem,
  { before, titleColumn, valueLabel }: FieldChangeOptions = {},
): FieldChange[] {
  return Object.entries(item).flatMap(([key, value]): FieldChange[] => {
    if (key === KIND_KEY || key === 'id') return []
    const isTitle = key === titleColumn
    const wordOf = isTitle || !valueLabel ? undefined : (text: string) => valueLabel(key, text)
    const earlier = before && Object.hasOwn(before, key) ? before[key] : undefined
    const isKnown = before != null && Object.hasOwn(before, key)
    return [
      {
        key,
        label: isTitle ? 'Title' : humanizeLabel(key) || key,
        ...fieldDisplay(value, wordOf),
        ...(isKnown && { before: fieldDisplay(earlier, wordOf), same: sameValue(earlier, value) }),
      },
    ]
  })
}

export const changesNothing = (changes: readonly FieldChange[]): boolean => changes.every(({ same }) => same === true)
