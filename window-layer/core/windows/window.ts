import { Emitter } from '../../emitter'
import type { Bounds, DesktopWindow, Displays, Page, Size, View, WindowEvents, WindowOptions } from '../../port'
import type { Host, WindowCommand, WindowState } from '../../wire'
import type { CorePage } from '../pages/page'
import { wholePixels } from './view'

const DEFAULT_SIZE: Size = { width: 800, height: 600 }
const AT_REST: WindowState = { focused: false, minimized: false, maximized: false, fullScreen: false }

export interface WindowWorld {
  readonly host: Host
  readonly displays: Displays
  menuBarHeight(): number
  holding(page: Page): DesktopWindow | null
  mayClose(pages: readonly Page[], mayLose?: boolean): Promise<boolean>
  /** The window no longer counts; `announce` tells its own listeners. */
  remove(window: CoreWindow, announce: () => void): void
}

const sameSize = (one: Size, other: Size) => one.width === other.width && one.height === other.height

function centred({ width, height }: Size, area: Bounds): Bounds {
  return { x: area.x + (area.width - width) / 2, y: area.y + (area.height - height) / 2, width, height }
}

/**
 * A window as the desktop process knows it. Its bounds are the corner of its frame with the size inside the
 * frame (menu bar included): the one pair that a window manager gives back as it was set, so nothing drifts.
 */
export class CoreWindow extends Emitter<WindowEvents> implements DesktopWindow {
  readonly id: number
  readonly page: CorePage

  readonly #world: WindowWorld
  readonly #minimumSize: Size
  /** From the bottom up, each with the way to stop watching its page. */
  readonly #views = new Map<View, () => void>()
  #life: 'open' | 'closing' | 'destroyed' = 'open'
  #title: string
  #visible = false
  #state = AT_REST
  #bounds: Bounds
  #normalBounds: Bounds
  #contentSize: Size
  /** The geometry that listeners last heard of. */
  #told: { readonly bounds: Bounds; readonly contentSize: Size }
  #placement = 0

  constructor(id: number, page: CorePage, options: WindowOptions, world: WindowWorld) {
    super()
    const { title, contentSize = DEFAULT_SIZE, minimumSize, taskbarId, iconFile, background } = options
    this.id = id
    this.page = page
    this.#world = world
    this.#title = title
    this.#minimumSize = minimumSize ?? { width: 1, height: 1 }
    const size = { width: contentSize.width, height: contentSize.height + world.menuBarHeight() }
    this.#bounds = this.#possible(options.bounds ?? centred(size, world.displays.primary().workArea))
    this.#normalBounds = this.#bounds
    this.#contentSize = this.#contentOf(this.#bounds)
    this.#told = { bounds: this.#bounds, contentSize: this.#contentSize }

    const bounds = options.bounds && this.#bounds
    world.host.tell('window.create', { window: id, page: page.id, title, bounds, contentSize, minimumSize, taskbarId })
    if (iconFile !== undefined) this.setIcon(iconFile)
    if (background !== undefined) this.setBackground(background)
    // The engine paints nothing in a hidden window, so a parsed document is the nearest thing to a first picture.
    page.once('document-ready', () => this.emit('ready-to-show'))
    page.once('destroyed', () => this.close())
  }

  show(): void {
    this.#visible = !this.isDestroyed()
    this.command('show')
  }

