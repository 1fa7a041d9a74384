import { pressedAt } from '@quendal/kit/press-age'

/** Nobody sees sooner that something else has come under the pointer, and holds back the press. */
const SEEN_AFTER_MS = 400

/**
 * Of things that people press in a list, when they took the place of others. Anybody can share an app with somebody, and take
 * it back, over and over: it would come under the presses that are meant for another one.
 */
export class MovedPlaces {
  readonly #movedAt = new WeakMap<Element, number>()

  note(before: readonly Element[], now: readonly Element[]): void {
    for (const [index, element] of now.entries()) {
      if (before[index] && before[index] !== element) this.#movedAt.set(element, performance.now())
    }
  }

  /** Whether the press was meant for what stood there before. That of a key goes where the keyboard is. */
  isForOther(event: MouseEvent, pressed: Element | null | undefined): boolean {
    const movedAt = pressed && this.#movedAt.get(pressed)
    return event.detail > 0 && typeof movedAt === 'number' && pressedAt(event) - movedAt < SEEN_AFTER_MS
  }
}
