/*
 * Takes a block from its raw form to the view that draws it. BlockRenderer first makes sure that
 * its texts are texts, brings it into the unified form if the host wants that, and asks the gate
 * what may be shown. Scope and guard then go around BlockBody, which shows a loader, draws a value
 * as its kind, or leaves the block to drawBlock. A value drawn as its kind passes through
 * BlockRenderer a second time, with the loading gate suppressed.
 */
import { isUuid } from '@quendal/kit/format'
import { useHasAppBinding } from '@quendal/rich-content/blocks/app-bindings/bind'
import { useHideReasoning, useMachineFramesVisible } from '@quendal/rich-content/blocks/app-bindings/people'
import { ensureHostBlockRegistrations } from '@quendal/rich-content/blocks/families/host-registrations'
import { PartialKindBoundary } from '@quendal/rich-content/blocks/kind-views/partial-kind-boundary'
import { StillArriving } from '@quendal/rich-content/blocks/kind-views/still-arriving'
import { BasicMarkdownContent } from '@quendal/rich-content/chat-markdown/basic-markdown-content'
import { useUnifiedBlocks } from '@quendal/rich-content/contexts'
import { useHostCapability } from '@quendal/rich-content/host'
import { BlockScope } from '@quendal/rich-content/renderer/kind-frame/block-scope'
import { KindHost } from '@quendal/rich-content/renderer/kind-frame/kind-host'
import { KindLoader } from '@quendal/rich-content/renderer/kind-gate/loader-view'
import { type Gate, useGate } from '@quendal/rich-content/renderer/kind-gate/use-gate'
import { type ReactNode, useMemo, useState } from 'react'
import { BlockGuard } from '../blocks/failures/block-guard'
import { ContentIrHostBoundary } from '../blocks/kind-views/content-ir-host'
import type { Block, BlockRendererProps } from '../host/block'
import { type DispatchContext, drawBlock } from './dispatch'
import { toUnifiedForm } from './unified-form'

interface BodyProps {
  given: BlockRendererProps
  gate: Gate
}

/** What the views of the block are handed. */
function useDispatchContext({ given, gate }: BodyProps): DispatchContext {
  // The block that the gate decided on; below it takes the place of the one in `given`.
  const { block } = gate.decision
  const { isStreamActive = false, onContentChange, replaceBlockContent, handleOpenEditor } = given
  const { requestId, conversationId, messageId } = given
  const { type, content = '' } = block
  // Holds the text from before the first edit, for as long as this body is mounted. When 'a' is
  // changed to 'b' and then to 'c', textOfView remains 'a', so a view chosen by it doesn't switch
  // under somebody's hands.
  const [textBeforeEdits, setTextBeforeEdits] = useState<string>()
  // Undefined where changes can't be written, which tells views to offer no editing. The content
  // is a dependency because each replacement names the text that it replaces; an older one would
  // no longer match.
  const onCodeChange = useMemo(() => {
    if (!onContentChange) return undefined
    return (text: string) => {
      setTextBeforeEdits((kept) => kept ?? content)
      replaceBlockContent(content, text)
    }
  }, [onContentChange, replaceBlockContent, content])
  return {
    ...given,
    block,
    isStreamActive,
    onCodeChange,
    textOfView: textBeforeEdits ?? content,
    handleOpenEditor: onContentChange && handleOpenEditor,
    durableMessageId: isUuid(messageId) ? messageId : undefined,
    unified: useUnifiedBlocks(),
    hideReasoning: useHideReasoning(conversationId),
    machineFramesVisible: useMachineFramesVisible(conversationId),
    canPublishPages: useHasAppBinding('usePublishHtmlPage'),
    renderBasicMarkdown: (text) => (
      <BasicMarkdownContent
        content={text}
        isStreamActive={isStreamActive}
        messageId={messageId}
        showCopyButton={false}
        tableRenderDiagnostic={{ blockType: type, conversationId, messageId, requestId }}
      />
    ),
  }
}

