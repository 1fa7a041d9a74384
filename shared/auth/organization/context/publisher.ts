import { IDLE_ORGANIZATION_SNAPSHOT, isSettled, type OrganizationSnapshot } from './snapshot'

/** The current snapshot, and everyone who follows it or waits for it to settle. */
export class SnapshotPublisher {
  current = IDLE_ORGANIZATION_SNAPSHOT
  /** The current one, or during a load the one before it. */
  lastSettled = IDLE_ORGANIZATION_SNAPSHOT
  closed = false
  readonly #listeners = new Set<() => void>()
  readonly #onSettled: () => void
  #settling = Promise.withResolvers<void>()

  constructor(onSettled: () => void) {
    this.#onSettled = onSettled
  }

  subscribe(listener: () => void): () => void {
    this.#listeners.add(listener)
    return () => void this.#listeners.delete(listener)
  }

  publish(snapshot: OrganizationSnapshot): void {
    if (this.closed) return
    this.current = Object.freeze({ ...snapshot })
    if (isSettled(snapshot)) {
      this.lastSettled = this.current
      this.#settling.resolve()
      this.#settling = Promise.withResolvers()
      this.#onSettled()
    }
    for (const listener of [...this.#listeners]) listener()
  }

  amend(changes: Partial<OrganizationSnapshot>): void {
    this.publish({ ...this.current, ...changes })
  }

  /** Waits until no load is under way any more. */
  async resolved(): Promise<OrganizationSnapshot> {
    while (this.current.status === 'resolving' && !this.closed) await this.#settling.promise
    return this.current
  }

  close(): void {
    this.closed = true
    this.#listeners.clear()
    this.#settling.resolve()
  }
}
