import type { Size } from '@quendal/diagrams/layouts/graph'
import { createStore } from '@quendal/kit/listeners'
import type { Viewport } from '@xyflow/react'
import type { KeptViewport } from '../arrangement/record'
import type { MeasuredFrame } from './frame'
import { holdAnchor, holdShift, type ShownGraph, type ViewPlan } from './plan'

/** What the host says of a graph that arrives piece by piece. */
export interface Opening {
  /** False while it still arrives. */
  readonly settled?: boolean
  /** With `once`, a graph that has been framed isn't framed again by itself. */
  readonly framing?: 'once'
  /** The host's own first view in that element. Nothing leaves it to the canvas. */
  firstView?(pane: Element): Viewport | undefined
}

interface ViewRequests {
  /** Another number asks for a plan, and for the move that it says. */
  readonly fitToken: number
  readonly restore?: KeptViewport
  /** Another number puts the kept view back once more. */
  readonly restoreAgain: number
  /** Whether the graph stands arranged and framed. Before, there is nothing worth a look. */
  readonly isOpened: boolean
}

export interface AfterLayout extends ShownGraph {
  readonly graphKey: string
  /** What was arranged: with the graph and its folds, how it is seen. */
  readonly runKey: string
  readonly foldsKey: string
  readonly opening: Opening | undefined
  readonly frame: MeasuredFrame | undefined
  readonly box: Size
}

interface Shown extends AfterLayout {
  readonly isSettled: boolean
  readonly at: number
}

/** Changes that follow each other faster than this are one arrival, where nobody says when the graph is complete. */
const QUICK_MS = 1500
/** A viewport that the canvas refuses must not be asked for for ever. */
const MOST_RESTORES = 3
const NEAR = 1
const NEAR_ZOOM = 0.001
/** By how much of its width a frame may have changed since a view was kept. */
const SIMILAR_WIDTH = 0.25

const isSameView = (one: KeptViewport, other: KeptViewport) =>
  Math.abs(one.x - other.x) < NEAR && Math.abs(one.y - other.y) < NEAR && Math.abs(one.zoom - other.zoom) < NEAR_ZOOM

/** Whether a kept view still shows a box, in a frame of about the same width. */
function viewSuits(
  { x, y, zoom, paneW }: KeptViewport,
  frame: MeasuredFrame,
  box: Size,
  positions: ShownGraph['positions'] | undefined,
): boolean {
  if (paneW !== undefined && Math.abs(frame.w - paneW) > paneW * SIMILAR_WIDTH) return false
  if (!positions || positions.size === 0) return true
  return [...positions.values()].some((place) => {
    const left = place.x * zoom + x
    const top = place.y * zoom + y
    return left < frame.w && left + box.width * zoom > 0 && top < frame.h && top + box.height * zoom > 0
  })
}

/**
 * Decides when the view of a graph moves by itself: it frames a graph that opens, follows one that arrives, and holds
 * still what a person looks at. Once a person has moved the view, it is theirs.
 */
export class OpeningView {
  readonly requests = createStore<ViewRequests>(
    { fitToken: 0, restoreAgain: 0, isOpened: false },
    '[graph-canvas] a view failed',
  )
  #personActed = false
  #isRestored = false
  #checksRestore = false
  #fitsAfterLayout = false
  /** The box that a person has pressed, until the layout answers that. */
  #pressed: string | undefined
  #fitRequested = false
  #override: ViewPlan | undefined
  #shown: Shown | undefined
  #firstSettledAt: number | undefined
  #lastFittedKey: string | undefined
  #keepsNextView = false
  #restores = 0

  constructor(private readonly now: () => number = () => performance.now()) {}

  /** A graph opens, with the view that was kept of it. */
  start(kept: KeptViewport | undefined, fits: boolean): void {
    this.#personActed = kept !== undefined
    this.#isRestored = kept !== undefined
    this.#checksRestore = kept !== undefined
    this.#fitsAfterLayout = kept === undefined && fits
    this.#pressed = undefined
    this.#override = undefined
    this.#shown = undefined
    this.#firstSettledAt = undefined
    this.#lastFittedKey = undefined
    this.#keepsNextView = false
    this.#restores = 0
    this.#ask({ restore: kept, isOpened: false })
  }

  get isRestored(): boolean {
    return this.#isRestored
  }

  /** Whether sizes that boxes report still count: a layout that follows each of them would never rest. */
  isOpening(opening: Opening | undefined): boolean {
    if (opening?.settled) return false
    return this.#firstSettledAt === undefined || this.now() - this.#firstSettledAt < QUICK_MS
  }

  /** The person has chosen, reset or folded something. */
  personActs(): void {
    this.#personActed = true
  }

  fitAfterLayout(): void {
    this.#isRestored = false
    this.#pressed = undefined
    this.#fitsAfterLayout = true
  }

