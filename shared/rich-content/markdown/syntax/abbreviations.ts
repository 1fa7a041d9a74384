import { elementNode, type MarkdownNode, plainTextOf, rewriteChildren, sourceOf } from '../markdown-tree'
import { withoutEscapeMarks } from './escape-marks'
import { ABBREVIATION_LOOK } from './looks'
import { splitTexts } from './split-texts'

const DEFINITION = /^\*\[([^\]]+)\]:[ \t]*(\S.*)$/

/** Takes the paragraphs of `*[ABBR]: meaning` out of the tree, and gives what they say. The last meaning counts. */
export function abbreviationDefinitions(tree: MarkdownNode, source: string): ReadonlyMap<string, string> {
  const meanings = new Map<string, string>()
  if (!source.includes('*[')) return meanings
  rewriteChildren(tree, (node) => {
    if (node.type !== 'paragraph') return undefined
    const text = sourceOf(node, source) ?? withoutEscapeMarks(plainTextOf(node))
    if (!text.trimStart().startsWith('*[')) return undefined
    const lines = text.split('\n').flatMap((line) => line.trim() || [])
    const definitions = lines.flatMap((line) => {
      const match = DEFINITION.exec(line)
      return match ? [match] : []
    })
    if (definitions.length < lines.length) return undefined
    for (const [, word = '', meaning = ''] of definitions) meanings.set(word.trim(), meaning.trim())
    return []
  })
  return meanings
}

const NO_WORDS = new Set(['link', 'linkReference', 'orvekAbbr'])

/** Explains each whole word that the text defines. */
export function applyAbbreviations(tree: MarkdownNode, meanings: ReadonlyMap<string, string>): void {
  if (meanings.size === 0) return
  const words = [...meanings.keys()]
    .toSorted((one, other) => other.length - one.length)
    .map((word) => RegExp.escape(word))
  const pattern = new RegExp(`(?<![\\p{L}\\p{N}_])(?:${words.join('|')})(?![\\p{L}\\p{N}_])`, 'gu')
  splitTexts(
    tree,
    '',
    (text) =>
      [...text.matchAll(pattern)].map(({ 0: word, index }) => ({
        start: index,
        end: index + word.length,
        node: elementNode('orvekAbbr', 'abbr', { title: meanings.get(word), className: [...ABBREVIATION_LOOK] }, [
          { type: 'text', value: word },
        ]),
      })),
    (node) => !NO_WORDS.has(node.type),
  )
}