  focus(): void {
    if (this.#visible) this.command('focus')
  }

  minimize(): void {
    this.command('minimize')
  }

  restore(): void {
    this.command('restore')
  }

  moveToTop(): void {
    this.command('raise')
  }

  close(): void {
    if (this.#life !== 'open') return
    this.#life = 'closing'
    this.emit('closing')
    this.destroy()
  }

  mayClose(mayLose?: boolean): Promise<boolean> {
    return this.#world.mayClose(this.pages(), mayLose)
  }

  async closeByPerson(): Promise<void> {
    if (await this.mayClose()) this.close()
  }

  destroy(): void {
    if (this.isDestroyed()) return
    this.command('destroy')
    this.#life = 'destroyed'
    this.#visible = false
    this.#state = AT_REST
    for (const unwatch of this.#views.values()) unwatch()
    this.#views.clear()
    this.#world.remove(this, () => {
      this.page.close()
      this.emit('closed')
    })
    this.forgetListeners()
  }

  isVisible(): boolean {
    return this.#visible
  }

  isMinimized(): boolean {
    return this.#state.minimized
  }

  isFullScreen(): boolean {
    return this.#state.fullScreen
  }

  isFocused(): boolean {
    return this.#state.focused
  }

  isDestroyed(): boolean {
    return this.#life === 'destroyed'
  }

  title(): string {
    return this.#title
  }

  setTitle(title: string): void {
    if (this.isDestroyed()) return
    this.#title = title
    this.#world.host.tell('window.dress', { window: this.id, title })
  }

  setIcon(iconFile: string): void {
    this.#world.host.tell('window.dress', { window: this.id, iconFile })
  }

  setBackground(background: string): void {
    this.#world.host.tell('window.dress', { window: this.id, background })
  }

  bounds(): Bounds {
    return this.#bounds
  }

  normalBounds(): Bounds {
    return this.#normalBounds
  }

  setBounds(bounds: Bounds): void {
    if (this.isDestroyed()) return
    this.#bounds = this.#possible(bounds)
    this.#normalBounds = this.#bounds
    this.#contentSize = this.#contentOf(this.#bounds)
    this.#world.host.tell('window.place', { window: this.id, bounds: this.#bounds, placement: ++this.#placement })
  }

  contentSize(): Size {
    return this.#contentSize
  }

  addView(view: View): void {
    if (this.isDestroyed() || view.page.isDestroyed()) return
    const holder = this.#world.holding(view.page)
    if (holder !== this) holder?.removeView(view)
    const unwatch = this.#views.get(view) ?? view.page.once('destroyed', () => this.removeView(view))
    this.#views.delete(view)
    this.#views.set(view, unwatch)
    this.#stackChanged()
  }

  removeView(view: View): void {
    this.#views.get(view)?.()
    if (this.#views.delete(view)) this.#stackChanged()
  }

  views(): readonly View[] {
    return [...this.#views.keys()]
  }

  /** Its own page and those of its views. */
  pages(): readonly Page[] {
    return [this.page, ...this.views().map(({ page }) => page)]
  }

  command(command: WindowCommand): void {
    this.#world.host.tell('window.command', { window: this.id, command })
  }

  geometryChanged(bounds: Bounds, contentSize: Size, placement: number): void {
    // A report from before the latest `setBounds` would undo it.
    if (placement !== this.#placement) return
    const told = this.#told
    const { minimized, maximized, fullScreen } = this.#state
    this.#bounds = bounds
    this.#contentSize = contentSize
    this.#told = { bounds, contentSize }
    if (!minimized && !maximized && !fullScreen) this.#normalBounds = bounds
    if (bounds.x !== told.bounds.x || bounds.y !== told.bounds.y) this.emit('moved')
    if (!sameSize(bounds, told.bounds) || !sameSize(contentSize, told.contentSize)) this.emit('resized')
  }

  stateChanged(state: WindowState): void {
    const before = this.#state
    this.#state = state
    if (before.minimized && !state.minimized) this.emit('restored')
    if (before.focused !== state.focused) this.emit(state.focused ? 'focus' : 'blur')
  }

  #stackChanged(): void {
    this.#world.host.tell('window.stack', { window: this.id, pages: this.views().map(({ page }) => page.id) })
  }

  #possible(bounds: Bounds): Bounds {
    const { width, height } = this.#minimumSize
    return wholePixels({ ...bounds, width: Math.max(bounds.width, width), height: Math.max(bounds.height, height) })
  }

  #contentOf({ width, height }: Size): Size {
    return { width, height: Math.max(0, height - this.#world.menuBarHeight()) }
  }
}
