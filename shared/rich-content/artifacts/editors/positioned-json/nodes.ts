import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { visit } from 'jsonc-parser'

interface Stretch {
  readonly start: number
  readonly end: number
}

export interface JsonMember {
  readonly key: string
  /** Where the key stands, with its quotes. */
  readonly start: number
  readonly keyEnd: number
  readonly value: JsonNode
}

export interface JsonObject extends Stretch {
  readonly kind: 'object'
  readonly members: readonly JsonMember[]
}

export interface JsonArray extends Stretch {
  readonly kind: 'array'
  readonly items: readonly JsonNode[]
}

export interface JsonScalar extends Stretch {
  readonly kind: 'scalar'
  readonly value: string | number | boolean | null
}

export type JsonNode = JsonObject | JsonArray | JsonScalar

type Open =
  | { readonly kind: 'object'; readonly start: number; readonly members: JsonMember[] }
  | { readonly kind: 'array'; readonly start: number; readonly items: JsonNode[] }

/** No block is nested deeper; one that is would exhaust the stack of whoever walks it. */
const MOST_DEPTH = 500

/** White space that JSON doesn't know, as people paste it, and the strings in which it stays. */
const ODD_SPACE = /[^\S \t\r\n]/
const STRINGS_AND_ODD_SPACE = /"[^"\\]*(?:\\.[^"\\]*)*"?|[^\S \t\r\n]/gs

const withPlainSpaces = (text: string) =>
  ODD_SPACE.test(text) ? text.replace(STRINGS_AND_ODD_SPACE, (found) => (found.startsWith('"') ? found : ' ')) : text

function readNodes(text: string): JsonNode | null {
  let root: JsonNode | null = null
  const path: Open[] = []
  const keys: { key: string; start: number; keyEnd: number }[] = []
  const add = (node: JsonNode) => {
    const parent = path.at(-1)
    if (!parent) root = node
    else if (parent.kind === 'array') parent.items.push(node)
    else {
      const key = keys.pop()
      if (key) parent.members.push({ ...key, value: node })
    }
  }
  const open = (started: Open) => {
    if (path.push(started) > MOST_DEPTH) throw new RangeError('The JSON is nested too deep.')
  }
  const close = (end: number) => {
    const ended = path.pop()
    if (ended) add({ ...ended, end })
  }
  visit(
    withPlainSpaces(text),
    {
      onObjectBegin: (start) => open({ kind: 'object', start, members: [] }),
      onObjectProperty: (key, start, length) => keys.push({ key, start, keyEnd: start + length }),
      onObjectEnd: (at) => close(at + 1),
      onArrayBegin: (start) => open({ kind: 'array', start, items: [] }),
      onArrayEnd: (at) => close(at + 1),
      onLiteralValue: (value, start, length) => add({ kind: 'scalar', start, end: start + length, value }),
      onError: () => {
        throw new SyntaxError('The text is no JSON value.')
      },
    },
    { allowTrailingComma: true, disallowComments: true },
  )
  return root
}

/** The value with the place of each of its parts; null for a text that is anything but one JSON value. */
export const parsePositionedJson = (text: string): JsonNode | null => nullIfThrown(() => readNodes(text))

export type FindJsonMember = (node: JsonNode | undefined, key: string) => JsonMember | undefined

/** The member of exactly that name. Of two with one name all readers of JSON take the last. */
export const exactJsonMember: FindJsonMember = (node, key) =>
  node?.kind === 'object' ? node.members.findLast((member) => member.key === key) : undefined

/** The member of that name, else of the first name that differs in nothing but capitals. */
export const findJsonMember: FindJsonMember = (node, key) => {
  if (node?.kind !== 'object') return undefined
  const similar = () => node.members.find((member) => member.key.toLowerCase() === key.toLowerCase())
  return exactJsonMember(node, key) ?? exactJsonMember(node, similar()?.key ?? key)
}
