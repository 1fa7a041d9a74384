// Notes and comments belong to the application around: it says who is signed in, and which connection reaches them.
import type { BackendClient } from '@quendal/data/rest/client'
import { awaitHostLoader, readHostCapability, warnHostMissing } from '@quendal/rich-content/host'
import { SidecarError } from './sidecar-error'

type Later<Value> = Value | Promise<Value>
type Maybe<Value> = Value | null | undefined

export interface AnnotationAccess {
  db(): Later<BackendClient>
  commentDb(): Later<BackendClient>
  userId(): Maybe<string>
  hasSession(): Later<boolean>
  /** False while requests go out without the session. */
  sessionAttached(): boolean
  /** Writes links between records. */
  associations: unknown
  canActOn(entityType: string, id: string, role: string): Later<unknown>
  /** The titles of records of one type, by their ids. */
  titlesOf(entityType: string, ids: readonly string[]): Promise<ReadonlyMap<string, string>>
}

declare module '@quendal/rich-content/store' {
  interface HostCapabilities {
    annotations: Partial<AnnotationAccess>
  }
}

/** Whoever sees such a record may comment on it. */
const OPEN_TO_COMMENTS = ['record', 'hr_review_cycle']

/**
 * Asked anew on each call, so that what a host provides later is found. The empty object lets
 * callers reach for a member and go on to their fallback.
 */
export const annotationAccess = (): Partial<AnnotationAccess> => readHostCapability('annotations') ?? {}

export async function annotationsDb(): Promise<BackendClient> {
  await awaitHostLoader()
  // The annotations' own connection comes first, then the general data client; with neither, the
  // call throws instead of returning null.
  const db = (await annotationAccess().db?.()) ?? (await readHostCapability('kindDataClient')?.())
  if (db) return db
  warnHostMissing('annotations.db', 'notes and comments cannot reach the database in this app')
  const raw = new Error('The host gives no connection to the database.')
  throw new SidecarError("Notes and comments aren't available in this app.", { raw, retryable: false })
}

/**
 * Comments use the connection for notes unless the host names another, and fail in the same way
 * when there is none.
 */
export const commentDb = async (): Promise<BackendClient> =>
  (await annotationAccess().commentDb?.()) ?? (await annotationsDb())

export const annotationsUserId = (): string | null =>
  annotationAccess().userId?.() ?? readHostCapability('kindViewer')?.actorId() ?? null

export async function annotationsHasSession(): Promise<boolean> {
  // A host that has yet to come would seem to have nobody signed in.
  await awaitHostLoader()
  // Only null or undefined moves on to the next source, so a host's false is final. As a last
  // resort, a known user id counts as a session.
  const hasSession = await annotationAccess().hasSession?.()
  return hasSession ?? readHostCapability('sessionReady')?.hasSession() ?? annotationsUserId() !== null
}

/**
 * Answers at once, without waiting for the host, and assumes true when nobody says otherwise.
 */
export const annotationsSessionAttached = (): boolean =>
  annotationAccess().sessionAttached?.() ?? readHostCapability('sessionReady')?.hasSession() ?? true

/**
 * Nothing but a literal true selects the admin function; a missing capability gives the ordinary
 * one.
 */
export const commentListFunction = (): 'cmt_list_admin' | 'cmt_list' =>
  readHostCapability('adminLaneOpen')?.() === true ? 'cmt_list_admin' : 'cmt_list'

export function annotationsAssociations(): unknown {
  const { associations } = annotationAccess()
  if (associations) return associations
  warnHostMissing('annotations.associations', 'linking a record and rewriting a highlight are unavailable')
  return null
}

export const canActOn = async (entityType: string, id: string, role: string): Promise<unknown> =>
  (await annotationAccess().canActOn?.(entityType, id, role)) ?? false

/**
 * The session comes first, since nobody comments without one. Then a host without its own rule, or
 * a record type from the open list, admits whoever is signed in; other records need the commenter
 * role.
 */
export async function canComment(entityType: string, id: string): Promise<boolean> {
  let signedIn = false
  try {
    signedIn = annotationsSessionAttached() && (await annotationsHasSession())
    if (!signedIn) return false
    if (!annotationAccess().canActOn || OPEN_TO_COMMENTS.includes(entityType)) return true
    // The host's answer is untyped, so a merely truthy value doesn't count as consent.
    return (await canActOn(entityType, id, 'commenter')) === true
  } catch (failure) {
    console.warn(`[annotations] could not ask whether this ${entityType} takes comments`, failure)
    // The result depends on which question failed: false if it was the one about the session, true
    // if the session was confirmed and the role check threw.
    return signedIn
  }
}
