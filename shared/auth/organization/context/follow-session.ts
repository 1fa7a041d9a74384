/*
 * Ties the organization context to the session of its client. Signing out stops the load under
 * way, clears the held choice and publishes the signed-out snapshot, in that order, so that a late
 * load cannot bring the person back. Other events lead to a load only when the snapshot does not
 * already serve the person.
 */
import { onSessionChange } from '../../session/session'
import type { OrganizationLoader } from './loader'
import type { SnapshotPublisher } from './publisher'
import type { LoadSources } from './read'
import { type OrganizationSnapshot, SIGNED_OUT } from './snapshot'

const needsLoad = ({ status, error }: OrganizationSnapshot) =>
  status === 'error' || (status === 'none' && error === 'signed-out')

/** Keeps the context up to date when somebody signs in or out. Returns the function that stops it. */
export function followSession({ client, held }: LoadSources, snapshots: SnapshotPublisher, loader: OrganizationLoader) {
  async function reloadWhenNeeded(userId: string): Promise<void> {
    const waited = loader.underWay !== undefined
    // A loop, because a newer load may have taken the place of the one awaited.
    while (loader.underWay) await loader.underWay
    const now = snapshots.current
    if (now.userId !== userId || (waited ? now.status === 'error' : needsLoad(now))) await loader.load()
  }

  return onSessionChange(client, (event, session) => {
    if (event === 'SIGNED_OUT' || !session) {
      loader.abandon()
      held.clear()
      snapshots.publish(SIGNED_OUT)
      return
    }
    const signsIn = event === 'SIGNED_IN' || event === 'INITIAL_SESSION'
    const renews = event === 'TOKEN_REFRESHED' || event === 'USER_UPDATED'
    // A renewed token does not start a context that is still idle; signing in does.
    const concernsUs = snapshots.current.userId !== null || needsLoad(snapshots.current)
    if (signsIn || (renews && concernsUs)) void reloadWhenNeeded(session.user.id)
  })
}
