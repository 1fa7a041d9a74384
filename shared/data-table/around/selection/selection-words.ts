import { countedNoun } from '@quendal/kit/format'

interface SelectedCount {
  readonly count: number
  readonly total: number | undefined
  readonly isAllMatching: boolean
  readonly noun: string
}

export const selectedWords = ({ count, total, isAllMatching, noun }: SelectedCount): string =>
  isAllMatching ? `All ${countedNoun(total ?? count, noun)} selected` : `${countedNoun(count, noun)} selected`

export const selectAllWords = (total: number, noun: string): string => `Select all ${countedNoun(total, noun)}`
