import { foldAccents } from '@quendal/kit/fold-accents'
import type { JsonText, Slices } from '../../../source/json-text/format'
import { isOpener, tokenText, wordsOfString } from './node'

export const TREE_FIND_MIN_CHARS = 2
/** The most nodes that one search looks at. */
const TREE_FIND_NODE_CAP = 200_000
const NODES_OF_A_SLICE = 4_096

export interface TreeFinds {
  readonly json: JsonText
  /** The tokens of all that matches, and of what holds it. */
  readonly visible: ReadonlySet<number>
  /** How many nodes match. Those that are only shown because they hold a match don't count. */
  readonly hits: number
}

interface OpenContainer {
  readonly token: number
  readonly isList: boolean
  count: number
}

/** Looks for a text in the names and single values of a JSON text, in any letter case and spelling. */
export function* findInJsonTree(json: JsonText, text: string): Slices<TreeFinds> {
  const sought = foldAccents(text)
  const visible = new Set<number>()
  const open: OpenContainer[] = []
  let hits = 0
  let visited = 0

  const holds = (words: string) => foldAccents(words).includes(sought)
  function show(token: number): void {
    visible.add(token)
    for (let at = open.length - 1; at >= 0; at--) {
      const holder = open[at]?.token ?? 0
      if (visible.has(holder)) return
      visible.add(holder)
    }
  }

  for (let token = 0; token < json.count; token++) {
    const parent = open.at(-1)
    if (parent && json.links[parent.token] === token) {
      open.pop()
      continue
    }
    if (visited === TREE_FIND_NODE_CAP) break
    if (++visited % NODES_OF_A_SLICE === 0) yield
    let isHit = false
    if (parent?.isList) isHit = holds(String(parent.count++))
    else if (parent) isHit = holds(wordsOfString(tokenText(json, token++)))

    if (isOpener(json, token)) {
      if (isHit) show(token)
      open.push({ token, isList: json.text[json.starts[token] ?? 0] === '[', count: 0 })
    } else {
      const written = tokenText(json, token)
      isHit ||= holds(written[0] === '"' ? wordsOfString(written) : written)
      if (isHit) show(token)
    }
    if (isHit) hits++
  }
  return { json, visible, hits }
}
