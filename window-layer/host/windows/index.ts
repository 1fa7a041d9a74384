import type Gtk from 'gi://Gtk?version=3.0'
import type { HandlersOf, ShownRow, ToHost } from '../../wire'
import type { Pages } from '../pages'
import { forLive, type HostWorld } from '../world'
import { HostWindow } from './window'

export class Windows {
  readonly #live = new Map<number, HostWindow>()
  readonly #world: HostWorld
  readonly #pages: Pages
  #menu: readonly ShownRow[] = []

  constructor(world: HostWorld, pages: Pages) {
    this.#world = world
    this.#pages = pages
  }

  widgetOf(window: number | undefined): Gtk.Window | undefined {
    return window === undefined ? undefined : this.#live.get(window)?.widget
  }

  inFront(): Gtk.Window | undefined {
    return [...this.#live.values()].find(({ widget }) => widget.is_active)?.widget
  }

  destroyAll(): void {
    for (const window of this.#live.values()) window.destroy()
    this.#live.clear()
  }

  handlers(): HandlersOf<ToHost, 'window' | 'menu'> {
    const onWindow = forLive('window', this.#live)
    return {
      'window.create': (making) => {
        this.#live.set(making.window, new HostWindow(making, this.#menu, this.#world.desktop, this.#pages))
      },
      'window.command': onWindow((window, { window: id, command }) => {
        if (command !== 'destroy') return window.command(command)
        this.#live.delete(id)
        window.destroy()
      }),
      'window.dress': onWindow((window, dress) => window.dress(dress)),
      'window.place': onWindow((window, { bounds, placement }) => window.placement.place(bounds, placement)),
      'window.stack': onWindow((window, { pages }) => window.stack(pages)),
      'menu.set': ({ rows }) => {
        this.#menu = rows
        for (const window of this.#live.values()) window.setMenu(rows)
      },
    }
  }
}
