import { globalSlot } from '@quendal/kit/global-slot'

const warned = globalSlot('quendal.design-system.deck-warnings', () => new Set<string>())

/** Warns of a host's value once for the life of the page. The deck goes on without it. */
export function warnOnce(warning: string): void {
  if (warned.has(warning)) return
  warned.add(warning)
  console.warn(`[AnswerDeck] ${warning}`)
}
