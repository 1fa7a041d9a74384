import type { FenceLineRole } from '@quendal/rich-content/code-ranges'
import { REST_OF_TAG } from './tags'

const OPENER = new RegExp(String.raw`^\s*<artifact${REST_OF_TAG}`, 'i')
const CLOSER = /<\/artifact\s*>/i

interface ArtifactLines {
  /** As written in its tag. */
  readonly attributes: string
  /** Nothing for an element without content. */
  readonly body?: string
  readonly last: number
  /** What follows the element on its last line. */
  readonly rest: string
}

/** The artifact that begins with the line. One without an end runs to the end of the text. */
export function findArtifact(
  lines: readonly string[],
  roles: readonly FenceLineRole[],
  index: number,
): ArtifactLines | undefined {
  const line = lines[index] ?? ''
  const [opener, attributes] = OPENER.exec(line) ?? []
  if (opener === undefined || attributes === undefined) return undefined
  const behind = line.slice(opener.length)
  if (attributes.endsWith('/')) return { attributes, last: index, rest: behind }

  const body: string[] = []
  for (let at = index; at < lines.length; at++) {
    const text = at === index ? behind : (lines[at] ?? '')
    // A closing tag between fences is code of the artifact.
    const closer = roles[at] === 'prose' ? CLOSER.exec(text) : null
    body.push(text.slice(0, closer?.index))
    if (closer) {
      return { attributes, body: body.join('\n'), last: at, rest: text.slice(closer.index + closer[0].length) }
    }
  }
  return { attributes, body: body.join('\n'), last: lines.length - 1, rest: '' }
}

/** The roles of the lines, with those of artifacts as lines of code: what they hold is read by itself. */
export function rolesOutsideArtifacts(
  lines: readonly string[],
  roles: readonly FenceLineRole[],
): readonly FenceLineRole[] {
  const outside = [...roles]
  for (let index = 0; index < lines.length; index++) {
    const found = roles[index] === 'prose' ? findArtifact(lines, roles, index) : undefined
    if (!found) continue
    outside.fill('body', index, found.last + 1)
    index = found.last
  }
  return outside
}
