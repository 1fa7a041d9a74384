import { closingSuffix, visitPunctuation } from './brackets'
import { type ParseOutcome, parseJsonOrRepair } from './repair'

/** The ways in which an unfinished text may be closed, the likeliest first. */
function* closedForms(text: string): Generator<string> {
  let lastBreak = -1
  const endsInString = visitPunctuation(text, (character, offset) => {
    if (character !== '{' && character !== '[') lastBreak = offset
    return undefined
  })
  const suffix = closingSuffix(text)
  if (endsInString) {
    yield `${text}"${suffix}`
    // It may have been a name.
    yield `${text}": null${suffix}`
    yield `${text}": ""${suffix}`
  } else if (text.endsWith(':')) {
    yield `${text} ""${suffix}`
    yield `${text} null${suffix}`
  } else if (text.endsWith(',')) {
    const whole = text.slice(0, -1).trimEnd()
    yield whole + closingSuffix(whole)
  }
  if (lastBreak !== -1 && lastBreak < text.length - 1) {
    const whole = text.slice(0, lastBreak + 1)
    yield whole + closingSuffix(whole)
  }
  if (suffix !== '') yield text + suffix
  else if (!endsInString) yield text
}

/** Reads a text that is still arriving. */
export function parseStreamingJson(text: string, repair: boolean): ParseOutcome | undefined {
  for (const form of closedForms(text.trim())) {
    const outcome = parseJsonOrRepair(form, repair)
    if (outcome) return { value: outcome.value, repaired: true }
  }
  return undefined
}
