import { readIrEnvelope } from '@quendal/content-ir/envelope'
import { irFingerprint } from '@quendal/content-ir/fingerprint'
import { stringOrEmpty } from '@quendal/kit/unknown-value'
import { getArtifactDef } from '@quendal/rich-content/artifacts/types'
import type { Block } from '@quendal/rich-content/block'
import { KindRecordChrome, kindHasRecordChrome } from '@quendal/rich-content/blocks/app-bindings/kinds'
import { BlockKindLabelProvider } from '@quendal/rich-content/blocks/claims/block-label'
import { useUnifiedBlocks } from '@quendal/rich-content/contexts'
import { kindRegistry } from '@quendal/rich-content/kinds/registries'
import { type ReactNode, useMemo } from 'react'
import { canonicalJson } from './canonical-json'
import { KindFrame } from './kind-frame'
import { chooseRecordChrome } from './record-chrome'

export interface KindHostProps {
  block: Block
  /** Of the block's value; empty when it has none. */
  envelopeKind: string
  /** A loader or the view of a half value stands in the block's place. */
  isGated: boolean
  /** The block stands inside the view of a half value, which has these frames already. */
  isSuppressed: boolean
  isStreamActive: boolean
  conversationId: string | undefined
  messageId: string | undefined
  durableMessageId: string | undefined
  children: ReactNode
}

/** Their views say themselves what they are. */
const SELF_NAMED_TYPES = ['mermaid', 'chart', 'diff', 'table']

/** What an artifact goes by as a block of its own. */
function typeOfArtifact(metadata: Block['metadata']): string {
  const name = stringOrEmpty(metadata?.artifactType)
  return kindRegistry.isKnownKind(name) ? name : (getArtifactDef(name)?.standaloneAliases[0] ?? name)
}

/** The kind whose label and fields the frame around the view offers. */
function frameKindOf({ type, metadata }: Block, envelopeKind: string): string | undefined {
  const name = type === 'artifact' ? typeOfArtifact(metadata) : type
  if (SELF_NAMED_TYPES.includes(name)) return undefined
  return envelopeKind || (kindRegistry.isKnownKind(name) ? name : undefined)
}

function Record({ block, kind, pending, ...place }: RecordProps) {
  const envelope = readIrEnvelope(block.metadata)
  const content = stringOrEmpty(block.content)
  const fingerprints = useMemo(() => {
    const canonical = canonicalJson(content, envelope?.root.value)
    return {
      fingerprint: envelope?.fingerprint ?? irFingerprint(content),
      alternateFingerprint: canonical === undefined ? undefined : irFingerprint(canonical),
    }
  }, [content, envelope])
  return <KindRecordChrome kind={kind} value={envelope?.root.value} {...fingerprints} {...place} pending={pending} />
}

interface RecordProps {
  block: Block
  kind: string
  pending: string | undefined
  messageId: string | undefined
  conversationId: string | undefined
}

/** Around the drawn block when it is the value of a kind, or may become one. Any other block is left alone. */
export function KindHost(props: KindHostProps) {
  const { block, envelopeKind, isGated, isSuppressed, isStreamActive, children } = props
  const { conversationId, messageId, durableMessageId } = props
  const isUnified = useUnifiedBlocks()
  const status = readIrEnvelope(block.metadata)?.root.status
  const isSettled = !isStreamActive && block.isStreamingBlock !== true
  const frameKind = frameKindOf(block, envelopeKind)
  // The frame around the view of a half value says it already.
  const isCutOff = !isSuppressed && !isStreamActive && envelopeKind !== '' && status === 'error'

  const record = chooseRecordChrome({
    kind: envelopeKind,
    isSuppressed,
    transcriptMessageId: isUnified ? messageId : undefined,
    durableMessageId,
    isRecorded: envelopeKind !== '' && kindHasRecordChrome(envelopeKind),
    isSettled,
    isComplete: status === 'complete',
    needsRowId: isUnified,
  })
  const showsRecord = record.shows && (isUnified || (isSettled && status === 'complete'))
  const isKind = !isSuppressed && (envelopeKind !== '' || isGated || frameKind !== undefined)
  if (!isKind && !isCutOff && !showsRecord) return children

  return (
    <div data-kind-record-host={envelopeKind}>
      <BlockKindLabelProvider kind={frameKind}>
        {isCutOff && (
          <p role="status" data-incomplete-kind={envelopeKind} className="mb-2 text-callout text-warning-ink">
            This response is incomplete. The content received so far is shown below.
          </p>
        )}
        <KindFrame
          kind={frameKind}
          chatKind={frameKind ?? (isUnified ? envelopeKind || undefined : undefined)}
          settled={isSettled}
          source={stringOrEmpty(block.content)}
        >
          {children}
        </KindFrame>
        {showsRecord && (
          <Record
            {...{ block, conversationId }}
            kind={envelopeKind}
            messageId={durableMessageId}
            pending={isUnified ? record.pending : undefined}
          />
        )}
      </BlockKindLabelProvider>
    </div>
  )
}
