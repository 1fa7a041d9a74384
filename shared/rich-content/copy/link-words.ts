import { isOwnHost } from '@quendal/kit/outbound'
import { honestWords } from '@quendal/kit/outbound/honest-words'
import { entityRefFromHref } from '@quendal/records/entity-refs'

/**
 * What a link says in the place of its words, as on the screen: whoever gets the copy or the file goes where they say. Records
 * go by their names, which may hold an address.
 */
export const linkWordsInstead = (words: string, address: string): string | undefined =>
  entityRefFromHref(address, isOwnHost) ? undefined : honestWords(words, address)
