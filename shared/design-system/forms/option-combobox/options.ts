import { nearestFirst } from '@quendal/design-system/control-select/option'
import { foldAccents } from '@quendal/kit/fold-accents'
import { valueToSearch } from '@quendal/kit/format'

export interface OptionGroup {
  readonly heading?: string
  readonly options: readonly string[]
  /** Begins folded behind one row, unless it holds the chosen option. */
  readonly collapsed?: boolean
}

/** What an option shows, and by which words it is found. */
export interface OptionTexts {
  getLabel?(option: string): string
  /** Stands after the label. */
  getHint?(option: string): string | undefined
  /** A second line. */
  getDetail?(option: string): string | undefined
  /** Further words that the search finds. */
  getKeywords?(option: string): readonly string[] | undefined
}

const matches = (option: string, wanted: string, texts: OptionTexts): boolean =>
  [
    valueToSearch(option),
    texts.getLabel?.(option),
    texts.getHint?.(option),
    texts.getDetail?.(option),
    ...(texts.getKeywords?.(option) ?? []),
  ].some((text) => text !== undefined && foldAccents(text).includes(wanted))

interface ShownGroup extends OptionGroup {
  /** One row stands for its options. */
  readonly isFolded: boolean
}

interface Search extends OptionTexts {
  query: string
  /** A server has already searched. */
  isFound: boolean
  value: string
  unfolded: boolean
}

/** The groups that have something to show, with the options that match. */
export function shownGroups(groups: readonly OptionGroup[], search: Search): ShownGroup[] {
  const wanted = foldAccents(search.query.trim())
  return groups
    .map((group) => ({
      ...group,
      options:
        wanted && !search.isFound
          ? nearestFirst(
              group.options.filter((option) => matches(option, wanted, search)),
              wanted,
              (option) => foldAccents(search.getLabel?.(option) ?? option).trim(),
            )
          : group.options,
      isFolded: Boolean(group.collapsed) && !wanted && !search.unfolded && !group.options.includes(search.value),
    }))
    .filter(({ options }) => options.length > 0)
}
