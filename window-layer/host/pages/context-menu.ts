import Gdk from 'gi://Gdk?version=3.0'
import Gtk from 'gi://Gtk?version=3.0'
import WebKit2 from 'gi://WebKit2?version=4.1'

const Action = WebKit2.ContextMenuAction

/** A browser's rows. An app has no history to walk and no new windows, and is reloaded from its own menu. */
const BROWSER_ROWS = new Set([
  // It would pass by the page, which may show where a link leads before that opens.
  Action.OPEN_LINK,
  Action.GO_BACK,
  Action.GO_FORWARD,
  Action.STOP,
  Action.RELOAD,
  Action.OPEN_LINK_IN_NEW_WINDOW,
  Action.OPEN_IMAGE_IN_NEW_WINDOW,
  Action.OPEN_FRAME_IN_NEW_WINDOW,
  Action.OPEN_VIDEO_IN_NEW_WINDOW,
  Action.OPEN_AUDIO_IN_NEW_WINDOW,
  Action.DOWNLOAD_LINK_TO_DISK,
  Action.INSPECT_ELEMENT,
  Action.INPUT_METHODS,
  Action.UNICODE,
])

/** Takes out what makes no sense here, and answers whether any row is left. */
function tidyContextMenu(menu: WebKit2.ContextMenu): boolean {
  let afterRow = false
  for (const item of menu.get_items()) {
    if (item.is_separator() ? !afterRow : BROWSER_ROWS.has(item.get_stock_action())) menu.remove(item)
    else afterRow = !item.is_separator()
  }
  const last = menu.last()
  if (last?.is_separator()) menu.remove(last)
  return menu.get_n_items() > 0
}

/**
 * The engine drops the release of the press that opens the menu, and takes the next press for that of a further button: the page
 * hears no "pointerdown", and a menu that opens with it stays shut. So it is handed that release again when the menu is gone.
 */
export function followContextMenu(view: WebKit2.WebView): void {
  let release: Gdk.Event | undefined
  const keepRelease = (_widget: Gtk.Widget, given: unknown) => {
    const event = given as Gdk.Event
    if (event.get_button()[1] === Gdk.BUTTON_SECONDARY) release = event.copy()
    return false
  }
  const endPress = () => {
    if (release) view.event(release)
    release = undefined
    return false
  }
  view.connect('button-press-event', () => {
    release = undefined
    return false
  })
  view.connect('button-release-event', keepRelease)
  view.connect('grab-notify', () => {
    const menu = Gtk.grab_get_current()
    if (menu instanceof Gtk.Menu && menu.get_attach_widget() === view) menu.connect('button-release-event', keepRelease)
  })
  view.connect('context-menu', (_view, menu) => {
    const isShown = tidyContextMenu(menu)
    if (!isShown) endPress()
    return !isShown
  })
  view.connect('context-menu-dismissed', endPress)
}
