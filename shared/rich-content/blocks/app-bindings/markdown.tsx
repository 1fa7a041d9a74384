/*
 * Draws markdown through the host's `MarkdownStream`, else through the package. The fallback takes
 * the `FullLevel` renderer when one is registered, and otherwise `MarkdownCoreFace`, which draws
 * with the late-loaded chat renderer and shows plain text or a loading line until that is there.
 * Citation markers have a binding of their own.
 */
import { stringOrEmpty } from '@quendal/kit/unknown-value'
import { lateView } from '@quendal/rich-content/blocks/late-engine/late-view'
import type { ChatMarkdownProps } from '@quendal/rich-content/blocks/plain-faces'
import { type ImagePolicy, withImagePolicy } from '@quendal/rich-content/contexts/image-policy'
import { mentionsKindKeyInAnyForm } from '@quendal/rich-content/kind-json/key-forms'
import { loadChatMarkdown } from '@quendal/rich-content/late-parts'
import { warnHostMissing } from '../../host/missing'
import { readHostCapability, useHostCapability } from '../../host/store'
import { beginningOf } from '../plain-faces/beginning'
import type { MarkdownStreamProps } from './app-record'
import { bindHostComponent } from './bind'

function LoadingMarkdown({ children }: ChatMarkdownProps) {
  // Shown as it is written, a value of a kind would first be seen as JSON.
  if (!mentionsKindKeyInAnyForm(children)) return <span className="whitespace-pre-wrap">{beginningOf(children)}</span>
  return (
    <p data-markdown-core-loading="" className="text-footnote text-label-secondary">
      Loading…
    </p>
  )
}

const useChatMarkdown = lateView('rich-content-markdown', loadChatMarkdown)

function Markdown(props: ChatMarkdownProps) {
  const ChatMarkdown = useChatMarkdown() ?? LoadingMarkdown
  return <ChatMarkdown {...props} />
}

export interface MarkdownCoreFaceProps {
  source: string
  isStreaming?: boolean
  className?: string
  imagePolicy?: ImagePolicy | 'inherit'
  /** The renderer that the host lacks. */
  standsInFor: string
}

export function MarkdownCoreFace({ source, isStreaming, className, imagePolicy, standsInFor }: MarkdownCoreFaceProps) {
  warnHostMissing(standsInFor, 'it draws through the markdown renderer (no reply splitter on this host)')
  return (
    <div className={className} data-markdown-core-face={standsInFor}>
      {withImagePolicy(imagePolicy, <Markdown streaming={isStreaming}>{source}</Markdown>)}
    </div>
  )
}

/**
 * `FullLevel` gets the props untouched. The core face takes only four of them, and `content` goes
 * through `stringOrEmpty` because its `source` has to be a string.
 */
function PackageMarkdownStream(props: MarkdownStreamProps) {
  const FullLevel = useHostCapability('FullLevel')
  if (FullLevel) return <FullLevel {...props} />
  const { content, isStreamActive, className, imagePolicy } = props
  return (
    <MarkdownCoreFace
      source={stringOrEmpty(content)}
      isStreaming={isStreamActive}
      className={className}
      imagePolicy={imagePolicy}
      standsInFor="splitReply"
    />
  )
}

/**
 * The last argument keeps the console quiet when `FullLevel` does the drawing. It reads the store
 * without a hook, because `resolve` calls it only when the member is missing, and a hook must not
 * run on a condition.
 */
export const MarkdownStream = bindHostComponent(
  'MarkdownStream',
  PackageMarkdownStream,
  "the package's own full renderer draws it",
  () => readHostCapability('FullLevel') !== undefined,
)

/**
 * The label wins over the children, and they over the id. Since `??` passes over only null and
 * undefined, an empty label is drawn as it is and the id doesn't step in.
 */
export const CitationMarkerInline = bindHostComponent(
  'CitationMarkerInline',
  ({ label, children, id }) => <span data-rich-content-host="bare">{label ?? children ?? id}</span>,
  'citation markers show as text',
)
