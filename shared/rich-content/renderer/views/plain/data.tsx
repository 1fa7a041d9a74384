/*
 * Draws data formats without a view of their own. The code formats go to the shared code block
 * with a fixed language, JSON goes to a viewer, and a tree or a markdown preview stands in
 * PlainFrame, which takes the same content again as the source to copy. CSV alone waits for a part
 * that is loaded late.
 */
import { clientLazy } from '@quendal/kit/lazy'
import { CodeBlockWithContextAttach } from '@quendal/rich-content/blocks/app-bindings/artifacts'
import { JsonViewer } from '@quendal/rich-content/blocks/app-bindings/json-viewer'
import { BasicMarkdownContent } from '@quendal/rich-content/chat-markdown/basic-markdown-content'
import { loadCsvBlock } from '@quendal/rich-content/late-parts'
import { beginningOf } from '../../../blocks/plain-faces/beginning'
import { PlainCode } from '../../../blocks/plain-faces/plain-code'
import type { BlockViewProps } from '../../view-props'
import { PlainFrame } from './plain-frame'

/**
 * Editing is allowed exactly when the caller hands over onCodeChange, which travels on with the
 * remaining props. They are spread last, so a prop with the name of one set above it would win.
 */
const asCode =
  (language: string) =>
  ({ content, ...props }: BlockViewProps['YamlBlock']) => (
    <CodeBlockWithContextAttach
      code={content}
      language={language}
      allowEdit={props.onCodeChange !== undefined}
      {...props}
    />
  )

export const YamlBlock = asCode('yaml')
export const XmlBlock = asCode('xml')
export const TomlBlock = asCode('toml')

/** The viewer has a header and a menu of its own. */
export const JsonBlock = ({ content }: BlockViewProps['JsonBlock']) => (
  <JsonViewer text={content} label="JSON" readOnly className="my-3" />
)

const CsvSource = ({ content }: BlockViewProps['CsvBlock']) => <PlainCode code={content} />
const CsvBeginning = ({ content }: BlockViewProps['CsvBlock']) => <PlainCode code={beginningOf(content)} />

/**
 * The placeholder shows just a beginning of the text, while the face for a missing part shows all
 * of it, as nothing fuller will follow.
 */
export const CsvBlock = clientLazy(loadCsvBlock, { placeholder: CsvBeginning, missing: CsvSource })

export const TreeBlock = ({ content }: BlockViewProps['TreeBlock']) => (
  <PlainFrame title="Tree" source={content}>
    <PlainCode code={content} />
  </PlainFrame>
)

export const MarkdownPreviewBlock = ({ content, isStreamActive }: BlockViewProps['MarkdownPreviewBlock']) => (
  <PlainFrame title="Markdown" source={content} streaming={isStreamActive}>
    <div className="my-2 rounded-group border border-border px-3 py-1">
      <BasicMarkdownContent content={content} isStreamActive={isStreamActive} showCopyButton={false} />
    </div>
  </PlainFrame>
)
