import type { JsonText } from '../../../source/json-text/format'

const IDENTIFIER = /^[A-Za-z_$][\w$]*$/

/** The path of a member or an item, as in `$.users[0]["first name"]`. */
export function childTreePath(parent: string, key: string | number): string {
  if (typeof key === 'number') return `${parent}[${key}]`
  return parent + (IDENTIFIER.test(key) ? `.${key}` : `[${JSON.stringify(key)}]`)
}

/** A single value of a JSON text, as it is written: quotes and escapes are still there. */
export const tokenText = ({ text, starts, links }: JsonText, token: number): string =>
  text.slice(starts[token], links[token])

export const isOpener = ({ text, starts }: JsonText, token: number): boolean => {
  const first = text[starts[token] ?? 0]
  return first === '{' || first === '['
}

/** The words that a string of a JSON text holds. */
export const wordsOfString = (written: string): string =>
  written.includes('\\') ? (JSON.parse(written) as string) : written.slice(1, -1)

/** A value in a JSON text. It is read there, and so keeps its digits, and its members their order. */
export class JsonNode {
  readonly depth: number
  #childCount: number | undefined

  constructor(
    readonly json: JsonText,
    /** Where the value begins in the list of the text's tokens. */
    readonly token: number,
    readonly parent?: JsonNode,
    /** The name of a member or the place of an item. The root has none. */
    readonly key?: string | number,
    /** Counted from 0, among the children of its parent. */
    readonly place = 0,
  ) {
    this.depth = parent ? parent.depth + 1 : 0
  }

  get isContainer(): boolean {
    return isOpener(this.json, this.token)
  }

  get isList(): boolean {
    return this.json.text[this.json.starts[this.token] ?? 0] === '['
  }

  /** The value's own text. */
  get source(): string {
    const { json, token } = this
    if (!this.isContainer) return tokenText(json, token)
    return json.text.slice(json.starts[token], (json.starts[json.links[token] ?? 0] ?? 0) + 1)
  }

  get childCount(): number {
    if (this.#childCount === undefined) {
      let count = 0
      for (let token = this.childAfter(); token !== undefined; token = this.childAfter(token)) count++
      this.#childCount = count
    }
    return this.#childCount
  }

  /** Where the value of the next child begins, or of the first one. A member's name stands one token before. */
  childAfter(last?: number): number | undefined {
    const { json, token } = this
    if (!this.isContainer) return undefined
    const next = last === undefined ? token + 1 : (isOpener(json, last) ? (json.links[last] ?? last) : last) + 1
    if (next >= (json.links[token] ?? 0)) return undefined
    return this.isList ? next : next + 1
  }

  childAt(token: number, place: number): JsonNode {
    const key = this.isList ? place : wordsOfString(tokenText(this.json, token - 1))
    return new JsonNode(this.json, token, this, key, place)
  }

  /** From the root to here. */
  get keys(): (string | number)[] {
    const keys: (string | number)[] = []
    for (let node: JsonNode = this; node.parent; node = node.parent) keys.push(node.key ?? '')
    return keys.reverse()
  }

  get path(): string {
    return this.keys.map((key) => childTreePath('', key)).reduce((path, part) => path + part, '$')
  }
}

/**
 * The node that a list of keys leads to. The place of an item may be written as a text; a number only leads into lists.
 * Of members with one name it is the last, whose value counts.
 */
export function nodeAtKeys(root: JsonNode, keys: readonly (string | number)[]): JsonNode | undefined {
  let node = root
  for (const key of keys) {
    let found: JsonNode | undefined
    let place = 0
    if (typeof key === 'number' && !node.isList) return undefined
    for (let token = node.childAfter(); token !== undefined; token = node.childAfter(token)) {
      const name = node.isList ? String(place) : wordsOfString(tokenText(node.json, token - 1))
      if (name === String(key)) found = node.childAt(token, place)
      if (found && node.isList) break
      place++
    }
    if (!found) return undefined
    node = found
  }
  return node
}
