/*
 * Turns one block into a React node. drawBlock first offers the block to drawArtifact; if that
 * gives null or undefined, drawerOf looks for a drawer by type, and drawUnknownType takes what is
 * left. Drawers are plain functions of one shared context and keep no state between calls. They
 * run as calls and not as components, so a hook belongs in a component that a drawer returns, else
 * the order of hooks would change with the block's type.
 */
import { readIrEnvelope } from '@quendal/content-ir/envelope'
import { GENERIC_STRUCTURED_COMPONENT_KEY } from '@quendal/content-ir/routes/route-block'
import { ShimmerText } from '@quendal/design-system/loaders'
import { clientLazy } from '@quendal/kit/lazy'
import { ownValue } from '@quendal/kit/own-value'
import { parseJson } from '@quendal/kit/parse-json'
import { isRecord, stringOrEmpty, textFieldOf } from '@quendal/kit/unknown-value'
import { KindValueFrontDoor } from '@quendal/rich-content/blocks/app-bindings/values'
import { loadingPlaceholderForSlug, resolveLoadingSlugForKind } from '@quendal/rich-content/kinds/loading'
import { loadDirectiveReceiptBlock } from '@quendal/rich-content/late-parts'
import type { ReactNode } from 'react'
import { BlockLoadingFrame } from '../../blocks/failures'
import { mayHaveBlockFamily } from '../../blocks/families'
import { PlainCode } from '../../blocks/plain-faces/plain-code'
import { FIXED_TYPE_OF_BLOCK } from '../presentation/table'
import { drawDiagramLoading, drawView, hasHostView } from '../views/by-name'
import { drawArtifact } from './artifact-stage'
import { drawCode, drawJson } from './code'
import type { DispatchContext, DrawBlock } from './context'
import { DIRECTIVE_LIKE_TYPES, drawDirective } from './directive-rule'
import { imageOf } from './image'
import { drawStageBlock } from './stage-fall-through'
import { StructuredLoadingFrame } from './structured-loading-frame'
import { drawUnknownType } from './unknown-type'

export type { DispatchContext } from './context'

const DirectiveReceipt = clientLazy(loadDirectiveReceiptBlock)
const AudioCitation = clientLazy(() => import('../views/audio-citation'))
const GenericStructured = clientLazy(() => import('../views/structured/generic-structured-block'), {
  loading: StructuredLoadingFrame,
  missing: ({ content }) => <PlainCode code={content} />,
})

const LIST_CHANGE_HEIGHT_PX = 96

const contentOf = ({ block }: DispatchContext) => stringOrEmpty(block.content)
const isArriving = ({ block }: DispatchContext) => block.isStreamingBlock === true

const drawReasoning: DrawBlock = (context) => {
  const { isStreamActive, isLastReasoningBlock, hideReasoning, machineFramesVisible } = context
  if (hideReasoning) return null
  // A thought moves only while the message streams and it is either the last one or still arriving
  // itself, so earlier thoughts come to rest.
  const isStreaming = isStreamActive && (isLastReasoningBlock === true || isArriving(context))
  // Without machine frames the text of the thought isn't shown: there is a shimmer while it
  // streams and nothing afterwards.
  if (!machineFramesVisible) return isStreaming ? <ShimmerText text="Thinking…" className="text-footnote" /> : null
  return drawView('ReasoningVisualization', { reasoningText: contentOf(context), showReasoning: true, isStreaming })
}

const drawConsolidatedReasoning: DrawBlock = (context) => {
  const { block, hideReasoning, machineFramesVisible } = context
  if (hideReasoning || !machineFramesVisible) return null
  // Each entry becomes a string, so the view gets as many texts as the array has. Content stands
  // in only where there is no array; an empty array stays empty.
  const texts = block.metadata?.reasoningTexts
  return drawView('ConsolidatedReasoningVisualization', {
    reasoningTexts: Array.isArray(texts) ? texts.map(stringOrEmpty) : [contentOf(context)],
    showReasoning: true,
  })
}

