import { failure, success } from '@quendal/data/results'
import type { RecordsResult } from '@quendal/data/types'

const SLUG = /^[a-z0-9]+(?:[-_][a-z0-9]+)*$/

const slugOf = (words: string) =>
  words
    .normalize('NFD')
    .replace(/\p{M}/gu, '')
    .toLowerCase()
    .match(/[a-z0-9]+/g)
    ?.join('-')

/** The given slug if it is well formed. Without one, a slug is made from the words, where their script allows it. */
export function checkedSlug(asked: string | null | undefined, words: string): RecordsResult<string | undefined> {
  const slug = asked?.trim()
  if (!slug) return success(slugOf(words))
  if (SLUG.test(slug)) return success(slug)
  return failure({
    code: 'invalid_argument',
    message: `"${slug}" cannot stand in an address.`,
    hint: 'Use small letters and digits, joined by hyphens.',
  })
}
