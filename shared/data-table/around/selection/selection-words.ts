import { countedNoun, formatCount } from '@quendal/kit/format'

interface SelectedCount {
  readonly count: number
  /** Those that a search or a filter has hidden since, or that stand on another page. */
  readonly unseen: number
  readonly total: number | undefined
  readonly isAllMatching: boolean
  readonly noun: string
}

export function selectedWords({ count, unseen, total, isAllMatching, noun }: SelectedCount): string {
  if (isAllMatching) return `All ${countedNoun(total ?? count, noun)} selected`
  const selected = `${countedNoun(count, noun)} selected`
  return unseen === 0
    ? selected
    : `${selected}, ${unseen === count ? 'not' : `${formatCount(unseen)} of them not`} shown here`
}

export const selectAllWords = (total: number, noun: string): string => `Select all ${countedNoun(total, noun)}`
