import { loadWithRecovery } from '@quendal/kit/chunk-loading'
import { clientLazy } from '@quendal/kit/lazy'
import { loadProseJsonFence } from '@quendal/rich-content/late-parts'
import type { Element } from 'hast'
import type { ComponentProps } from 'react'
import { useIsTextArriving } from '../arriving-text'
import type { ElementNodeProps } from '../element-components'
import { nodeText } from '../node-text'
import { isJsonFence } from './json-fence'

interface FenceProps {
  code: string
  language?: string
  className?: string
}

/** On the page's own colour, on which every colour of code can be read. */
const SURFACE = 'my-2 bg-background'

/** As large as what takes its place. */
const LoadingFence = ({ code }: FenceProps) => (
  <pre className="wrap-anywhere my-2 whitespace-pre-wrap rounded-group border border-border bg-background px-3 pt-[calc(var(--spacing-control)+0.5rem)] pb-2 font-mono text-body">
    <code>{code}</code>
  </pre>
)

/** The viewer is no higher than this either, with its bars. */
const LoadingJson = ({ code }: FenceProps) => (
  <div className="max-h-118 overflow-y-auto">
    <LoadingFence code={code} />
  </div>
)

const JsonFence = clientLazy(() => loadWithRecovery(loadProseJsonFence), {
  placeholder: LoadingJson,
  missing: LoadingJson,
})

const CodeSnippet = clientLazy(
  () =>
    loadWithRecovery(async () => (await import('@quendal/rich-content/code/inline-code-snippet')).InlineCodeSnippet),
  { placeholder: LoadingFence, missing: LoadingFence },
)

const classNamesOf = ({ properties: { className } }: Element) => (Array.isArray(className) ? className.map(String) : [])

const isCode = (node: Element) => node.tagName === 'code' || classNamesOf(node).length > 0

/** A fence of code, or whatever else stands in a `pre`. */
export function CodeFence({ node, ...props }: ComponentProps<'pre'> & ElementNodeProps) {
  const isArriving = useIsTextArriving()
  const holder = node?.children.find((child) => child.type === 'element' && isCode(child)) as Element | undefined
  const code = holder ? nodeText(holder).replace(/\n$/, '') : ''
  if (!holder || code === '') return <pre {...props} />
  const language = classNamesOf(holder)
    .find((name) => name.startsWith('language-'))
    ?.slice('language-'.length)
  if (isJsonFence(language ?? '', code, { isArriving })) {
    return <JsonFence code={code} className={SURFACE} />
  }
  return <CodeSnippet code={code} language={language} className={SURFACE} renderVariables />
}
