import { globalSlot } from '@quendal/kit/global-slot'
import { hearSessionChanges } from '../custody/changes'
import { forgetOnPersonChange } from '../custody/person-change'
import { custodyStoreOf } from '../custody/registry'
import type { SessionUser } from '../custody/session-view'
import type { SessionEvent } from '../custody/store'
import { heldOrUnavailable } from '../custody/unavailable'
import { authFor, dataOf } from './refusals'

interface PersonEntry {
  /** The read under way, or the last one that found a person. */
  read: Promise<SessionUser | null> | undefined
  /** Rises with every invalidation. */
  epoch: number
}

const CHANGES_OF_PERSON: readonly SessionEvent[] = ['SIGNED_IN', 'SIGNED_OUT', 'USER_UPDATED']

const personCache = () => globalSlot('quendal.auth.person-cache', () => new WeakMap<object, PersonEntry>())

function entryOf(client: object): PersonEntry {
  const known = personCache().get(client)
  if (known) return known
  const entry: PersonEntry = { read: undefined, epoch: 0 }
  personCache().set(client, entry)
  // Never stopped: the entry lives as long as its client.
  hearSessionChanges(client, (event) => {
    if (CHANGES_OF_PERSON.includes(event)) invalidatePerson(client)
  })
  // The next person's token can also come in place of the former one's, which a store takes for a renewal.
  forgetOnPersonChange(client, invalidatePerson)
  return entry
}

async function readPerson(client: object): Promise<SessionUser | null> {
  const store = custodyStoreOf(client)
  if (store) return (await heldOrUnavailable(store, 'getPerson'))?.user ?? null
  const result = await authFor('getPerson', client, 'getUser').getUser()
  if (result.error?.name === 'AuthSessionMissingError' || result.error?.status === 401) return null
  return dataOf('getPerson', result).user
}

/** The signed-in person, or null. Callers share one read; a person stays known until the session changes. */
export function getPerson(client: object): Promise<SessionUser | null> {
  const entry = entryOf(client)
  if (entry.read) return entry.read
  const { epoch } = entry
  const read = readPerson(client)
  entry.read = read
  const drop = () => {
    if (entry.epoch === epoch && entry.read === read) entry.read = undefined
  }
  read.then((person) => person ?? drop(), drop)
  return read
}

export function invalidatePerson(client: object): void {
  const entry = personCache().get(client)
  if (!entry) return
  entry.epoch += 1
  entry.read = undefined
}

/** Waits for a step that can change who is signed in, and then forgets who was. */
export async function changingPerson<Result>(client: object, step: Promise<Result>): Promise<Result> {
  const result = await step
  invalidatePerson(client)
  return result
}
