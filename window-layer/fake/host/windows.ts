import type { Bounds } from '../../port'
import type { HandlersOf, ShownRow, ToHost, WindowCommand, WindowMaking, WindowState } from '../../wire'
import type { FakeWorld } from './world'

export interface HostedWindow {
  readonly making: WindowMaking
  bounds: Bounds
  placement: number
  visible: boolean
  state: WindowState
  /** The pages of its views, from the bottom up. */
  pages: readonly number[]
  /** The page that has the keyboard whenever the window has. */
  keyboard: number | null
  iconFile?: string
  background?: string
}

/** The fake's window manager: a window that is shown or restored gets the focus, and one that goes passes it on. */
export class FakeWindows {
  readonly live = new Map<number, HostedWindow>()
  menu: readonly ShownRow[] = []
  /** Whether a window that asks for the focus gets it, as it may not on a real desktop. */
  grantsFocus = true

  readonly #world: FakeWorld
  readonly #forgetPress: (page: number) => void
  /** The frontmost last. */
  #order: readonly HostedWindow[] = []

  constructor(world: FakeWorld, forgetPress: (page: number) => void) {
    this.#world = world
    this.#forgetPress = forgetPress
  }

  holding(page: number): HostedWindow | undefined {
    return [...this.live.values()].find(({ making, pages }) => making.page === page || pages.includes(page))
  }

  /** Null: another program comes to the front. */
  giveFocus(window: HostedWindow | null): void {
    if (window?.state.focused) return
    for (const other of this.live.values()) if (other.state.focused) this.change(other, { focused: false })
    if (!window) return
    this.#raise(window)
    this.change(window, { focused: true, minimized: false })
  }

  giveKeyboard(window: HostedWindow, page: number | null): void {
    if (window.keyboard === page) return
    if (window.state.focused) this.#tellKeyboard(window, false)
    window.keyboard = page
    if (window.state.focused) this.#tellKeyboard(window, true)
  }

  change(window: HostedWindow, change: Partial<WindowState>): void {
    const { focused } = window.state
    window.state = { ...window.state, ...change }
    this.#world.desktop.tell('window.state', { window: window.making.window, state: window.state })
    if (window.state.focused === focused) return
    this.#tellKeyboard(window, !focused)
    if (focused) for (const page of [window.making.page, ...window.pages]) this.#forgetPress(page)
  }

  place(window: HostedWindow, bounds: Bounds): void {
    window.bounds = bounds
    const contentSize = { width: bounds.width, height: bounds.height - this.#barHeight }
    const { placement, making } = window
    this.#world.desktop.tell('window.geometry', { window: making.window, bounds, contentSize, placement })
  }

  command(window: HostedWindow, command: WindowCommand): void {
    if (command === 'show' && !window.visible) {
      window.visible = true
      this.#world.desktop.tell('window.shown', { window: window.making.window })
    }
    if (command === 'restore') this.change(window, { minimized: false })
    if (command === 'raise') this.#raise(window)
    if (command === 'full-screen') this.change(window, { fullScreen: !window.state.fullScreen })
    if (['show', 'focus', 'restore'].includes(command) && window.visible && this.grantsFocus) this.giveFocus(window)
    if (command === 'minimize') this.change(window, { minimized: true })
    if (command === 'destroy') window.visible = false
    if (command === 'minimize' || command === 'destroy') this.#leave(window)
    if (command === 'destroy') this.live.delete(window.making.window)
  }

  handlers(): HandlersOf<ToHost, 'window' | 'menu'> {
    const onWindow =
      <Content extends { window: number }>(act: (window: HostedWindow, content: Content) => void) =>
      (content: Content) => {
        const window = this.live.get(content.window)
        if (window) act(window, content)
      }
    return {
      'window.create': (making) => this.#create(making),
      'window.command': onWindow((window, { command }) => this.command(window, command)),
      'window.dress': onWindow((window, { iconFile = window.iconFile, background = window.background }) => {
        Object.assign(window, { iconFile, background })
      }),
      'window.place': onWindow((window, { bounds, placement }) => {
        window.placement = placement
        this.place(window, bounds)
      }),
      'window.stack': onWindow((window, { pages }) => {
        window.pages = pages
        if (window.keyboard !== null && this.holding(window.keyboard) !== window) this.giveKeyboard(window, null)
      }),
      'menu.set': ({ rows }) => {
        this.menu = rows
        for (const window of this.live.values()) this.place(window, window.bounds)
      },
    }
  }

  get #barHeight(): number {
    return this.menu.length > 0 ? this.#world.computer.system.menuBarHeight : 0
  }

  #create(making: WindowMaking): void {
    const area = this.#world.computer.system.displays[0]?.workArea ?? { x: 0, y: 0, width: 0, height: 0 }
    const width = Math.max(making.contentSize.width, making.minimumSize?.width ?? 0)
    const height = Math.max(making.contentSize.height + this.#barHeight, making.minimumSize?.height ?? 0)
    const x = Math.round(area.x + (area.width - width) / 2)
    const y = Math.round(area.y + (area.height - height) / 2)
    const bounds = making.bounds ?? { x, y, width, height }
    const state = { focused: false, minimized: false, maximized: false, fullScreen: false }
    const window = { making, bounds, placement: 0, visible: false, state, pages: [], keyboard: null }
    this.live.set(making.window, window)
    this.place(window, bounds)
  }

  #raise(window: HostedWindow): void {
    this.#order = [...this.#order.filter((other) => other !== window), window]
  }

  #leave(window: HostedWindow): void {
    this.#order = this.#order.filter((other) => other !== window)
    if (window.state.focused) this.giveFocus(this.#order.at(-1) ?? null)
  }

  #tellKeyboard({ keyboard }: HostedWindow, focused: boolean): void {
    if (keyboard !== null) this.#world.desktop.tell('page.focus', { page: keyboard, focused })
  }
}
