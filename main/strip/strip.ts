import type { ListBox } from '@quendal/bridges/contract'
import type { Bounds, DesktopWindow, Page, Size, View } from '@quendal/window-layer/port'
import { sendEvent } from '../channels'
import { guardWindow, remotePagePreferences } from '../safety'
import type { Services } from '../services'
import { whicheverWay } from '../steps'
import { POINTER_PRESSES } from '../using-input'
import { groundColor, reviveWhenStopped } from '../windows'

/** The strip's height in the pixels of its page. */
export const STRIP_HEIGHT = 36

/** The strip's height in the pixels of its window, which differ on a desktop with large text. */
export const stripHeight = (textScale: number) => Math.round(STRIP_HEIGHT * textScale)
const STRIP_PROFILE = 'my-orvek-strip'

/** When the app's page gets the keyboard this soon after its window came to the front, the page itself was pressed. */
const PAGE_PRESS_MS = 400
/** The longest that an open list waits for its window to come forward. */
const KEYBOARD_WAIT_MS = 400

/** As the strip's page colours it. */
const barColor = (app: Services['layer']['app']) => (app.isDark() ? groundColor(app) : '#f6f7f9')

/**
 * The strip is a bar across the window. With its list open it covers that list's box alone, so that the page beside it
 * can be pressed.
 */
export function stripBounds(content: Size, openList: ListBox | null, textScale = 1): Bounds {
  const height = stripHeight(textScale)
  if (!openList) return { x: 0, y: 0, width: content.width, height }
  const fitted = (side: keyof Size) => Math.min(content[side], Math.max(height, Math.ceil(openList[side] * textScale)))
  return { x: 0, y: 0, width: fitted('width'), height: fitted('height') }
}

/** The app switcher along the top of an app's window. It ends with the window. */
export class Strip {
  readonly #layer: Services['layer']
  readonly #files: Services['files']
  readonly #window: DesktopWindow
  readonly #view: View
  /** The file of the window's own page; null once that is loaded. */
  #framePage: string | null
  #listOpen = false
  #listBox: ListBox = { width: 0, height: 0 }
  #windowFocusedAt = 0
  /** Set while the window is being brought forward for the open list. It stops the waiting for that. */
  #stopActivating: (() => void) | null = null

  constructor({ layer, files }: Pick<Services, 'layer' | 'files'>, window: DesktopWindow) {
    this.#layer = layer
    this.#files = files
    this.#window = window
    this.#framePage = files.page('frame')
    const preferences = remotePagePreferences(STRIP_PROFILE)
    // One page process for all strips: a process for each would double the time to open several windows.
    this.#view = layer.windows.createView({
      ...preferences,
      bridge: files.bridge('strip'),
      processGroup: 'strips',
      plain: true,
    })
    guardWindow(layer, this.#view, { places: () => [] })
    this.#raise()
    this.page.once('input', () => this.#continueBar())
    window.on('resized', () => this.#layout())
    window.on('focus', () => {
      this.#windowFocusedAt = layer.clock.now()
    })
    window.once('closed', () => {
      this.#stopActivating?.()
      this.page.close()
    })
    this.#layout()
    void whicheverWay(this.#load())
    this.page.on('process-ended', () => this.setOpen(false))
    reviveWhenStopped(layer.clock, window, this.page, () => this.#load())
    reviveWhenStopped(layer.clock, window, window.page, () => window.page.loadFile(files.page('frame')))
  }

  get page(): Page {
    return this.#view.page
  }

  isOpen(): boolean {
    return this.#listOpen
  }

  /** Opens or closes the list. `box` is the room that it needs; without one, the last counts. */
  setOpen(open: boolean, box?: ListBox): void {
    if (this.#window.isDestroyed()) return
    this.#listOpen = open
    if (box) this.#listBox = box
    this.#layout()
    if (!open) return
    this.#continueBar()
    this.#raise()
    this.#takeKeyboard()
  }

  /** Says that the app is on its way, until the first picture of its page covers that. */
  showWaiting(): void {
    this.#loadFrame()
  }

  /** A press in the app's page closes the list. */
  watchPage(page: Page): void {
    page.on('focus', () => {
      if (this.#layer.clock.now() - this.#windowFocusedAt < PAGE_PRESS_MS) this.#closeList()
      else if (this.#holdsKeyboard()) this.page.focus()
    })
    page.on('input', (kind) => {
      if (POINTER_PRESSES.has(kind)) this.#closeList()
    })
  }

  /** The strip's page asks for its state again. */
  changed(): void {
    sendEvent(this.page, 'strip:changed')
  }

  #load(): Promise<void> {
    return this.page.loadFile(this.#files.page('strip'))
  }

  #holdsKeyboard(): boolean {
    return this.#listOpen && this.#stopActivating === null
  }

  #closeList(): void {
    if (this.#holdsKeyboard()) sendEvent(this.page, 'strip:close')
  }

  /**
   * Beside an open list the window's own page continues the bar. It shows nowhere else once the app is drawn, so no
   * window waits for it at its opening.
   */
  #continueBar(): void {
    // Until that page has drawn, the window's ground shows in its place, and would end the bar at the list's edge.
    if (this.#framePage) this.#window.setBackground(barColor(this.#layer.app))
    this.#loadFrame()
  }

  #loadFrame(): void {
    if (this.#framePage) void whicheverWay(this.#window.page.loadFile(this.#framePage))
    this.#framePage = null
  }

  #raise(): void {
    this.#window.addView(this.#view)
    // The background has to be set after each adding, which makes the view opaque again.
    this.#view.setBackground('#00000000')
  }

  #layout(): void {
    const openList = this.#listOpen ? this.#listBox : null
    this.#view.setBounds(stripBounds(this.#window.contentSize(), openList, this.#layer.app.textScale()))
  }

  #takeKeyboard(): void {
    const window = this.#window
    const focusList = () => {
      this.#stopActivating?.()
      this.#stopActivating = null
      this.#windowFocusedAt = 0
      if (this.#listOpen) this.page.focus()
    }
    if (window.isFocused()) {
      focusList()
      return
    }

    this.#stopActivating?.()
    let nextTurn: NodeJS.Immediate | undefined
    // When a window comes forward, it first gives the keyboard back to the view that had it, so the list takes it a
    // turn later.
    const unlisten = window.once('focus', () => {
      nextTurn = setImmediate(focusList)
    })
    const cancelWait = this.#layer.clock.after(KEYBOARD_WAIT_MS, focusList)
    this.#stopActivating = () => {
      unlisten()
      cancelWait()
      clearImmediate(nextTurn)
    }
    window.focus()
  }
}