const drawText: DrawBlock = (context) => {
  const content = contentOf(context)
  if (content === '') return null
  const markdown = context.renderBasicMarkdown(content)
  // Only the value true marks a note under a tree; other truthy values leave the markdown
  // unwrapped.
  if (context.block.metadata?.__treeNote !== true) return markdown
  return (
    <div data-tree-note="" className="-mt-2">
      {markdown}
    </div>
  )
}

const drawImage: DrawBlock = (context) => {
  const { src, alt } = imageOf(context.block)
  if (src) return drawView('ImageBlock', { src, alt })
  // Without an address the words still appear: content such as "Harbour at low tide" is neither a
  // markdown image nor an address, so it becomes this paragraph.
  const words = alt || contentOf(context).trim()
  return words ? <p className="text-callout text-label-secondary">{words}</p> : null
}

const drawMermaid: DrawBlock = (context) => {
  const { block, isStreamActive, conversationId, messageId, taskId, index } = context
  return drawView('MermaidBlock', {
    content: contentOf(context),
    metadata: block.metadata,
    ...{ isStreamActive, conversationId, messageId, taskId, blockIndex: index },
  })
}

const drawDiagram: DrawBlock = (context) => {
  const { block, conversationId, messageId, index } = context
  // Goes by the block's own flag, so a diagram that has arrived is drawn while the rest of the
  // message still streams.
  if (isArriving(context)) return drawDiagramLoading()
  return drawView('DiagramFromSource', {
    source: contentOf(context),
    serverData: block.serverData,
    ...{ conversationId, messageId, blockIndex: index },
  })
}

const VISUAL_MAP = 'visual_map'

const drawVisualMap: DrawBlock = (context) => {
  const { block, isStreamActive } = context
  const root = readIrEnvelope(block.metadata)?.root
  const content = contentOf(context)
  // The first source that is there decides. An envelope whose root is of this kind hides
  // serverData and the content, even if its value turns out to be no record; serverData likewise
  // hides the content. An envelope of another kind is passed over.
  const value = root?.kind === VISUAL_MAP ? root.value : (block.serverData ?? parseJson(content))
  if (isRecord(value)) return drawView('VisualMap', { value, isStreaming: isStreamActive })
  const Placeholder = loadingPlaceholderForSlug(resolveLoadingSlugForKind(VISUAL_MAP).slug)
  // No record while the block arrives may just mean that the text is incomplete, so a placeholder
  // holds the room. After that the raw content goes to the front door under its kind.
  return isArriving(context) ? (
    <Placeholder kind={VISUAL_MAP} />
  ) : (
    <KindValueFrontDoor kind={VISUAL_MAP} value={content} />
  )
}

/** Where no artifacts are drawn, one reads as its title and text. */
const drawPlainArtifact: DrawBlock = (context) => {
  const { metadata, serverData } = context.block
  const content = contentOf(context)
  const type = textFieldOf(metadata, 'artifactType')
  // The view needs a type, text that isn't blank and a host that may have the artifact family.
  // Else drawDirective shows the title from the metadata with whatever text or data there is.
  if (!type || content.trim() === '' || !mayHaveBlockFamily('artifact')) return drawDirective(context)
  return drawView('ArtifactBlock', { type, content, data: serverData })
}

const drawListChange: DrawBlock = (context) => {
  const { block, durableMessageId } = context
  // Data is drawn as soon as it is there, even if the block is still arriving. The view gets the
  // stored id, which is undefined until the message has been stored.
  if (block.serverData != null) {
    return drawView('ListChangeProposalBlock', { serverData: block.serverData, messageId: durableMessageId })
  }
  if (isArriving(context)) return <BlockLoadingFrame family="listChange" minHeight={LIST_CHANGE_HEIGHT_PX} />
  return drawDirective(context)
}

const drawSwipeDeck: DrawBlock = (context) => {
  if (!hasHostView('swipe_deck')) return drawDirective(context)
  // The writer is handed on only if the host also gave onContentChange. It must come after the
  // spread below, or the context's own replaceBlockContent would win.
  const replaceBlockContent = context.onContentChange && context.replaceBlockContent
  return drawView('swipe_deck', { ...context, replaceBlockContent })
}

