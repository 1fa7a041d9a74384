import type { OrganizationDatabase } from '../database'
import { favoritesFirst, inNameOrder } from '../memberships'
import type { SnapshotPublisher } from './publisher'

/** The writes under way for one organization, and where it stands among the stored favourites (-1: nowhere). */
interface Unconfirmed {
  writes: number
  storedAt: number
}

/** The favourites of a context. A change shows at once, and is taken back when it cannot be stored. */
export class Favourites {
  readonly #snapshots: SnapshotPublisher
  readonly #database: Promise<OrganizationDatabase>
  readonly #unconfirmed = new Map<string, Unconfirmed>()

  constructor(snapshots: SnapshotPublisher, database: Promise<OrganizationDatabase>) {
    this.#snapshots = snapshots
    this.#database = database
  }

  async read(): Promise<readonly string[]> {
    const { userId } = this.#snapshots.current
    const favourites = await (await this.#database).listFavouriteOrganizations()
    if (this.#snapshots.current.userId === userId) this.#show(favourites)
    return favourites
  }

  async set(id: string, on: boolean): Promise<void> {
    const { userId, favourites } = this.#snapshots.current
    const change = this.#unconfirmed.get(id) ?? { writes: 0, storedAt: favourites.indexOf(id) }
    this.#unconfirmed.set(id, change)
    change.writes += 1
    const place = on ? favourites.length : -1
    this.#place(id, place)
    try {
      await (await this.#database).setOrganizationFavourite(id, on)
      change.storedAt = place
    } finally {
      change.writes -= 1
      if (change.writes === 0) {
        this.#unconfirmed.delete(id)
        const now = this.#snapshots.current
        // Only this organization is put right: others may have been changed meanwhile.
        if (now.userId === userId && now.favourites.includes(id) !== change.storedAt >= 0)
          this.#place(id, change.storedAt)
      }
    }
  }

  #place(id: string, index: number): void {
    const others = this.#snapshots.current.favourites.filter((other) => other !== id)
    this.#show(index < 0 ? others : others.toSpliced(index, 0, id))
  }

  #show(favourites: readonly string[]): void {
    // Sorted by name first, or a former favourite would stay ahead of its group.
    const memberships = favoritesFirst(inNameOrder(this.#snapshots.current.memberships), favourites)
    this.#snapshots.amend({ favourites, memberships })
  }
}
