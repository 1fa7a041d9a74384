/*
 * Draws blocks of the fixed types when drawBlock got nothing from drawArtifact. A registered view
 * for the envelope's kind comes first, then the host's ArtifactBlock, and last FallThrough, which
 * reports the type and shows a failure or the bare text.
 */
import { readIrEnvelope } from '@quendal/content-ir/envelope'
import { valueFromEnvelope } from '@quendal/content-ir/envelope-value'
import { getRegisteredKindView } from '@quendal/content-ir/registry'
import { stringOrEmpty } from '@quendal/kit/unknown-value'
import { renderKindFloor } from '@quendal/rich-content/blocks/kind-views/kind-floor'
import { captureRichContentError } from '@quendal/rich-content/diagnostics'
import { looksLikeJsonText } from '@quendal/rich-content/prose/json-fence'
import { useEffect } from 'react'
import { LazyBlockFailure, useGuardedBlock } from '../../blocks/failures'
import { mayHaveBlockFamily } from '../../blocks/families'
import { drawView } from '../views/by-name'
import type { DispatchContext, DrawBlock } from './context'

/**
 * Kept by the module and not by a component, so a type is reported once for as long as the module
 * lives, however many blocks or messages have it.
 */
const reported = new Set<string>()

function reportFallThrough(type: string, { conversationId, requestId }: DispatchContext): void {
  if (reported.has(type)) return
  reported.add(type)
  const message = `[block-dispatch] block type "${type}" should have rendered via the unified artifact stage (features/canvas/artifact-types/artifact-renderers) but fell through to the dispatch table — its unified renderer registration is missing. Rendering as basic markdown.`
  console.error(message)
  captureRichContentError({ source: 'content-ir', message, conversationId, requestId, raw: { blockType: type } })
}

/**
 * A component and not a plain drawer, because it uses hooks.
 */
function FallThrough({ context }: { context: DispatchContext }) {
  const { block, unified, renderBasicMarkdown } = context
  const { type } = block
  // biome-ignore lint/correctness/useExhaustiveDependencies: a type is reported once.
  useEffect(() => reportFallThrough(type, context), [type])
  // Takes retry out, so the failure below gets the rest of the guard's fields without it. Outside
  // a guard, place is empty.
  const { retry: _, ...place } = useGuardedBlock() ?? { retry: undefined }
  const content = stringOrEmpty(block.content)
  // A unified page names the failure even if the block has text; elsewhere the text is shown, and
  // an empty block draws nothing.
  if (unified) {
    const detail = `the artifact stage has no renderer for "${type}" on this host`
    return <LazyBlockFailure blockType={type} {...place} reason="no_component" detail={detail} />
  }
  if (content === '') return null
  // As prose, JSON would lose its line breaks.
  return renderBasicMarkdown(looksLikeJsonText(content) ? `\`\`\`json\n${content}\n\`\`\`` : content)
}

/** A block that is an artifact, on a page that draws no artifacts. */
export const drawStageBlock: DrawBlock = (context) => {
  const { block } = context
  const envelope = readIrEnvelope(block.metadata)
  // Checked before the artifact family, so a view for the kind wins even where ArtifactBlock could
  // be drawn.
  const kind = envelope?.root.kind
  // The page may have a view for the value itself.
  if (envelope && kind && getRegisteredKindView(kind)) return renderKindFloor(valueFromEnvelope(envelope), kind)
  if (!mayHaveBlockFamily('artifact')) return <FallThrough context={context} />
  return drawView('ArtifactBlock', { type: block.type, content: stringOrEmpty(block.content), data: block.serverData })
}