/** Draws the value as its kind, inside the renderer that waits for the rest of it. */
function drawAsKind({ given, gate: { decision, lineage } }: BodyProps): ReactNode {
  // Set only while the value is incomplete. Its kind, envelope and block then go before those of
  // the lineage and the decision.
  const provisional = decision.gate?.kind === 'provisional' ? decision.gate.provisional : undefined
  const kind = provisional?.kind ?? lineage?.kind ?? ''
  const envelope = provisional?.envelope ?? lineage?.envelope
  const block: Block = provisional?.block ?? decision.block
  return (
    <ContentIrHostBoundary>
      <PartialKindBoundary kind={kind} final={!provisional} fallback={envelope && <KindLoader envelope={envelope} />}>
        <StillArriving arriving={provisional !== undefined}>
          <BlockRenderer {...given} block={block} suppressLoadingGate />
        </StillArriving>
      </PartialKindBoundary>
    </ContentIrHostBoundary>
  )
}

/** Changes with the view. That of a half value stays for the whole one. */
function viewKeyOf({ decision: { gate, block }, lineage }: Gate): string {
  // A half quiz and the whole one both give 'kind quiz', so React keeps the view and its state
  // when the rest arrives. The prefixes hold a type and a kind of the same name apart.
  if (gate?.kind === 'loader') return 'loader'
  const kind = gate?.provisional.kind ?? lineage?.kind
  return kind === undefined ? `type ${block.type}` : `kind ${kind}`
}

function BlockBody(props: BodyProps) {
  const { given, gate } = props
  const context = useDispatchContext(props)
  const { gate: shownInstead, block } = gate.decision
  // Called as a function, not used as a component: being new on each render, it would otherwise
  // make React mount the view again each time.
  const draw = () => {
    if (shownInstead?.kind === 'loader') return <KindLoader envelope={shownInstead.envelope} />
    // A lineage is enough to draw as a kind, even when the gate holds nothing back.
    return shownInstead || gate.lineage ? drawAsKind(props) : drawBlock(context)
  }
  const { isStreamActive, conversationId, messageId, durableMessageId } = context
  return (
    // What an earlier view has said of the block, such as its type in a header, doesn't count for the next one.
    <KindHost
      key={viewKeyOf(gate)}
      {...{ block, isStreamActive, conversationId, messageId, durableMessageId }}
      envelopeKind={gate.envelopeKind}
      isGated={shownInstead !== undefined}
      isSuppressed={given.suppressLoadingGate === true}
    >
      {draw()}
    </KindHost>
  )
}

const textOrNothing = (value: unknown) => (typeof value === 'string' ? value : undefined)

/** A server may send null, a number or a record where a text belongs. */
function withTexts(block: Block): Block {
  // A block whose fields are fine is returned as the same object, so nothing that depends on its
  // identity changes. Otherwise a content of null or 5 becomes undefined rather than text, while a
  // type of 7 becomes '7', since a type is needed to choose a view.
  const { type, content, language } = block
  const [text, name] = [textOrNothing(content), textOrNothing(language)]
  if (typeof type === 'string' && text === content && name === language) return block
  return { ...block, type: String(type), content: text, language: name }
}

/** Draws one block of an answer or a document in the view that its type, its code or its value asks for. */
export function BlockRenderer(props: BlockRendererProps) {
  ensureHostBlockRegistrations()
  const isInUnifiedForm = useHostCapability('unifiedChatForm') === true
  // Both steps can build a new object; the memo keeps it the same until the block or the host's
  // form changes.
  const block = useMemo(() => {
    const whole = withTexts(props.block)
    return isInUnifiedForm ? toUnifiedForm(whole) : whole
  }, [isInUnifiedForm, props.block])
  const given = { ...props, block }
  const gate = useGate(given)
  const { content, serverData } = block
  const { conversationId, messageId, index, isStreamActive, onContentChange, replaceBlockContent } = given
  // The guard stands outside BlockBody, so it also covers what throws while the context for the
  // views is built. A new gate generation mounts the body afresh and thereby forgets the text kept
  // from before edits.
  return (
    <BlockScope
      {...{ block, isStreamActive, onContentChange, replaceBlockContent }}
      kind={gate.envelopeKind || undefined}
    >
      <BlockGuard
        blockType={String(block.type)}
        kind={gate.envelopeKind || null}
        source={content || serverData}
        resetKey={content}
        conversationId={conversationId}
        messageId={messageId}
        blockIndex={index}
      >
        <BlockBody key={gate.generation} given={given} gate={gate} />
      </BlockGuard>
    </BlockScope>
  )
}

export default BlockRenderer
