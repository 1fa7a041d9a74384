/*
 * Settles which organization a save belongs to. A host's port may name one together with its
 * reason, and that pair is checked before it is handed on. Separately, the connection's active
 * organization can be taken, with a wait while it loads and a refusal when there is none.
 */
import type { Db } from './db'
import { DoorRefusedError } from './errors'

/** The organization that a host names for a save, with its reason. */
export interface NamedOrganization {
  readonly organizationId: string
  readonly organizationFrom: string
}

export type SaveOrganization = () =>
  | NamedOrganization
  | null
  | undefined
  | Promise<NamedOrganization | null | undefined>

export function checkedNamedOrganization({ organizationId, organizationFrom }: NamedOrganization): NamedOrganization {
  // An id of spaces only becomes empty here and is refused below.
  const id = typeof organizationId === 'string' ? organizationId.trim() : ''
  if (!id || !organizationFrom) {
    throw new Error('A save that names an organization names it and its reason (organization rule 3).')
  }
  return { organizationId: id, organizationFrom }
}

export async function namedOrganizationOf(port?: SaveOrganization | null): Promise<NamedOrganization | null> {
  const named = await port?.()
  return named ? checkedNamedOrganization(named) : null
}

/** Read once when a save starts, so that a switch of organization during the save cannot split it. */
export async function activeOrganizationOfSave(
  db: Db,
  door: string,
  words: Readonly<Record<Db['role'], string>>,
): Promise<string> {
  const active = db.activeOrganization()
  if (active) return active
  // No flag is set here, so this refusal counts as a defect in the calling code.
  if (db.role === 'service') throw new DoorRefusedError(door, words.service)
  let reason = words.user
  try {
    const loaded = await db.whenActiveOrganization?.()
    if (loaded) return loaded
  } catch (failure) {
    // The host's own words replace the general ones; a load that yields null keeps `words.user`.
    if (failure instanceof Error && failure.message) reason = failure.message
  }
  throw new DoorRefusedError(door, reason, { noOrganization: true })
}

export const NO_ACTIVE_ORGANIZATION =
  "no organization is active: the page's host registers one (bindHostDb({ organization }))"
