import type { HoleBox, HoleView } from './views'

interface Point {
  readonly x: number
  readonly y: number
}

/** Two presses that belong together come faster than this, and nobody finds anything new in less. */
const STANDS_MS = 500
/** Longer than a press takes to get here, unless the page is busy. */
const REMEMBERED_MS = 2000
/** A framed page is told of a turn of the wheel, scrolls, and tells where its blocks have gone. */
const SCROLLS_MS = 250
/** Boxes are rounded. */
const SLACK = 1

const holds = ({ x, y, width, height }: HoleBox, point: Point): boolean =>
  point.x >= x && point.x <= x + width && point.y >= y && point.y <= y + height

const shows = ({ rect, clip = rect, occluders = [] }: HoleView, point: Point): boolean =>
  holds(clip, point) && !occluders.some((cover) => holds(cover, point))

/** One that has only grown has not moved. */
const isInPlace = ({ rect }: HoleView, { rect: other }: HoleView): boolean =>
  (['x', 'y', 'width'] as const).every((side) => Math.abs(rect[side] - other[side]) <= SLACK)

/** Knows what a block has shown where in the last moments. */
export class Standing {
  #cameAt = Number.NEGATIVE_INFINITY
  #scrolledAt = Number.NEGATIVE_INFINITY
  #keyedAt = Number.NEGATIVE_INFINITY
  #before: readonly { readonly view: HoleView; readonly until: number }[] = []
  /** Until when the last view was there that is no longer among them. */
  #forgottenUntil = Number.NEGATIVE_INFINITY

  constructor(private view: HoleView) {}

  /** The block shows something else than before. */
  came(now: number): void {
    this.#cameAt = now
  }

  /** The person has turned the wheel over a block, so it is they who move what moves now. */
  scrolled(now: number): void {
    this.#scrolledAt = now
  }

  /** The page has moved the keyboard here, or a key has come that was still meant for what had it before. */
  keyed(now: number): void {
    this.#keyedAt = Math.max(this.#keyedAt, now)
  }

  /** Whether whoever was typing had stopped by then, and so had seen where the keyboard is. */
  takesKeys(typedAt: number): boolean {
    return typedAt - this.#keyedAt >= STANDS_MS
  }

  /** The block shows enough of itself again. */
  uncovered(now: number): void {
    if (!this.#isScrolling(now)) this.came(now)
  }

  moved(view: HoleView, now: number): void {
    const recent = this.#before.filter(({ until }) => now - until < REMEMBERED_MS)
    this.#forgottenUntil = this.#before.at(-recent.length - 1)?.until ?? this.#forgottenUntil
    this.#before = this.#isScrolling(now) ? recent : [...recent, { view: this.view, until: now }]
    this.view = view
  }

  /** Whether the person had had the time to see what they pressed. A busy page hears of a press late. */
  hasStoodAt(point: Point, pressedAt: number): boolean {
    return (
      pressedAt - Math.max(this.#cameAt, this.#forgottenUntil) >= STANDS_MS &&
      this.#before.every(
        ({ view, until }) => pressedAt - until >= STANDS_MS || (isInPlace(view, this.view) && shows(view, point)),
      )
    )
  }

  readonly #isScrolling = (now: number) => now - this.#scrolledAt < SCROLLS_MS
}
