import type { FirstScreenMode } from '@quendal/bridges/contract'
import { ageOf } from '@quendal/kit/time-since'
import type { DesktopWindow } from '@quendal/window-layer/port'
import { sendEvent } from '../channels'
import { remotePagePreferences } from '../safety'
import type { Services } from '../services'
import { whicheverWay } from '../steps'
import { focusAgain, type Home, makeOwnWindow, reviveWhenStopped } from '../windows'
import { ShownState } from './shown-state'

const TITLES: Readonly<Record<FirstScreenMode, string>> = { welcome: 'My Orvek', add: 'Add App' }

/** A window that is restored is also shown and focused: one read serves all three. */
const HOME_READ_AGAIN_AFTER_MS = 2000
/** The pictures of one list arrive in a burst. */
const FACE_ARRIVAL_MS = 50

type Host = Pick<Services, 'layer' | 'brand' | 'files' | 'lookTimes' | 'state' | 'changes'>

/** The home of the application: one window at most, on its welcome or on Add App. */
export class FirstScreenWindow implements Home {
  readonly state: ShownState
  readonly #host: Host
  readonly #everShown = new WeakSet<DesktopWindow>()
  #window: DesktopWindow | null = null
  #mode: FirstScreenMode = 'welcome'
  #picturesArriving = false

  constructor(host: Host) {
    this.#host = host
    this.state = new ShownState(host.changes, () => this.refresh())
  }

  get window(): DesktopWindow | null {
    return this.#window
  }

  get mode(): FirstScreenMode {
    return this.#mode
  }

  /** Whether this is a first screen, or was one before it closed. */
  wasFirstScreen(window: DesktopWindow): boolean {
    return this.#everShown.has(window)
  }

  /** A wish for the welcome leaves Add App as it is: the person may be typing. A stamped build has only Add App. */
  show(asked: FirstScreenMode = 'welcome'): void {
    const { brand, state } = this.#host
    const mode = brand ? 'add' : asked
    if (state.quitting) return
    if (this.#window) {
      if (mode === 'add' && this.#mode !== 'add') this.#turnTo(mode)
      focusAgain(this.#window)
    } else this.#make(mode)
  }

  backToWelcome(): void {
    if (!this.#host.brand) this.#turnTo('welcome')
  }

  /** Its page asks for the state again. */
  refresh(): void {
    if (this.#window) sendEvent(this.#window.page, 'first-screen:changed')
  }

  pictureArrived(): void {
    if (this.#picturesArriving) return
    this.#picturesArriving = true
    this.#host.layer.clock.after(FACE_ARRIVAL_MS, () => {
      this.#picturesArriving = false
      this.refresh()
    })
  }

  #turnTo(mode: FirstScreenMode): void {
    this.#mode = mode
    this.#window?.setTitle(TITLES[mode])
    this.refresh()
  }

  #make(mode: FirstScreenMode): void {
    const { files } = this.#host
    // Plain, since the engine draws only once the window shows: setting up the graphics card would keep it empty longer.
    const page = { ...remotePagePreferences(), bridge: files.bridge('first-screen'), plain: true }
    const options = { title: TITLES[mode], contentSize: { width: 960, height: 620 }, hiddenTitleBar: true, page }
    const window = makeOwnWindow(this.#host, options, { places: () => [] })
    this.#window = window
    this.#mode = mode
    this.#everShown.add(window)
    window.once('closed', () => {
      this.#window = null
    })
    this.#keepCurrent(window)
    const load = () => window.page.loadFile(files.page('index'))
    void whicheverWay(load())
    window.page.on('emptied', () => void whicheverWay(load()))
    reviveWhenStopped(this.#host.layer.clock, window, window.page, load)
  }

  #keepCurrent(window: DesktopWindow): void {
    const { layer, lookTimes } = this.#host
    let readAt = layer.clock.now()
    const readAgain = () => {
      if (ageOf(readAt, layer.clock.now()) < HOME_READ_AGAIN_AFTER_MS) return
      readAt = layer.clock.now()
      this.refresh()
    }
    for (const event of ['focus', 'shown', 'restored'] as const) window.on(event, readAgain)
    const stopLooking = layer.clock.every(lookTimes.everyMs, () => {
      if (window.isVisible() && !window.isMinimized()) readAgain()
    })
    window.once('closed', stopLooking)
  }
}
