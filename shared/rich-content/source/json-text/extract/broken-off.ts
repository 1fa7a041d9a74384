import { parseJson } from '@quendal/kit/parse-json'
import { closingSuffix, visitPunctuation } from './brackets'

/** The ways in which an unfinished text may be closed, the likeliest first. */
export function* closedForms(text: string): Generator<string> {
  let lastBreak = -1
  const endsInString = visitPunctuation(text, (character, offset) => {
    if (character !== '{' && character !== '[') lastBreak = offset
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

/** Reads what has arrived of a text that ended too soon. Nothing for a text that is broken elsewhere, too. */
export function parseBrokenOff(text: string, parse: (text: string) => unknown = parseJson): unknown {
  for (const form of closedForms(text.trim())) {
    const value = parse(form)
    if (value != null) return value
  }
  return undefined
}
