/** A diagram that waits to be drawn. */
export interface DrawTurn {
  /** Told once when its turn has come. */
  wake(): void
}

const BETWEEN_TURNS_MS = 150
/** Where the page never says that it is idle. */
const IDLE_MS = 200

/**
 * Lets the diagrams of a page be drawn before they come into view, one at a time, while the page has nothing better to do.
 * The next one waits until the last has been drawn, has failed, or has left the page.
 */
export class DrawTurns {
  readonly #queue = new Set<DrawTurn>()
  readonly #drawing = new Set<DrawTurn>()
  #isScheduled = false

  join(turn: DrawTurn): void {
    this.#queue.add(turn)
    this.#pump()
  }

  /** It is drawn now, whoever's turn it is. */
  begin(turn: DrawTurn): void {
    this.#queue.delete(turn)
    this.#drawing.add(turn)
  }

  /** It is drawn, or has nothing to draw for now. */
  end(turn: DrawTurn): void {
    this.#queue.delete(turn)
    this.#drawing.delete(turn)
    this.#pump()
  }

  #pump(): void {
    if (this.#isScheduled || this.#queue.size === 0) return
    this.#isScheduled = true
    const pass = () => this.#pass()
    if (typeof requestIdleCallback === 'undefined') setTimeout(pass, IDLE_MS)
    else requestIdleCallback(pass)
  }

  #pass(): void {
    this.#isScheduled = false
    const [next] = this.#queue
    if (next && this.#drawing.size === 0) {
      this.begin(next)
      next.wake()
    }
    if (this.#queue.size > 0) setTimeout(() => this.#pump(), BETWEEN_TURNS_MS)
  }
}