const drawNewsMonitor: DrawBlock = (context) => {
  const Placeholder = loadingPlaceholderForSlug('list')
  // Goes straight to drawJson and so skips the choices that drawCode makes by text and meta.
  return isArriving(context) ? <Placeholder /> : drawJson(context)
}

const drawSearchReplace: DrawBlock = (context) => {
  const { block, isStreamActive } = context
  // The content is passed only where serverData is missing, so the view gets one source and not
  // two that may differ. A block that names no language counts as typescript.
  return drawView('SearchReplaceBlock', {
    serverData: block.serverData,
    content: block.serverData == null ? contentOf(context) : undefined,
    language: textFieldOf(block.metadata, 'language') || 'typescript',
    isStreamActive,
  })
}

/**
 * An entry here outranks the other ways to draw a type: artifact is also in DIRECTIVE_LIKE_TYPES,
 * yet drawPlainArtifact gets it. A drawer may return null to draw nothing, and drawBlock looks no
 * further then.
 */
const TYPES: Readonly<Record<string, DrawBlock>> = {
  // Data that is no record gives no props at all, since spreading a string would make props of its
  // characters.
  directive_receipt: ({ block }) => <DirectiveReceipt {...(isRecord(block.serverData) ? block.serverData : {})} />,
  audiocite: (context) => <AudioCitation content={contentOf(context)} metadata={context.block.metadata} />,
  thinking: drawReasoning,
  reasoning: drawReasoning,
  protocol: (context) =>
    drawView('ProtocolCard', {
      tag: textFieldOf(context.block.metadata, 'protocolTag'),
      content: contentOf(context),
      isStreaming: context.isStreamActive && isArriving(context),
    }),
  consolidated_reasoning: drawConsolidatedReasoning,
  search_replace: drawSearchReplace,
  text: drawText,
  code: drawCode,
  table: (context) =>
    drawView('StreamingTableRenderer', {
      content: contentOf(context),
      metadata: context.block.metadata,
      isStreamActive: context.isStreamActive,
      onCodeChange: context.onCodeChange,
    }),
  image: drawImage,
  tree: (context) => drawView('TreeBlock', { content: contentOf(context) }),
  'accent-divider': () => <hr className="my-4 border-0 border-primary border-t" />,
  'heavy-divider': () => (
    <hr className="my-4 h-1 border-0 bg-linear-to-r from-transparent via-primary to-transparent" />
  ),
  mermaid: drawMermaid,
  diagram: drawDiagram,
  visual_map: drawVisualMap,
  swipe_deck: drawSwipeDeck,
  artifact: drawPlainArtifact,
  list_change_proposal: drawListChange,
  news_monitor_kind: drawNewsMonitor,
  [GENERIC_STRUCTURED_COMPONENT_KEY]: (context) => (
    <GenericStructured content={contentOf(context)} metadata={context.block.metadata} />
  ),
  markdown_stream: (context) =>
    drawView('MarkdownKindBlock', {
      content: contentOf(context),
      metadata: context.block.metadata,
      isStreamActive: context.isStreamActive,
    }),
}

/** How blocks of the type are drawn; nothing for a type that the page doesn't know. */
function drawerOf(type: string): DrawBlock | undefined {
  const drawer = ownValue(TYPES, type)
  if (drawer) return drawer
  if (DIRECTIVE_LIKE_TYPES.has(type)) return drawDirective
  // Asked last, so a fixed type reaches drawStageBlock only if neither the table nor the directive
  // set names it. Undefined sends drawBlock to drawUnknownType.
  return FIXED_TYPE_OF_BLOCK.has(type) ? drawStageBlock : undefined
}

export const drawBlock = (context: DispatchContext): ReactNode =>
  drawArtifact(context) ?? (drawerOf(context.block.type) ?? drawUnknownType)(context)
