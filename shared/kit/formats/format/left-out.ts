import { formatCount } from './count'
import { countedNoun } from './plural-noun'

/** Says that less is drawn than there is; nothing when all is. */
export const leftOutNote = (drawn: number, all: number, noun: string): string | undefined =>
  drawn < all ? `Shows ${formatCount(drawn)} of ${countedNoun(all, noun)}.` : undefined
