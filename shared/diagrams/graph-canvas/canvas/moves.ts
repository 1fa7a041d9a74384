import { sharedContext } from '@quendal/kit/shared-context'

/** Long enough for a move to begin that follows a press. Animated moves are told from their beginning. */
const PRESS_MS = 500

/**
 * Tells a person's moves of the view from the program's. The library says so only of gestures on the canvas itself. The
 * tools, the minimap, a box reached by Tab and a drag at the edge move the view as a program would, and are the person's.
 */
export class ViewMoves {
  /** Until then, the next move is the person's. */
  until = 0
  /** Whether the move that runs is the person's. Nothing between moves. */
  #running: boolean | undefined
  #isHeld = false

  constructor(private readonly now: () => number = () => performance.now()) {}

  /** The person has just done what moves the view. */
  mark(): void {
    this.until = this.now() + PRESS_MS
  }

  /** All that moves until `release` is the person's. */
  hold(): void {
    this.#isHeld = true
  }

  release(): void {
    if (this.#isHeld) this.mark()
    this.#isHeld = false
  }

  /** Answers whose move begins; nothing when it has begun already. */
  begin(hasEvent: boolean): boolean | undefined {
    const isPersons = hasEvent || this.#isHeld || this.now() < this.until
    // A person can take over what the program has begun, but not the other way round.
    if (this.#running === true || this.#running === isPersons) return undefined
    this.#running = isPersons
    return isPersons
  }

  /** Answers whose move has ended. */
  end(hasEvent: boolean): boolean {
    const isPersons = hasEvent || this.#isHeld || this.#running === true || this.now() < this.until
    this.until = 0
    this.#running = undefined
    return isPersons
  }
}

/** The moves of this canvas. Nothing outside a canvas. */
export const ViewMovesContext = sharedContext<ViewMoves | undefined>('quendal.graph-canvas.view-moves', undefined)
