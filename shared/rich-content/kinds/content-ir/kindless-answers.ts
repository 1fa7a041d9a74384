import { parseJson } from '@quendal/kit/parse-json'
import { isRecord } from '@quendal/kit/unknown-value'
import { readDeclaredKind } from '@quendal/rich-content/kind-json/kind-signals'

/** The name under which a structured answer is reported that names no kind. */
export const AGENT_RESULT_KIND = 'agent_result'

/** What the incident is called that is reported when such an answer is drawn. */
export const KINDLESS_STRUCTURED_RENDER = 'kindless_structured_render'

/** The object that a text holds, unless it names a kind. */
export function parseKindlessAnswer(text: string): Record<string, unknown> | null {
  const trimmed = text.trim()
  const value = trimmed.startsWith('{') && trimmed.endsWith('}') ? parseJson(trimmed) : undefined
  return isRecord(value) && readDeclaredKind(value) === null ? value : null
}

/** Whether the agent was asked for a structured answer, and this block is it. */
export function isStructuredAnswerBlock(block: {
  readonly outputSchema?: unknown
  readonly metadata?: unknown
  readonly serverData?: unknown
}): boolean {
  if (isRecord(block.outputSchema) && Object.keys(block.outputSchema).length > 0) return true
  return [block.metadata, block.serverData].some((about) => isRecord(about) && about.structured_answer === true)
}
