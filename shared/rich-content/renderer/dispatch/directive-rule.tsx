/*
 * Draws small blocks that have no view of their own, mostly as markdown. The text is a header from
 * the metadata followed by the content, or by serverData where the content has no words. An orvek
 * block with content goes to a lazily loaded card instead. Drawers in index.tsx also fall back on
 * drawDirective, so it must cope with types that aren't in the set here.
 */
import { clientLazy } from '@quendal/kit/lazy'
import { isRecord, stringOrEmpty } from '@quendal/kit/unknown-value'
import { readableJson } from '@quendal/rich-content/json-text/readable-json'
import { loadDirectiveTier } from '@quendal/rich-content/late-parts'
import type { ReactNode } from 'react'
import { useBlockLabel } from '../../blocks/claims/block-label'
import { BlockLoadingFrame } from '../../blocks/failures'
import { type DirectiveProps, DirectiveSource } from '../../blocks/plain-faces'
import type { Block } from '../../host/block'
import type { DispatchContext } from './context'
import { markdownFromOptions } from './options-markup'

/** Small blocks of the agent service that carry a decision, a notice or a reference, and have no view of their own. */
export const DIRECTIVE_LIKE_TYPES: ReadonlySet<string> = new Set([
  'decision',
  'artifact',
  'video',
  'audio',
  'youtube',
  'orvek_file',
  'item_presentation',
  'schema_proposal',
  'orvek',
  'input_remarks',
  'decision_questions',
  'decision_answers',
  'speech_script',
  'function_result',
  'workflow_step',
  'mandate_input_required',
  'search_error',
  'structured_input_warning',
  'podcast_stage',
  'podcast_complete',
  'scrape_batch_complete',
  'value_store_stored',
  'context_groomed',
  'audio_output',
  'image_output',
  'video_output',
  'search_results',
  'fetch_results',
  'categorization_result',
  'display_questionnaire',
  'unknown_data_event',
])

const HEIGHT_PX = 56

const DirectiveTier = clientLazy(loadDirectiveTier, {
  loading: () => <BlockLoadingFrame family="directive" minHeight={HEIGHT_PX} />,
  missing: DirectiveSource,
})

/** The card says what it is, so the block gets no header that would say it once more. */
function Directive(props: DirectiveProps) {
  useBlockLabel()
  return <DirectiveTier {...props} />
}

/**
 * A title wins over a decision's prompt: "Tides" becomes "**Tides**" in bold, a prompt stays
 * plain. The blank line behind either keeps it a paragraph apart from the body.
 */
function headerOf({ metadata }: Block): string {
  const title = metadata?.artifactTitle
  if (typeof title === 'string') return `**${title}**\n\n`
  const decision = metadata?.decision
  return isRecord(decision) && typeof decision.prompt === 'string' ? `${decision.prompt}\n\n` : ''
}

const dataAsText = (data: unknown): string =>
  typeof data === 'string' ? data : `\`\`\`json\n${readableJson(data)}\n\`\`\``

/** The markdown that stands for such a block; empty when it says nothing. */
function directiveMarkdown(block: Block): string {
  const { content, serverData } = block
  const words = markdownFromOptions(stringOrEmpty(content))
  // serverData is shown only when the content leaves no words. Null and undefined add nothing, but
  // 0 or false would still be printed as JSON. A header alone is enough for the block to be drawn.
  return headerOf(block) + (words || (serverData == null ? '' : dataAsText(serverData)))
}

export function drawDirective({
  block,
  isStreamActive,
  conversationId,
  renderBasicMarkdown,
}: DispatchContext): ReactNode {
  const content = stringOrEmpty(block.content)
  // An orvek block with blank content goes on to the markdown below, where its header or
  // serverData may still say something.
  if (block.type === 'orvek' && content.trim() !== '') {
    return <Directive content={content} streaming={isStreamActive} conversationId={conversationId} />
  }
  const markdown = directiveMarkdown(block)
  return markdown === '' ? null : renderBasicMarkdown(markdown)
}
