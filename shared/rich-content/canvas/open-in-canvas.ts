import { showNotice } from '@quendal/design-system/notices'
import { isTrimmedUuid } from '@quendal/kit/format'
import { jsonOf } from '@quendal/kit/unknown-value'
import {
  getArtifactDef,
  reportCanvasOpenDrop,
  resolveArtifactDef,
  useCanvas,
  useOpenArtifactInCanvas,
} from '@quendal/rich-content/blocks/app-bindings/artifacts'
import { kindRegistry } from '@quendal/rich-content/kinds/registries'
import { useCanvasPresentation } from './presentation'

export interface OpenInCanvasRequest {
  /** Of the value. What its definition says of the canvas goes before the type of the block. */
  readonly kind?: string
  readonly blockType?: string
  /** The name of the artifact in a block of the type "artifact". */
  readonly artifactType?: string
  readonly title?: string
  /** Without it nothing opens. */
  readonly data: unknown
  /** The value as text, where the caller has it. */
  readonly content?: string
  /** Of the saved artifact that the value came from. */
  readonly artifactId?: string
  readonly messageId?: string
  readonly conversationId?: string
  /** Its place among the artifacts of its message, from 1. */
  readonly artifactIndex?: number
  readonly taskId?: string
  readonly metadata?: Readonly<Record<string, unknown>>
  /** Opens it as a saved artifact, also when it was never saved. */
  readonly save?: boolean
}

export interface CanvasOpener {
  /** False inside a canvas, and where there is none. */
  readonly available: boolean
  /** Why the canvas is switched off here. */
  readonly disabledReason?: string
  /** Answers whether it opened. A button that hands this on is busy meanwhile. */
  openInCanvas(request: OpenInCanvasRequest): Promise<boolean>
  readonly busy: boolean
  readonly lastResult: unknown
}

export function openInCanvasOffNotice(reason: string): void {
  showNotice({ tone: 'info', title: 'Open in canvas is off here', line: reason, key: 'open-in-canvas-off' })
}

/** For the button that opens something in the canvas: while that is off, a press tells why. */
export function openInCanvasInertProps({ disabledReason }: Pick<CanvasOpener, 'disabledReason'>) {
  if (!disabledReason) return {}
  return {
    'aria-disabled': true,
    title: disabledReason,
    onInertPress: () => openInCanvasOffNotice(disabledReason),
  } as const
}

function canvasTypeOf({ kind, blockType, artifactType }: OpenInCanvasRequest): string | undefined {
  const ofKind = kind ? kindRegistry.getDefinition(kind)?.artifact?.canvasType : undefined
  if (ofKind || !blockType) return ofKind
  return (getArtifactDef(blockType) ?? resolveArtifactDef(blockType, artifactType))?.canvasType
}

function drop({ kind, blockType, title }: OpenInCanvasRequest, canvasType: string | undefined): void {
  reportCanvasOpenDrop(
    canvasType === undefined
      ? {
          reason: 'unknown-type',
          requested: title,
          detail: `no canvas type for ${kind || blockType || 'this block'}`,
        }
      : { reason: 'no-content', requested: title, detail: 'no canvas data on this block' },
  )
}

/** The form in which a saved artifact opens. */
function savedForm(request: OpenInCanvasRequest, canvasType: string, artifactId: string | undefined) {
  const { title, data, content, messageId, conversationId, artifactIndex = 0, metadata } = request
  return {
    canvasType,
    title,
    content: content ?? (typeof data === 'string' ? data : (jsonOf(data) ?? String(data))),
    ...(messageId && { messageId }),
    ...(conversationId && { conversationId }),
    artifactId,
    artifactIndex: artifactIndex > 0 ? artifactIndex : 1,
    ...(metadata && { metadata }),
  }
}

/** Opens artifacts larger, in the canvas that the application around has. */
export function useOpenInCanvas(): CanvasOpener {
  const isInside = useCanvasPresentation() !== null
  const { open, isCanvasAvailable, disabledReason } = useCanvas()
  const { openArtifact, busy, lastResult } = useOpenArtifactInCanvas()

  async function openInCanvas(request: OpenInCanvasRequest): Promise<boolean> {
    if (disabledReason) {
      openInCanvasOffNotice(disabledReason)
      return false
    }
    const canvasType = canvasTypeOf(request)
    const { title, data, taskId, metadata, save } = request
    if (canvasType === undefined || data === undefined || data === null) {
      drop(request, canvasType)
      return false
    }
    const artifactId = isTrimmedUuid(request.artifactId) ? request.artifactId : undefined
    try {
      if (getArtifactDef(canvasType)?.materializable && (artifactId || save)) {
        return await openArtifact(savedForm(request, canvasType, artifactId))
      }
      return open({
        type: canvasType,
        data,
        metadata: { title, ...metadata, ...(taskId && { sourceTaskId: taskId }) },
      })
    } catch (failure) {
      console.error('[rich-content] the host could not open an artifact in its canvas', failure)
      return false
    }
  }

  return {
    available: !isInside && isCanvasAvailable !== false,
    ...(disabledReason && { disabledReason }),
    openInCanvas,
    busy: Boolean(busy),
    lastResult: lastResult ?? null,
  }
}
