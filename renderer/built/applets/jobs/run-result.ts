// What a run has come to, also when the service cannot say so in the usual way.
import type { OrvekTransport } from '@quendal/backend/transport'
import { type RuntimeOperation, readOperation } from '@quendal/intelligence/operations'
import { encodePathSegment, requestAgentJson } from '@quendal/intelligence/streams'
import { fieldOf, isRecord, textFieldOf } from '@quendal/kit/unknown-value'

export const readRunResult = (transport: OrvekTransport, requestId: string): Promise<unknown> =>
  requestAgentJson(transport, `/mandates/runs/${encodePathSegment(requestId)}/result`)

const isOfWorkflow = (operation: RuntimeOperation) => fieldOf(operation, 'link_kind') === 'workflow'

async function answerOfWorkflow(transport: OrvekTransport, operation: RuntimeOperation): Promise<object | undefined> {
  const runId = isOfWorkflow(operation) ? textFieldOf(operation, 'link_id') : ''
  if (!runId) return undefined
  const row = await requestAgentJson(transport, `/runs/${encodePathSegment(runId)}`)
  const value = fieldOf(fieldOf(row, 'answer'), 'value')
  return typeof value === 'string' ? { text: value } : isRecord(value) ? { envelope: value } : undefined
}

/**
 * The same as the service's runtime knows it; nothing when it does not know the run, or only that it went well. Without its
 * words an answer would pass for a whole one, and be shown and saved as such while they are still on their way.
 */
export async function resultOfOperations(transport: OrvekTransport, requestId: string): Promise<object | undefined> {
  const { operations = [] } = (await readOperation(transport, requestId)) ?? {}
  const operation = operations.find(isOfWorkflow) ?? operations[0]
  if (!operation) return undefined
  if (!operation.is_terminal) return { status: operation.waiting_input ? 'waiting_input' : 'running' }
  if (operation.status === 'cancelled') return { status: 'cancelled' }
  if (operation.status !== 'completed') return { status: 'failed', text: operation.error?.message ?? '' }
  const answer = await answerOfWorkflow(transport, operation)
  return answer && { status: 'completed', ...answer }
}
