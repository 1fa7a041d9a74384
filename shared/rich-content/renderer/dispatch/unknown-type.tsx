/*
 * Draws blocks whose type has no drawer. findKind looks for a value with a kind in the envelope,
 * the content, serverData and at last the type's own name; such a value goes to the kind views. If
 * there is none, UnregisteredType reports the type once and shows a failure or the best text that
 * it can make.
 */
import { readIrEnvelope } from '@quendal/content-ir/envelope'
import { valueFromEnvelope } from '@quendal/content-ir/envelope-value'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { parseJson } from '@quendal/kit/parse-json'
import { stringOrEmpty } from '@quendal/kit/unknown-value'
import { KindValueFrontDoor } from '@quendal/rich-content/blocks/app-bindings/values'
import { renderKindFloor } from '@quendal/rich-content/blocks/kind-views/kind-floor'
import { captureRichContentError } from '@quendal/rich-content/diagnostics'
import { readableJson } from '@quendal/rich-content/json-text/readable-json'
import { readDeclaredKind, startsJson } from '@quendal/rich-content/kind-json/kind-signals'
import { kindRegistry } from '@quendal/rich-content/kinds/registries'
import { type ReactNode, useEffect } from 'react'
import { LazyBlockFailure, useGuardedBlock } from '../../blocks/failures'
import type { Block } from '../../host/block'
import { drawView, hasHostView } from '../views/by-name'
import type { DispatchContext } from './context'

interface FoundValue {
  readonly kind: string
  readonly value: unknown
}

/** The value that a block of any type may carry, with its kind. */
function findKind({ type, content, metadata, serverData }: Block): FoundValue | undefined {
  const envelope = readIrEnvelope(metadata)
  // A kind in the envelope settles the matter. If its value can't be read or is null, the raw
  // content is passed under that kind.
  if (envelope?.root.kind) {
    return { kind: envelope.root.kind, value: nullIfThrown(() => valueFromEnvelope(envelope)) ?? content }
  }
  const text = stringOrEmpty(content)
  // Content is parsed only when serverData declares no kind and the text starts like JSON. So
  // serverData with a kind wins, otherwise parsed content goes before serverData, and content that
  // yields nothing falls back on it.
  const ofContent = readDeclaredKind(serverData) === null && startsJson(text) ? parseJson(text) : undefined
  const data = ofContent ?? serverData
  const kind = readDeclaredKind(data)?.trim()
  // The declared kind is trimmed, so one of blanks alone counts as none and the type is tried
  // instead.
  if (kind) return { kind, value: data }
  // Last resort: the type itself may be the name of a kind. The value is then the data found
  // above, or the raw content if there is none.
  const isKind = kindRegistry.isKnownKind(type) || kindRegistry.isRenderableKind(type)
  return isKind ? { kind: type, value: data ?? content } : undefined
}

/**
 * Filled on the first report of a type and shared by all blocks, so a rerender or a second block
 * of that type stays silent.
 */
const reported = new Set<string>()

function reportUnregistered(type: string, { conversationId, messageId, requestId }: DispatchContext): void {
  if (reported.has(type)) return
  reported.add(type)
  const message = `[block-dispatch] UNREGISTERED render-block type "${type}" — no dispatch registration exists. Rendering as basic markdown. Classify it in block-dispatch (per the content-vocab crosswalk) and register a renderer.`
  const place = { conversationId, messageId, requestId }
  console.error(message, place)
  captureRichContentError({
    source: 'content-ir',
    ...{ message, requestId, conversationId },
    raw: { blockType: type, ...place },
  })
}

function UnregisteredType({ context }: { context: DispatchContext }) {
  const { block, unified, renderBasicMarkdown, conversationId, messageId } = context
  const { type, serverData } = block
  // biome-ignore lint/correctness/useExhaustiveDependencies: a type is reported once.
  useEffect(() => reportUnregistered(type, context), [type])
  const { retry: _, ...place } = useGuardedBlock() ?? { retry: undefined }
  // From here the order goes from strict to lenient: a unified page shows the failure, then come
  // the content, the host's view for unknown data, and the data as fenced JSON. That last step
  // names the type, so even a block without content or data leaves something to see.
  if (unified) {
    const detail = `no renderer is registered for the block type "${type}"`
    return <LazyBlockFailure blockType={type} {...place} reason="unknown_type" detail={detail} />
  }
  const content = stringOrEmpty(block.content)
  if (content !== '') return renderBasicMarkdown(content)
  if (hasHostView('UnknownDataEventBlock')) {
    return drawView('UnknownDataEventBlock', { dataType: type, data: serverData ?? {}, conversationId, messageId })
  }
  return renderBasicMarkdown(`\`\`\`json\n${readableJson({ type, data: serverData ?? null })}\n\`\`\``)
}

/** A block of a type that the page doesn't know. It may still hold a value of a kind. */
export function drawUnknownType(context: DispatchContext): ReactNode {
  const found = findKind(context.block)
  if (!found) return <UnregisteredType context={context} />
  const { kind, value } = found
  // Null or undefined from renderKindFloor means that it drew nothing, and the front door gets the
  // same value and kind.
  return renderKindFloor(value, kind) ?? <KindValueFrontDoor value={value} kind={kind} />
}