  /** The next layout moves all but this box, as the person sees it. */
  holdAfterLayout(pressed: string): void {
    this.#isRestored = false
    this.#fitsAfterLayout = false
    this.#pressed = pressed
  }

  /** Plans anew, and forgets what was planned. A kept view would else be put back after the move. */
  refit(plan?: ViewPlan): void {
    this.#isRestored = false
    this.#override = plan
    this.#raiseFit()
  }

  /** A plan that was made already; the canvas plans itself where there is none. */
  takePlan(): ViewPlan | undefined {
    const plan = this.#override
    this.#override = undefined
    this.#fitRequested = false
    return plan
  }

  /** The canvas has done as planned. */
  planIsDone(): void {
    this.#ask({ isOpened: true })
  }

  /** Runs whenever boxes have found their places. Answers false when the kept view no longer suits. */
  afterLayout(step: AfterLayout): boolean {
    const fitKey = JSON.stringify([step.runKey, step.graphKey, step.foldsKey])
    const before = this.#shown
    const hadSettled = this.#firstSettledAt !== undefined
    const isSettled = step.opening?.settled !== false
    const now = this.now()
    this.#shown = { ...step, isSettled, at: now }
    if (isSettled) this.#firstSettledAt ??= now

    const suits = this.#checkRestore(step, isSettled)
    const frame = () => {
      this.#lastFittedKey = fitKey
      this.#raiseFit()
    }
    if (this.#fitsAfterLayout) {
      this.#fitsAfterLayout = false
      frame()
      return suits
    }

    if (this.#pressed !== undefined) {
      const from = before?.positions.get(this.#pressed)
      const to = step.positions.get(this.#pressed)
      this.#pressed = undefined
      this.#lastFittedKey = fitKey
      const move = from && to ? { dx: to.x - from.x, dy: to.y - from.y } : { dx: 0, dy: 0 }
      this.refit({ kind: 'hold', ...move, isPressed: true })
      return suits
    }

    const hasChanged = before !== undefined && before.graphKey !== step.graphKey
    const isQuick = step.opening?.settled === undefined && before !== undefined && now - before.at < QUICK_MS
    const isUnsettled = !isSettled || before?.isSettled === false
    const isArriving = hasChanged && ((!hadSettled && isUnsettled) || isQuick)
    if (isArriving && step.opening && !this.#personActed) {
      frame()
    } else if (hasChanged && this.#isRestored && (isArriving || isQuick)) {
      this.#lastFittedKey = fitKey
    } else if (hasChanged && before.positions.size > 0) {
      this.#lastFittedKey = fitKey
      const { x: dx, y: dy } = holdShift(before.positions, step.positions, holdAnchor(before, step))
      if (dx !== 0 || dy !== 0) this.refit({ kind: 'hold', dx, dy })
    } else if (step.opening && !this.#personActed) {
      const isFirst = before?.positions.size === 0 && step.positions.size > 0
      const isOther = step.opening.framing !== 'once' && fitKey !== this.#lastFittedKey
      if (isFirst || isOther) frame()
    }
    if (!this.#fitRequested) this.planIsDone()
    return suits
  }

  #checkRestore({ frame, box, positions }: AfterLayout, isSettled: boolean): boolean {
    const { restore } = this.requests.get()
    if (!this.#checksRestore || !frame || !restore || !this.#isRestored) return true
    if (isSettled) this.#checksRestore = false
    if (viewSuits(restore, frame, box, isSettled ? positions : undefined)) return true
    this.#checksRestore = false
    this.#personActed = false
    this.#isRestored = false
    this.#fitsAfterLayout = true
    this.#ask({ restore: undefined })
    return false
  }

  moveStarts(isPersons: boolean): void {
    if (!isPersons) return
    this.#personActed = true
    this.#isRestored = false
  }

  /** Answers whether the view is to be kept. */
  moveEnds(isPersons: boolean, viewport: KeptViewport): boolean {
    const { restore, restoreAgain } = this.requests.get()
    if (!isPersons && restore && this.#isRestored && !isSameView(viewport, restore) && this.#restores < MOST_RESTORES) {
      this.#restores += 1
      this.#ask({ restoreAgain: restoreAgain + 1 })
    }
    if (isPersons) return true
    const keeps = this.#keepsNextView
    this.#keepsNextView = false
    return keeps
  }

  /** To be called when the host moves the view. The new view is then kept like one that the person has chosen. */
  takeView(): void {
    this.#personActed = true
    this.#isRestored = false
    this.#checksRestore = false
    this.#fitsAfterLayout = false
    this.#keepsNextView = true
    if (this.#fitRequested) this.#override = { kind: 'hold', dx: 0, dy: 0 }
    this.#ask({ restore: undefined })
  }

  #raiseFit(): void {
    this.#fitRequested = true
    this.#ask({ fitToken: this.requests.get().fitToken + 1 })
  }

  #ask(request: Partial<ViewRequests>): void {
    this.requests.set({ ...this.requests.get(), ...request })
  }
}
