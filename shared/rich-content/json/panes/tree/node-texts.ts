import { readJsonText, writeJsonForm } from '../../../source/json-text/format'
import { pluralCount } from '../../viewer/plural-count'
import { cutText, cutWords } from '../cut-text'
import { childTreePath, type JsonNode, wordsOfString } from './node'

/** A string as its own words, anything else as JSON with a line for each member. */
export function copyOfNode(node: JsonNode): string {
  const { source } = node
  return source[0] === '"' ? wordsOfString(source) : writeJsonForm(readJsonText(source), 'expanded')
}

const LONGEST_TIP = 1_000

/** The path for the eye. Of one that is too long, its end says more than its beginning. */
export function pathTip(node: JsonNode): string {
  let path = ''
  let at: JsonNode | undefined = node
  while (at?.parent && path.length < LONGEST_TIP) {
    path = childTreePath('', at.key ?? '') + path
    at = at.parent
  }
  return at?.parent || path.length > LONGEST_TIP ? `…${path.slice(-LONGEST_TIP)}` : `$${path}`
}

const LONGEST_SPOKEN = 200

export function spokenNode(node: JsonNode): string {
  const { key, isContainer, isList, childCount, source } = node
  const words = isContainer
    ? pluralCount(childCount, isList ? 'item' : 'key')
    : source[0] === '"'
      ? cutWords(source, LONGEST_SPOKEN)
      : source
  return cutText(key === undefined ? words : `${key}: ${words}`, LONGEST_SPOKEN)
}
