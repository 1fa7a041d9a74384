// Shown until diagrams, maps and artifacts have views of their own.
import { CodeBlockWithContextAttach } from '../../app-bindings/artifacts'
import type { BlockViewProps } from '../../block-renderer/view-props'
import { BasicMarkdownContent } from '../../chat-markdown/basic-markdown-content'
import { readableJson } from '../../json-text'
import { looksLikeJsonText } from '../../prose/json-fence'
import { SvgBlock } from './media'

/**
 * A text that isn't empty wins. Only an empty one yields to the data: `('', { a: 1 })` gives JSON,
 * while `('', null)` stays empty. Data such as 0 or false still counts as data.
 */
const codeOf = (text: string, data: unknown) => (text || data == null ? text : readableJson(data))

export const MermaidBlock = ({ content, isStreamActive }: BlockViewProps['MermaidBlock']) => (
  <CodeBlockWithContextAttach allowEdit={false} code={content} language="mermaid" isStreamActive={isStreamActive} />
)

export const DiagramFromSource = ({ source, serverData }: BlockViewProps['DiagramFromSource']) => (
  <CodeBlockWithContextAttach allowEdit={false} code={codeOf(source, serverData)} language="json" showSource />
)

export const VisualMap = ({ value, isStreaming }: BlockViewProps['VisualMap']) => (
  <CodeBlockWithContextAttach
    allowEdit={false}
    code={readableJson(value)}
    language="json"
    isStreamActive={isStreaming}
    showSource
  />
)

export function ArtifactBlock({ type, content, data }: BlockViewProps['ArtifactBlock']) {
  // Settled before the type is looked at, so an artifact that came only as data has something to
  // show in each branch.
  const code = codeOf(content, data)
  if (type === 'svg') return <SvgBlock content={code} />
  if (type === 'markdown') return <BasicMarkdownContent content={code} showCopyButton={false} />
  // Other types are shown as source. Text that looks like JSON is labelled so, whatever its type
  // says.
  return (
    <CodeBlockWithContextAttach
      allowEdit={false}
      code={code}
      language={looksLikeJsonText(code) ? 'json' : type}
      showSource
    />
  )
}
