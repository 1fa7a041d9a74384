import { type BlockStateRow, getBlockStateDoors, listBlockStates } from './doors'
import { currentPerson, signalOfPerson } from './person'

let lastMoment = 0

/** Rises with each call, which puts reads and changes in their order. */
export const nextMoment = (): number => ++lastMoment

export interface SavedStates {
  readonly beganAt: number
  readonly rows: readonly BlockStateRow[]
}

const reads = new Map<string, Promise<SavedStates | undefined>>()

async function readNow(messageId: string, beganAt: number): Promise<SavedStates | undefined> {
  const signal = signalOfPerson()
  const db = await getBlockStateDoors()
  return db ? { beganAt, rows: await listBlockStates(db, messageId, signal) } : undefined
}

/** All states of a message; nothing without a connection. Its blocks, which all ask at once, share one read. */
export function readSavedStates(messageId: string): Promise<SavedStates | undefined> {
  // Nobody is shown what another person did, whose read may still be on its way.
  const key = JSON.stringify([currentPerson(), messageId])
  const running = reads.get(key)
  if (running) return running
  const read = readNow(messageId, nextMoment()).finally(() => reads.delete(key))
  reads.set(key, read)
  return read
}
