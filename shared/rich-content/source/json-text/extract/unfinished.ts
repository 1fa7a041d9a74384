import { visitPunctuation } from './brackets'
import { closedForms } from './broken-off'
import { isBroken, type ParseOutcome, parseJsonOrRepair } from './repair'

/** Reads a text that is still arriving. */
export function parseStreamingJson(text: string, repair: boolean): ParseOutcome | undefined {
  for (const form of closedForms(text.trim())) {
    const outcome = parseJsonOrRepair(form, repair)
    if (outcome) return { value: outcome.value, repaired: true }
  }
  return undefined
}

/**
 * Whether the unfinished text can't be read any more, whatever follows. This may miss some, but what it finds is sure, so
 * that a long text needn't be tried again each time it grows.
 */
export function staysUnreadable(text: string): boolean {
  const trimmed = text.trim()
  let lastBreak = -1
  visitPunctuation(trimmed, (character, offset) => {
    if (character !== '{' && character !== '[') lastBreak = offset
  })
  // All later forms begin with this. A word at its end may still change, and a comma may be the last one.
  const lasting =
    lastBreak === -1 ? trimmed.replace(/[^\s{[:"]+$/, '') : trimmed.slice(0, lastBreak + 1).replace(/,$/, '')
  return isBroken(lasting)
}
