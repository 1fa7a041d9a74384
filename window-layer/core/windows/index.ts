import type { Page, PagePreferences, View, WindowOptions, Windows } from '../../port'
import type { FromHost, HandlersOf } from '../../wire'
import type { CoreApp } from '../app'
import type { Pages } from '../pages'
import { CoreView } from './view'
import { CoreWindow, type WindowWorld } from './window'

export class CoreWindows implements Windows {
  readonly #live = new Map<number, CoreWindow>()
  readonly #app: CoreApp
  readonly #pages: Pages
  readonly #world: WindowWorld
  #lastId = 0
  #losing = false

  constructor(app: CoreApp, pages: Pages, world: Pick<WindowWorld, 'host' | 'displays' | 'menuBarHeight'>) {
    this.#app = app
    this.#pages = pages
    this.#world = {
      ...world,
      holding: (page) => this.holding(page),
      mayClose: (held, mayLose) => pages.mayClose(held, mayLose),
      remove: (window, announce) => {
        this.#live.delete(window.id)
        const wasLast = this.#live.size === 0
        announce()
        if (wasLast && this.#live.size === 0 && !this.#losing && !app.isQuitting) app.emit('all-windows-closed')
      },
    }
  }

  create(options: WindowOptions): CoreWindow {
    const window = new CoreWindow(++this.#lastId, this.#pages.create('own', options.page ?? {}), options, this.#world)
    this.#live.set(window.id, window)
    window.on('focus', () => this.#app.emit('window-focused', window))
    this.#app.emit('window-created', window)
    return window
  }

  createView(preferences: PagePreferences): View {
    return new CoreView(this.#pages.create('view', preferences), this.#world.host)
  }

  createUnseenPage(preferences: PagePreferences): Page {
    return this.#pages.create('unseen', preferences)
  }

  all(): readonly CoreWindow[] {
    return [...this.#live.values()]
  }

  get(id: number | null): CoreWindow | undefined {
    return id === null ? undefined : this.#live.get(id)
  }

  focused(): CoreWindow | null {
    return this.all().find((window) => window.isFocused()) ?? null
  }

  holding(page: Page): CoreWindow | null {
    return this.all().find((window) => window.pages().includes(page)) ?? null
  }

  /** The host has died, and every page and window with it. */
  loseAll(): void {
    this.#losing = true
    // A window's own page goes with its window, which would otherwise be told "closing" as if a person had closed it.
    const own = new Set(this.all().map(({ page }) => page))
    for (const page of this.#pages.all()) if (!own.has(page)) page.close()
    for (const window of this.all()) window.destroy()
    this.#losing = false
  }

  handlers(): Omit<HandlersOf<FromHost, 'window'>, 'window.key'> {
    return {
      'window.geometry': ({ window, bounds, contentSize, placement }) =>
        this.get(window)?.geometryChanged(bounds, contentSize, placement),
      'window.state': ({ window, state }) => this.get(window)?.stateChanged(state),
      'window.shown': ({ window }) => this.get(window)?.emit('shown'),
      'window.close-asked': ({ window }) => void this.get(window)?.closeByPerson(),
    }
  }
}
