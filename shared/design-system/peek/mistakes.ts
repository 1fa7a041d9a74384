import { warnOnce } from '@quendal/kit/warn-once'

/** Tells whoever builds a card of a mistake in it. */
export const tellMistake = (mistake: string) => warnOnce(mistake, { loud: true })
