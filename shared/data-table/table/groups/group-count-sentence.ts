import { countedNoun, formatCount } from '@quendal/kit/format'

export interface GroupCount {
  /** From the data source, which knows of all rows. */
  readonly sourceCount?: number | null
  readonly rowsOnPage: number
  /** What was grouped: "all" rows, or those of this "page". */
  readonly scope: 'all' | 'page' | (string & {})
  readonly hasOtherPages?: boolean
  readonly rowNoun?: string
}

/** How many rows a group has, as far as that is known; the empty text when nothing can be said. */
export function groupCountSentence(group: GroupCount): string {
  const { sourceCount, rowsOnPage, scope, hasOtherPages = false, rowNoun = 'row' } = group
  const counted = (count: number) => countedNoun(count, rowNoun)
  if (sourceCount == null) {
    if (scope === 'all' || (scope === 'page' && !hasOtherPages)) return counted(rowsOnPage)
    return scope === 'page' ? 'more on other pages' : ''
  }
  return scope === 'page' && sourceCount > rowsOnPage
    ? `${formatCount(rowsOnPage)} of ${counted(sourceCount)} on this page · the rest on other pages`
    : counted(sourceCount)
}
