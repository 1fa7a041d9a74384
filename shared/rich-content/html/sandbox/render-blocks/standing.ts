import { CALM_MS } from '@quendal/kit/presses/times'
import { whenDrawn } from '@quendal/kit/when-drawn'
import { holeClipPath } from './clip-path'
import type { HoleBox, HoleView } from './views'

interface Point {
  readonly x: number
  readonly y: number
}

/** A press can wait as long for a page that is busy. One that has waited longer was meant for nobody knows what. */
const WAITS_MS = 4000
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

/** Until it is drawn: a page can hold up the picture, and the person then still sees what was there before. */
const NOT_YET = Number.POSITIVE_INFINITY

/** Knows what a block has shown where in the last moments. */
export class Standing {
  #cameAt = Number.NEGATIVE_INFINITY
  #scrolledAt = Number.NEGATIVE_INFINITY
  #keyedAt = Number.NEGATIVE_INFINITY
  #before: readonly { readonly view: HoleView; readonly until: number }[] = []
  #isDrawing = false

  constructor(
    private view: HoleView,
    private readonly onceDrawn = whenDrawn,
  ) {}

  /** The block shows something else than before. */
  came(): void {
    this.#cameAt = this.#notYet()
  }

  /** The person has turned the wheel over a block, so it is they who move what moves now. */
  scrolled(now: number): void {
    this.#scrolledAt = now
  }

  /** The keyboard has come here, and by no press. */
  focused(): void {
    this.#keyedAt = this.#notYet()
  }

  /** The person has pressed something here, so they know where they go on. */
  pressed(): void {
    this.#keyedAt = Number.NEGATIVE_INFINITY
  }

  /** Whether whoever was typing had stopped before this key, and so has seen where the keyboard is. */
  takesKey(pressedAt: number): boolean {
    if (pressedAt - this.#keyedAt >= CALM_MS) return true
    // It was still meant for what had the keyboard before.
    this.#keyedAt = Math.max(this.#keyedAt, pressedAt)
    return false
  }

  /** The block shows enough of itself again. */
  uncovered(now: number): void {
    if (!this.#isScrolling(now)) this.came()
  }

  moved(view: HoleView, now: number): void {
    const recent = this.#before.filter(({ until }) => now - until < CALM_MS + WAITS_MS)
    this.#before = this.#isScrolling(now) ? recent : [...recent, { view: this.view, until: this.#notYet() }]
    this.view = view
  }

  /** Whether the person has had the time to see what they press. */
  hasStoodAt(point: Point, pressedAt: number, now: number): boolean {
    return (
      now - pressedAt < WAITS_MS &&
      pressedAt - this.#cameAt >= CALM_MS &&
      this.#before.every(
        ({ view, until }) => pressedAt - until >= CALM_MS || (isInPlace(view, this.view) && shows(view, point)),
      )
    )
  }

  /** Whether it takes a press wherever that falls. One that was seen whole, and has only grown, does. */
  hasStoodWhole(now: number): boolean {
    const stood = (view: HoleView) => isInPlace(view, this.view) && holeClipPath(view) === undefined
    return (
      now - this.#cameAt >= CALM_MS && this.#before.every(({ view, until }) => now - until >= CALM_MS || stood(view))
    )
  }

  #notYet(): number {
    if (!this.#isDrawing) this.onceDrawn((now) => this.#drawn(now))
    this.#isDrawing = true
    return NOT_YET
  }

  #drawn(now: number): void {
    const seen = (at: number) => Math.min(at, now)
    this.#isDrawing = false
    this.#cameAt = seen(this.#cameAt)
    this.#keyedAt = seen(this.#keyedAt)
    this.#before = this.#before.map(({ view, until }) => ({ view, until: seen(until) }))
  }

  readonly #isScrolling = (now: number) => now - this.#scrolledAt < SCROLLS_MS
}
