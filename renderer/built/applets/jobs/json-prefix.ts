import { JsonReader } from '@quendal/rich-content/json-text/reader/json-reader'
import { STRICT_JSON } from '@quendal/rich-content/json-text/reader/rules'

/** Nobody reads a longer value before it is whole. */
const LONGEST = 200_000

/** Tells of a text that arrives piece by piece whether it can still become one JSON object or list. */
export function jsonPrefixTest(): { feed(piece: string): boolean } {
  const json = new JsonReader(STRICT_JSON)
  let total = 0
  let first = ''
  return {
    feed(piece) {
      total += piece.length
      first ||= piece.trimStart().charAt(0)
      for (let at = 0; at < piece.length && json.status !== 'broken'; ) at = json.read(piece, at)
      return total <= LONGEST && json.status !== 'broken' && '{['.includes(first)
    },
  }
}
