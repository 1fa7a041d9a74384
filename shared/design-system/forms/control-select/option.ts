import { foldAccents } from '@quendal/kit/fold-accents'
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

/** The options that match the query, those first that have it as a keyword. */
export function searchedOptions(options: readonly SelectOption[], query: string): readonly SelectOption[] {
  const sought = normalized(query)
  if (!sought) return options
  const { keyword = [], text = [] } = Object.groupBy(options, ({ label, hint, group, value, keywords = [] }) => {
    const words = keywords.map(normalized)
    if (words.includes(sought)) return 'keyword'
    const texts = [label, hint, group, value].filter((part) => typeof part === 'string')
    return [...words, ...texts.map(normalized)].some((part) => part.includes(sought)) ? 'text' : 'none'
  })
  return [...keyword, ...text]
}
