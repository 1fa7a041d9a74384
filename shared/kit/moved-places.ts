import { pressedAt } from './press-age'

/** Nobody sees sooner that something else has come under the pointer, and holds back the press. */
const SEEN_AFTER_MS = 400

/**
 * Of things that people press in a list, when they took the place of others. Somebody else may add to the list, and take it back,
 * over and over: what is theirs would come under the presses that are meant for another thing.
 */
export class MovedPlaces<Key> {
  readonly #movedAt = new Map<Key, number>()

  note(before: readonly Key[], now: readonly Key[]): void {
    const at = performance.now()
    for (const [key, movedAt] of this.#movedAt) if (at - movedAt >= SEEN_AFTER_MS) this.#movedAt.delete(key)
    for (const [index, key] of now.entries()) {
      if (index < before.length && before[index] !== key) this.#movedAt.set(key, at)
    }
  }

  /** Whether the press was meant for what stood there before. That of a key goes where the keyboard is. */
  isForOther(event: MouseEvent, pressed: Key | null | undefined): boolean {
    const movedAt = pressed && this.#movedAt.get(pressed)
    return event.detail > 0 && typeof movedAt === 'number' && pressedAt(event) - movedAt < SEEN_AFTER_MS
  }
}
