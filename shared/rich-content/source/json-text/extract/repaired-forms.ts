import { jsonrepair } from 'jsonrepair'
import { withoutUnmatchedClosers } from './brackets'
import { countMistakes } from './mistakes'
import { withWholeBackslashes } from './whole-backslashes'

/** The repair reads again from each loose quote. */
export const LONGEST_REPAIR = 1_000_000

/** For each mistake the repair copies what it has written so far: so many characters take it about a second. */
const MOST_COPIED = 500_000_000

/**
 * A broken document as JSON, first with all of it kept, then without closers that close nothing. What breaks off is closed.
 */
export function* repairedForms(document: string): Generator<string> {
  if (document.length > LONGEST_REPAIR || countMistakes(document) * document.length > MOST_COPIED) return
  for (const text of [document, withoutUnmatchedClosers(document)]) {
    try {
      yield jsonrepair(withWholeBackslashes(text))
    } catch {
      // Beyond repair.
    }
  }
}
