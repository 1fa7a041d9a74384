import type { Bounds, Clock } from '../../port'
import type { Host } from '../../wire'
import type { CoreApp } from '../app'
import type { Pages } from '../pages'
import type { CorePage } from '../pages/page'
import type { CoreWindow } from '../windows/window'
import { isEditCommand, type StandardAction } from './roles'

const ZOOM_STEP = 1.1
const MOST_ZOOM_STEPS = 11
const LEAST_ZOOM_STEPS = -7

const areaOf = ({ width, height }: Bounds) => width * height

/** Carries out a standard row in the window that it was pressed in. */
export function standardActions(app: CoreApp, host: Host, pages: Pages, clock: Pick<Clock, 'now'>) {
  /** The page that the window is about: zoom must not reach a strip, whose size is fixed. */
  function mainPage(window: CoreWindow): CorePage | undefined {
    const [largest] = window.views().toSorted((one, other) => areaOf(other.bounds()) - areaOf(one.bounds()))
    return pages.get((largest?.page ?? window.page).id)
  }

  function zoom(page: CorePage, steps: number): void {
    page.zoomSteps = Math.min(MOST_ZOOM_STEPS, Math.max(LEAST_ZOOM_STEPS, steps))
    host.tell('page.zoom', { page: page.id, factor: ZOOM_STEP ** page.zoomSteps })
  }

  return (action: StandardAction, window: CoreWindow | undefined, keyUnused: boolean): void => {
    if (action === 'quit') {
      const askedAt = clock.now()
      void pages.mayClose().then((may) => may && app.quit(askedAt))
    }
    if (action === 'about') {
      host.tell('dialog.show', { type: 'info', message: app.name, detail: `Version ${app.version}`, buttons: ['OK'] })
    }
    const page = window && mainPage(window)
    if (!window || !page) return
    const typedIn = (window.pages().find((held) => held.isFocused()) ?? page).id
    if (isEditCommand(action)) host.tell('page.edit', { page: typedIn, command: action, keyUnused })
    else if (action === 'developer-tools') host.tell('page.developer-tools', { page: typedIn })
    else if (action === 'close') void window.closeByPerson()
    else if (action === 'minimize' || action === 'full-screen') window.command(action)
    else if (action === 'reset-zoom') zoom(page, 0)
    else if (action === 'zoom-in') zoom(page, page.zoomSteps + 1)
    else if (action === 'zoom-out') zoom(page, page.zoomSteps - 1)
  }
}
