import { foldAccents } from '@quendal/kit/fold-accents'
import { valueToSearch } from '@quendal/kit/format'
import type { ReactNode } from 'react'

export interface SelectOption {
  readonly value: string
  readonly label: string
  /** A short text after the label. */
  readonly hint?: string
  /** A small text at the row's end, which is not searched. */
  readonly meta?: string
  /** The heading above the option. */
  readonly group?: string
  readonly icon?: ReactNode
  readonly disabled?: boolean
  /** More words that find it; one that is the whole query comes first. */
  readonly keywords?: readonly string[]
}

const normalized = (text: string): string =>
  foldAccents(text)
    .replaceAll(/[_\s]+/g, ' ')
    .trim()

/** Enter takes the first match: for "1" that is "1", and neither "10" nor "2.1". */
export function nearestFirst<Option>(
  options: readonly Option[],
  sought: string,
  nameOf: (option: Option) => string,
): readonly Option[] {
  const {
    whole = [],
    start = [],
    part = [],
  } = Object.groupBy(options, (option) => {
    const name = nameOf(option)
    if (name === sought) return 'whole'
    return name.startsWith(sought) ? 'start' : 'part'
  })
  return [...whole, ...start, ...part]
}

/** The options that match the query, those first that are called so or have it as a keyword. */
export function searchedOptions(options: readonly SelectOption[], query: string): readonly SelectOption[] {
  const sought = normalized(query)
  if (!sought) return options
  const { whole = [], part = [] } = Object.groupBy(options, ({ label, hint, group, value, keywords = [] }) => {
    const [names, texts] = [
      [label, ...keywords],
      [hint, group, valueToSearch(value)],
    ].map((words) => words.filter((word) => typeof word === 'string').map(normalized))
    if (names?.includes(sought)) return 'whole'
    return [names, texts].flat().some((text) => text?.includes(sought)) ? 'part' : 'none'
  })
  return [...whole, ...part]
}
