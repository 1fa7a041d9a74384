import { UndrawableDiagramError } from '../engine/library'
import { diagramErrorText, friendlyParseError } from '../repair/error-text'
import { type ParseCheck, type RepairResult, repairDiagram } from '../repair/repair-diagram'
import { MermaidRenderSupersededError } from '../runtime/drawing-queue'
import type { MermaidRenderOptions } from '../runtime/style'
import type { ChosenDrawing } from './larger-drawing'

/** A whole text waits this long for a newer one. */
const DRAW_DELAY_MS = 250
/** An arriving one is drawn no more often than this. */
const ARRIVING_DELAY_MS = 300
/** A drawing may take a quarter of the time at most. */
const REST = 3

interface WantedDrawing {
  readonly text: string
  readonly options: MermaidRenderOptions
  /** More of the text is still to come. */
  readonly isArriving: boolean
}

interface DrawerHost {
  draw(text: string, options: MermaidRenderOptions): Promise<ChosenDrawing>
  /** Nobody waits for the last drawing any more. */
  release(): void
  check(text: string): Promise<ParseCheck>
  onDrawing(drawing: ChosenDrawing): void
  onFailure(failure: RepairResult): void
  /** Hears of every attempt to repair a text. */
  onRepair(result: RepairResult): void
}

/** Draws whatever one place of a page wants to show, and mends texts that can't be drawn as they are. */
export class DiagramDrawer {
  readonly #host: DrawerHost
  #timer: ReturnType<typeof setTimeout> | undefined
  /** The newest piece of an arriving text, until it is drawn. */
  #arrived: WantedDrawing | undefined
  #isDrawing = false
  #lastMs = 0
  /** Goes up whenever the results of what is under way count no more. */
  #run = 0

  constructor(host: DrawerHost) {
    this.#host = host
  }

  want(wanted: WantedDrawing): void {
    if (wanted.isArriving) {
      // A text that grows without a pause would put its drawing off for ever.
      this.#arrived = wanted
      this.#drawArriving()
      return
    }
    this.stop()
    this.#timer = setTimeout(() => void this.#draw(wanted), DRAW_DELAY_MS)
  }

  stop(): void {
    this.#run += 1
    clearTimeout(this.#timer)
    this.#timer = undefined
    this.#arrived = undefined
    this.#isDrawing = false
    this.#host.release()
  }

  #drawArriving(): void {
    if (this.#timer !== undefined || this.#isDrawing || !this.#arrived) return
    const run = this.#run
    const waitMs = Math.max(ARRIVING_DELAY_MS, REST * this.#lastMs)
    this.#timer = setTimeout(async () => {
      this.#timer = undefined
      const wanted = this.#arrived
      this.#arrived = undefined
      if (!wanted) return
      this.#isDrawing = true
      const start = performance.now()
      await this.#draw(wanted)
      if (run !== this.#run) return
      this.#lastMs = performance.now() - start
      this.#isDrawing = false
      this.#drawArriving()
    }, waitMs)
  }

  async #draw(wanted: WantedDrawing): Promise<void> {
    const run = this.#run
    const isNewest = () => run === this.#run
    try {
      await this.#attempt(wanted, isNewest)
    } catch (failure) {
      if (failure instanceof MermaidRenderSupersededError || !isNewest() || wanted.isArriving) return
      if (!(failure instanceof UndrawableDiagramError)) {
        console.warn('[MermaidRenderer] render threw after validation passed:', failure)
      }
      const error = friendlyParseError(diagramErrorText(failure))
      this.#host.onFailure({ source: wanted.text, valid: false, fixes: [], error })
    }
  }

  async #attempt({ text, options, isArriving }: WantedDrawing, isNewest: () => boolean): Promise<void> {
    const { draw, check, onDrawing, onFailure, onRepair } = this.#host
    if (!isArriving) {
      try {
        const drawing = await draw(text, options)
        if (isNewest()) onDrawing(drawing)
        return
      } catch (failure) {
        const isFinal = failure instanceof MermaidRenderSupersededError || failure instanceof UndrawableDiagramError
        if (isFinal || !isNewest() || (await check(text)).ok) throw failure
      }
    }
    if (!isNewest()) return
    const repaired = await repairDiagram(text, check, isArriving)
    if (!isNewest()) return
    onRepair(repaired)
    if (repaired.valid) {
      const drawing = await draw(repaired.source, options)
      if (isNewest()) onDrawing(drawing)
    } else if (!isArriving) onFailure(repaired)
  }
}
