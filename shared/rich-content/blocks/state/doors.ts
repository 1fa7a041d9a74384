import { call, createDb, DatabaseError, type Db, type FunctionDoor } from '@quendal/data'
import { isLostWrite, WITHOUT_NETWORK } from '@quendal/data/wire/lost-write'
import { withSignals } from '@quendal/kit/joined-signals'
import { isRecord, textOf } from '@quendal/kit/unknown-value'
import { withinTime } from '@quendal/kit/within-time'
import { readHostCapability } from '@quendal/rich-content/store'

const doorOf = (name: string): FunctionDoor => ({
  schema: 'chat',
  name,
  roles: ['authenticated', 'service_role'],
  registered: true,
})
const LIST = doorOf('block_state_list')
const SET = doorOf('block_state_set')

export interface BlockStateRow extends Readonly<Record<string, unknown>> {
  readonly block_key?: unknown
  readonly state?: unknown
}

/** The connection on which the states of blocks are stored; null when the host offers none. */
export async function getBlockStateDoors(): Promise<Db | null> {
  const client = await readHostCapability('kindDataClient')?.()
  return client && typeof client.schema === 'function' ? createDb({ client }) : null
}

const LONGEST_SILENCE_MS = 30_000
const timers = {
  after(ms: number, run: () => void) {
    const timer = setTimeout(run, ms)
    return () => clearTimeout(timer)
  },
}

/** Each block waits for its last request: on a network that has fallen silent, nothing would be stored any more. */
const ask = (db: Db, door: FunctionDoor, args: Readonly<Record<string, unknown>>, signal: AbortSignal) =>
  withinTime(timers, LONGEST_SILENCE_MS, 'The database', (late) =>
    withSignals([signal, late], (either) => call(db, door, args, { signal: either })),
  )

export async function listBlockStates(db: Db, messageId: string, signal: AbortSignal): Promise<BlockStateRow[]> {
  const rows = await ask(db, LIST, { p_entity_type: 'message', p_entity_ids: [messageId] }, signal)
  return Array.isArray(rows) ? rows.filter(isRecord) : []
}

interface BlockStateWrite {
  readonly messageId: string
  readonly blockKey: string
  readonly kind: string
  readonly patch: unknown
}

export function saveBlockState(db: Db, write: BlockStateWrite, signal: AbortSignal): Promise<unknown> {
  const requestId = globalThis.crypto?.randomUUID?.()
  const args = {
    p_entity_type: 'message',
    p_entity_id: write.messageId,
    p_block_key: write.blockKey,
    p_kind: write.kind,
    p_scope: 'viewer',
    p_patch: write.patch,
    p_fingerprint: write.blockKey,
    ...(requestId && { p_client_request_id: requestId }),
  }
  return ask(db, SET, args, signal)
}

export function failureText(failure: unknown): string {
  if (failure instanceof DatabaseError) {
    const text = failure.cause.message || failure.message
    return text.includes(WITHOUT_NETWORK) ? 'We could not reach your data, so nothing was saved.' : text
  }
  return failure instanceof Error ? failure.message : textOf(failure)
}

/**
 * Why a state could not be read. A function that the database doesn't declare as a read counts as a write: a lost
 * response then says that something may have been saved, and only its details say what went wrong.
 */
export function readFailureText(failure: unknown): string {
  const cause = failure instanceof DatabaseError ? failure.cause : undefined
  return (isLostWrite(cause) && cause?.details) || failureText(failure)
}
