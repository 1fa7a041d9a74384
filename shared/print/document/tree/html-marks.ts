// Some tags within a line carry meaning: without them, 10<sup>3</sup> would read as 103.
import { ownValue } from '@quendal/kit/own-value'
import { type MarkdownNode, plainTextOf } from '@quendal/rich-content/markdown-tree'
import { placeholderTags } from '@quendal/rich-content/tag-names'
import type { PhrasingContent } from 'mdast'

type Words = PhrasingContent[]

const codeOf = (children: Words): PhrasingContent => ({
  type: 'inlineCode',
  value: children.map((child) => plainTextOf(child as MarkdownNode)).join(''),
})

const MARKS: Readonly<Record<string, (children: Words) => PhrasingContent>> = {
  sup: (children) => ({ type: 'superscript', children }),
  sub: (children) => ({ type: 'subscript', children }),
  mark: (children) => ({ type: 'highlight', children }),
  b: (children) => ({ type: 'strong', children }),
  strong: (children) => ({ type: 'strong', children }),
  i: (children) => ({ type: 'emphasis', children }),
  em: (children) => ({ type: 'emphasis', children }),
  s: (children) => ({ type: 'delete', children }),
  del: (children) => ({ type: 'delete', children }),
  kbd: codeOf,
  code: codeOf,
}

const TAG = /^<(\/?)([a-z]+)(?:\s[^<>]*)?>$/i
/** Nobody nests them deeper, and what is never closed is copied once for each level. */
const MOST_NESTED = 20

interface OpenTag {
  readonly tag: PhrasingContent
  readonly name: string
  readonly children: Words
}

/** The line with such tags as what markdown has for them. Those without a partner stay. */
export function withHtmlMarks(nodes: readonly PhrasingContent[]): readonly PhrasingContent[] {
  if (!nodes.some(({ type }) => type === 'html')) return nodes
  const isPlaceholder = placeholderTags()
  const line: Words = []
  const open: OpenTag[] = []
  const add = (node: PhrasingContent) => (open.at(-1)?.children ?? line).push(node)
  const giveUpAfter = (length: number) => {
    for (const { tag, children } of open.splice(length)) for (const node of [tag, ...children]) add(node)
  }
  for (const written of nodes) {
    const isWords = written.type === 'html' && isPlaceholder(written.value)
    const node: PhrasingContent = isWords ? { type: 'text', value: written.value } : written
    const [, slash, tagName = ''] = (node.type === 'html' && TAG.exec(node.value)) || []
    const name = tagName.toLowerCase()
    const mark = ownValue(MARKS, name)
    const opener = slash ? open.findLastIndex((one) => one.name === name) : -1
    if (mark && opener !== -1) {
      giveUpAfter(opener + 1)
      const children = open.pop()?.children ?? []
      add(mark(children))
    } else if (mark && !slash && open.length < MOST_NESTED) open.push({ tag: node, name, children: [] })
    else add(node)
  }
  giveUpAfter(0)
  return line
}
