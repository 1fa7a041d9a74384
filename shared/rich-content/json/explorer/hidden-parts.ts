/*
 * Replaces chosen objects and lists in a JSON text by a marker, working on the source text so that
 * all else keeps its spelling. It first walks from the root to the outermost hidden containers,
 * then copies the stretches between them.
 */
import type { JsonText } from '../../source/json-text/format'
import { JsonNode } from '../panes/tree/node'

/** The entry under which a key's content is hidden. */
export const hiddenEntry = (key: string): string => `data.${key}`

/**
 * Entries lose such steps: data.list[0] becomes data.list.
 */
const BRACKETED = /\["[^"]*"\]|\[\d+\]/g

const HIDDEN = '{"hidden":true}'

/**
 * The text with its hidden objects and lists closed. Texts and numbers always show, and what isn't hidden stays as it is
 * written.
 */
export function maskHidden(json: JsonText, entries: readonly string[]): string {
  if (json.fault) return json.text
  const hidden = entries.map((entry) => entry.replaceAll(BRACKETED, ''))
  // Spares the walk any branch without a hidden part.
  const leadsToHidden = (path: string) =>
    hidden.some((entry) => entry.startsWith(`${path}.`) || entry.startsWith(`${path}[`))
  const isHidden = (path: string) =>
    hidden.some((entry) => path === entry || path.startsWith(`${entry}.`) || path.startsWith(`${entry}[`))

  const found: JsonNode[] = []
  const waiting = [{ node: new JsonNode(json, 0), path: 'data' }]
  for (let next = waiting.pop(); next; next = waiting.pop()) {
    const { node, path } = next
    if (!node.isContainer) continue
    // Its children aren't visited, so found stretches can't overlap.
    if (isHidden(path)) found.push(node)
    else if (leadsToHidden(path)) {
      let place = 0
      for (let token = node.childAfter(); token !== undefined; token = node.childAfter(token)) {
        const child = node.childAt(token, place++)
        waiting.push({ node: child, path: node.isList ? `${path}[${child.key}]` : `${path}.${child.key}` })
      }
    }
  }

  let text = ''
  let copied = 0
  // The walk uses a stack and finds nodes out of order, but copying must run forwards.
  for (const node of found.sort((one, other) => one.token - other.token)) {
    const start = json.starts[node.token] ?? 0
    text += json.text.slice(copied, start) + (node.isList ? `[${HIDDEN}]` : HIDDEN)
    copied = start + node.source.length
  }
  return text + json.text.slice(copied)
}
