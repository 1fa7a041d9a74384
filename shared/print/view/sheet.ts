import { nap } from '@quendal/kit/nap'
import { PRESS_LASTS_MS } from '@quendal/kit/presses/times'
import { PRINT_PAPER_EVENT } from '@quendal/kit/print-paper'
import { safeFileBase } from '@quendal/kit/safe-file-base'
import { callPrint } from '../page/call-print'
import { fitTexts, fittedSelectors } from '../page/fit-text'
import { describeLostPictures } from '../page/lost-pictures'
import { isComplete, ofDocument } from '../page/unclobbered'
import { pageRulesOf, paperOf } from './page-paper'

/** As wide as a print window. */
const SHEET_WIDTH_PX = 920
/** A picture may never come. The page then prints without it, as long as the press that asked for that still counts. */
const LONGEST_LOAD_MS = PRESS_LASTS_MS - 1000

const nextFrame = () => new Promise(requestAnimationFrame)

/** The print page in its frame, in which no script runs: our page lays it out and prints it. */
export class Sheet {
  readonly #frame: HTMLIFrameElement
  readonly #fitted: readonly string[]
  readonly #closed = new AbortController()
  /** Ends when the page can be seen, although its pictures may still be on their way. */
  readonly shown: Promise<void>
  readonly #loaded: Promise<void>

  constructor(frame: HTMLIFrameElement, html: string) {
    this.#frame = frame
    this.#fitted = fittedSelectors(html)
    const loaded = new Promise((done) => frame.addEventListener('load', done, { once: true }))
    this.shown = this.#whenParsed().then(() => this.#layOut())
    this.#loaded = Promise.race([loaded, nap(LONGEST_LOAD_MS, this.#closed.signal)])
      .then(() => this.shown)
      .then(() => this.#layOut())
    // Whoever prints hears of a failure, so it needn't be reported here as well.
    for (const work of [this.shown, this.#loaded]) work.catch(() => {})
  }

  close(): void {
    this.#closed.abort()
  }

  get #page(): Document | null {
    return this.#frame.contentDocument
  }

  /** The frame tells of nothing before its last picture has come. */
  async #whenParsed(): Promise<void> {
    const isParsed = (page: Document | null) =>
      page && ofDocument(page, 'URL') !== 'about:blank' && ofDocument(page, 'readyState') !== 'loading'
    while (!isParsed(this.#page)) {
      await nextFrame()
      this.#closed.signal.throwIfAborted()
    }
  }

  /** The frame takes the size of its page, so that the view around it scrolls, and keeps the keyboard. */
  #layOut(): void {
    if (!this.#page) return
    fitTexts(this.#page, this.#fitted)
    const root = ofDocument(this.#page, 'documentElement')
    this.#frame.style.width = `${Math.max(SHEET_WIDTH_PX, root.scrollWidth)}px`
    this.#frame.style.height = `${root.scrollHeight}px`
  }

  /** Ends when the system's dialog is closed. */
  async print(title: string): Promise<void> {
    await this.#loaded
    const { contentWindow: shown } = this.#frame
    if (!shown || !this.#page) return
    // While it loads, the engine only remembers that it should print.
    if (!isComplete(this.#page)) shown.stop()
    describeLostPictures(this.#page)
    this.#layOut()
    const rules = [...ofDocument(this.#page, 'styleSheets')].flatMap(pageRulesOf)
    const ownTitle = document.title
    // The dialog takes its file name from here.
    document.title = safeFileBase(title, 'print')
    dispatchEvent(new CustomEvent(PRINT_PAPER_EVENT, { detail: JSON.stringify(paperOf(rules)) }))
    try {
      // The title and the paper arrive late at the window process.
      await nextFrame()
      await nextFrame()
      callPrint(shown)
    } finally {
      document.title = ownTitle
    }
  }
}
