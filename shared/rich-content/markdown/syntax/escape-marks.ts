import type { Extension } from 'mdast-util-from-markdown'
import { asNode, type MarkdownNode, visitNodes } from '../markdown-tree'

/** Stands before a character that the text has escaped with a backslash, until no rule reads the text any more. */
export const ESCAPE_MARK = '\ue014'

/** What our own syntax begins with. A mark before any other character would only tear words apart, such as addresses. */
const SIGNS = new Set('^~=[@:!\\')

/**
 * The parser drops the backslash of `\^x^` before any of our own rules see the text, which would then raise the x. So it
 * leaves a mark.
 */
export const escapeMarks: Extension = {
  exit: {
    characterEscapeValue(token) {
      const node = this.stack.at(-1)
      if (node?.type === 'text' && SIGNS.has(this.sliceSerialize(token))) node.value += ESCAPE_MARK
      this.config.exit.data?.call(this, token)
    },
  },
  // Only texts are read by rules. An address or a label is meant as it stands.
  transforms: [
    (tree) =>
      visitNodes(asNode(tree), (node) => {
        for (const field of PLAIN_FIELDS) {
          const text = node[field]
          if (text?.includes(ESCAPE_MARK)) node[field] = withoutEscapeMarks(text)
        }
      }),
  ],
}

const PLAIN_FIELDS = ['url', 'title', 'alt', 'label', 'lang', 'meta'] as const

export const withoutEscapeMarks = (text: string): string => text.replaceAll(ESCAPE_MARK, '')

export const dropEscapeMarks = (tree: MarkdownNode): void =>
  visitNodes(tree, (node) => {
    if (node.value?.includes(ESCAPE_MARK)) node.value = withoutEscapeMarks(node.value)
  })
