import type { Root } from 'hast'
import { useId, useMemo, useState } from 'react'
import type { UrlTransform } from './address-rules'
import { DrawnElement, keyOf } from './draw-element'
import type { MarkdownComponents } from './element-components'
import { parseMarkdownCached, processorFor } from './parse-markdown'
import type { Pipeline } from './presets'

interface MarkdownRendererProps extends Pick<Pipeline, 'markdownSteps' | 'htmlSteps'> {
  source: string
  /** Changes when the same text may read otherwise than before. */
  engines: string
  components: MarkdownComponents
  refusedLinksAsSource?: boolean
  urlTransform: UrlTransform
}

/** A text that no step could read. */
const asWritten = (source: string): Root => ({
  type: 'root',
  children: [
    {
      type: 'element',
      // A title or a cell may hold nothing but spans.
      tagName: 'span',
      properties: { className: ['block', 'whitespace-pre-wrap'], dataMarkdownAsWritten: '' },
      children: [{ type: 'text', value: source }],
    },
  ],
})

export function MarkdownRenderer({
  source,
  engines,
  markdownSteps,
  htmlSteps,
  components,
  refusedLinksAsSource,
  urlTransform,
}: MarkdownRendererProps) {
  const notesLabelId = useId()
  const [last] = useState<{ tree?: Root }>({})
  // biome-ignore lint/correctness/useExhaustiveDependencies: with other engines the same text has another tree.
  const tree = useMemo(() => {
    try {
      const processor = processorFor({ markdownSteps, htmlSteps })
      last.tree = parseMarkdownCached(processor, urlTransform, source, { refusedLinksAsSource, earlier: last.tree })
      return last.tree
    } catch (error) {
      console.error('[rich-content] A text could not be read as markdown and shows as written.', error)
      return asWritten(source)
    }
  }, [source, engines, markdownSteps, htmlSteps, refusedLinksAsSource, urlTransform, last])

  return tree.children.map((node, index) => {
    if (node.type === 'text') return node.value
    if (node.type !== 'element') return null
    return <DrawnElement key={keyOf(node, index)} node={node} components={components} notesLabelId={notesLabelId} />
  })
}
