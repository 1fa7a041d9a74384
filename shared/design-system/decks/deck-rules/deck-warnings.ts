import { warnOnce } from '@quendal/kit/warn-once'

/** Warns of a host's value. The deck goes on without it. */
export const warnOfDeck = (warning: string) => warnOnce(`[AnswerDeck] ${warning}`)
