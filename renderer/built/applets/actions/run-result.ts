import { fieldOf, isRecord, textFieldOf } from '@quendal/kit/unknown-value'
import type { ActionRunResult } from '../host/ports'

const WAITING = 'Waiting for approval — nothing has happened yet.'

const textOrNull = (value: unknown) => (typeof value === 'string' ? value : null)

/** What the server says of an action that it was asked for; nothing for any other answer. */
export function actionRunResultOf(answer: unknown): ActionRunResult | undefined {
  const receipts = fieldOf(answer, 'receipts')
  const told = { message: textFieldOf(answer, 'message'), receipts: Array.isArray(receipts) ? receipts : [] }
  const [output, proposal] = [fieldOf(answer, 'output') ?? null, fieldOf(answer, 'proposal') ?? null]
  const withOutput = output !== null && { output }
  switch (fieldOf(answer, 'status')) {
    case 'done':
      return { ...told, status: 'applied', ...withOutput }
    case 'proposed':
      return { ...told, status: 'proposed', ...(proposal !== null && { proposal }) }
    case 'refused': {
      const [code, missing] = [textFieldOf(answer, 'code'), fieldOf(answer, 'missing')]
      return { ...told, status: 'refused', ...(code && { code }), ...(Array.isArray(missing) && { missing }) }
    }
    case 'queued': {
      const approvalId = textFieldOf(answer, 'approval_id')
      const message = told.message || WAITING
      return { ...told, status: 'queued', message, ...(approvalId && { approvalId }), ...withOutput }
    }
    case 'started': {
      const started = fieldOf(answer, 'started')
      const requestId = textFieldOf(started, 'request_id')
      if (!requestId) return undefined
      const [follow, rejoin] = [textFieldOf(started, 'follow'), textFieldOf(started, 'rejoin')]
      const [linkKind, linkId] = [fieldOf(started, 'link_kind'), fieldOf(started, 'link_id')].map(textOrNull)
      return {
        ...told,
        status: 'started',
        operation: { requestId, follow, rejoin, linkKind: linkKind ?? null, linkId: linkId ?? null },
      }
    }
    case 'client': {
      const client = fieldOf(answer, 'client')
      const [action, input] = [textFieldOf(client, 'action'), fieldOf(client, 'input')]
      return action ? { ...told, status: 'client', client: { action, input: isRecord(input) ? input : {} } } : undefined
    }
    default:
      return undefined
  }
}
