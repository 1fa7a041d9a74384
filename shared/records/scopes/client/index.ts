import type { DoorCall } from '../../doors'
import { scopeReads } from './reads'
import { scopeWrites } from './writes'

/** Reads and writes an organization's context: its scope types, their scopes, their fields and the values. */
export function createScopesClient(call: DoorCall) {
  const reads = scopeReads(call)
  return { ...reads, ...scopeWrites(call, reads.fields) }
}

export type ScopesClient = ReturnType<typeof createScopesClient>
