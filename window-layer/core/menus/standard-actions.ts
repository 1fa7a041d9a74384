import type { Bounds, Clock } from '../../port'
import type { Host } from '../../wire'
import type { CoreApp } from '../app'
import type { Pages } from '../pages'
import type { CorePage } from '../pages/page'
import type { CoreWindow } from '../windows/window'
import { isEditCommand, type StandardAction } from './roles'

const areaOf = ({ width, height }: Bounds) => width * height

/** Carries out a standard row in the window that it was pressed in. */
export function standardActions(app: CoreApp, host: Host, pages: Pages, clock: Pick<Clock, 'now'>) {
  /** The page that the window is about. */
  function mainPage(window: CoreWindow): CorePage | undefined {
    const [largest] = window.views().toSorted((one, other) => areaOf(other.bounds()) - areaOf(one.bounds()))
    return pages.get((largest?.page ?? window.page).id)
  }

  return (action: StandardAction, window: CoreWindow | undefined, keyUnused: boolean): void => {
    if (action === 'quit') {
      const askedAt = clock.now()
      void pages.mayClose().then(async (may) => may && (await app.mayQuit()) && app.quit(askedAt))
    }
    if (action === 'about') {
      host.tell('dialog.show', { type: 'info', message: app.name, detail: `Version ${app.version}`, buttons: ['OK'] })
    }
    const page = window && mainPage(window)
    if (!window || !page) return
    const focused = pages.get(window.pages().find((held) => held.isFocused())?.id ?? null)
    const typedIn = (focused ?? page).id
    // Such as the chat beside an app. It must not reach a strip, whose size is fixed.
    const zoomed = focused?.isPlain === false ? focused : page
    if (isEditCommand(action)) host.tell('page.edit', { page: typedIn, command: action, keyUnused })
    else if (action === 'developer-tools') host.tell('page.developer-tools', { page: typedIn })
    else if (action === 'close') void window.closeByPerson()
    else if (action === 'minimize' || action === 'full-screen') window.command(action)
    else if (action === 'reset-zoom') pages.zoom(zoomed, null)
    else if (action === 'zoom-in') pages.zoom(zoomed, 1)
    else if (action === 'zoom-out') pages.zoom(zoomed, -1)
  }
}
