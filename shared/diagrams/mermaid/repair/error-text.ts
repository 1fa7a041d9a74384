import { messageOf } from '@quendal/kit/message-of'
import { fieldOf, jsonOf } from '@quendal/kit/unknown-value'
import { isUnifiedBlocksOn } from '@quendal/rich-content/contexts/unified-blocks'

/** Words of the page's own machinery, which a library may leave in its messages. */
const INNER_WORDS = /circular structure|htmlhtmlelement|statenode|converting circular|__react/i

/** The library answers with the whole text, and with what its own users could do. */
const UNKNOWN_TYPE = /^No diagram type detected|^UnknownDiagramError/

/** The first line of a parser's message, for people. */
export function friendlyParseError(message: string): string {
  if (!message) return message
  if (INNER_WORDS.test(message)) return 'The diagram could not be parsed — the syntax is invalid.'
  if (UNKNOWN_TYPE.test(message)) return "This text doesn't say what kind of diagram it is."
  return message.split('\n', 1)[0]?.trim() || message
}

const wordsIn = (value: unknown): string | undefined => (typeof value === 'string' && value !== '' ? value : undefined)

export function diagramErrorText(thrown: unknown): string {
  if (!isUnifiedBlocksOn()) return thrown instanceof Error ? thrown.message : String(thrown)
  if (thrown instanceof Error || typeof thrown !== 'object' || thrown === null) return messageOf(thrown)
  return wordsIn(fieldOf(thrown, 'message')) ?? wordsIn(fieldOf(thrown, 'str')) ?? jsonOf(thrown) ?? String(thrown)
}
