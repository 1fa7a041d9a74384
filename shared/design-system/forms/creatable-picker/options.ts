import { byWord, ofWord } from '@quendal/kit/any-case'
import { foldAccents } from '@quendal/kit/fold-accents'
import type { ReactNode } from 'react'

export interface PickerOption {
  readonly value: string
  /** The text that is shown and searched. */
  readonly label: string
  /** The heading above this option and its neighbours of the same group. */
  readonly group?: string | null
  /** More text by which it is found. */
  readonly keywords?: string | null
  readonly hint?: string | null
  /** Drawn in place of the label. */
  readonly render?: ReactNode
}

export interface OptionGroup {
  readonly heading: string | undefined
  readonly options: readonly PickerOption[]
}

/** Neighbours of one group stand together. A group that comes back later gets its heading again. */
export function groupOptions(options: readonly PickerOption[]): OptionGroup[] {
  const groups: { heading: string | undefined; options: PickerOption[] }[] = []
  for (const option of options) {
    const heading = option.group || undefined
    const last = groups.at(-1)
    if (last && last.heading === heading) last.options.push(option)
    else groups.push({ heading, options: [option] })
  }
  return groups
}

/** "a category", "an area". */
export const withArticle = (noun: string): string => `${/^\s*[aeiou]/i.test(noun) ? 'an' : 'a'} ${noun}`

/** In any letter case. With other accents it is another name: in Vietnamese, "Thành" is not "Thanh". */
export const namesOption = (options: readonly PickerOption[], name: string): boolean =>
  ofWord(byWord(options.map(({ label }) => [label, true])), name) ?? false

export type MatchKey = (text: string) => string | null | undefined

/** How well an option matches, for a command list: 1 or, out of sight, 0. */
export function rankOption(
  label: string,
  search: string,
  keywords: readonly string[] = [],
  matchKey?: MatchKey,
): 0 | 1 {
  const text = foldAccents([label, ...keywords].join(' '))
  if (text.includes(foldAccents(search))) return 1
  const [wanted, own] = [matchKey?.(search), matchKey?.(label)]
  return wanted && own && (own.includes(wanted) || wanted.includes(own)) ? 1 : 0
}
