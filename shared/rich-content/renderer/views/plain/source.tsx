// Shown where diagrams and artifacts have no views of their own.
import { CodeBlockWithContextAttach } from '@quendal/rich-content/blocks/app-bindings/artifacts'
import { BasicMarkdownContent } from '@quendal/rich-content/chat-markdown/basic-markdown-content'
import { readableJson } from '@quendal/rich-content/json-text/readable-json'
import { looksLikeJsonText } from '@quendal/rich-content/prose/json-fence'
import type { BlockViewProps } from '../../view-props'
import { SvgBlock } from './media'

/**
 * Text wins over data. Empty text with data { a: 1 } gives that record as JSON, and so do 0 and
 * false, since only null and undefined count as no data. With neither, the result is the empty
 * text.
 */
const codeOf = (text: string, data: unknown) => (text || data == null ? text : readableJson(data))

export const DiagramFromSource = ({ source, serverData }: BlockViewProps['DiagramFromSource']) => (
  <CodeBlockWithContextAttach allowEdit={false} code={codeOf(source, serverData)} language="json" showSource />
)

export function ArtifactBlock({ type, content, data }: BlockViewProps['ArtifactBlock']) {
  const code = codeOf(content, data)
  // SvgBlock shows the code itself until it holds a closing svg tag, so a picture that is still
  // arriving needs no case here.
  if (type === 'svg') return <SvgBlock content={code} />
  if (type === 'markdown') return <BasicMarkdownContent content={code} showCopyButton={false} />
  return (
    <CodeBlockWithContextAttach
      allowEdit={false}
      code={code}
      language={looksLikeJsonText(code) ? 'json' : type}
      showSource
    />
  )
}
