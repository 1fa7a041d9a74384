import type { Bounds, DesktopWindow, PagePreferences, View } from '@quendal/window-layer/port'
import { applicationId } from '../brand'
import { type AppForm, appIdFor } from '../pointer'
import { guardWindow, remotePagePreferences } from '../safety'
import { Strip, stripHeight } from '../strip'
import { groundColor } from '../windows'
import type { AppWindowsHost } from './host'
import type { OpenWindows } from './open-windows'
import { boundsFor, keepBounds } from './placement'

type Host = Pick<AppWindowsHost, 'layer' | 'brand' | 'files' | 'installed' | 'faceFiles' | 'personList'>

/** Most apps are drawn by then, and the page that says that one is on its way would only slow them down. */
const WAITING_SHOWS_AFTER_MS = 1000

/** What the windows of both forms have in common: the window itself, its strip, and the view for the app. */
export interface Frame {
  readonly window: DesktopWindow
  readonly view: View
  readonly strip: Strip | null
  /** The height that the strip takes. */
  readonly top: () => number
  /** Lays the view out beside a chat panel of this width. */
  readonly makeRoomForChat: (width: number) => void
}

export function makeFrame(host: Host, windows: OpenWindows, key: string, form: AppForm, page: PagePreferences): Frame {
  const { layer, brand, installed } = host
  const view = layer.windows.createView(page)
  const window = makeWindow(host, key, form, placeFor(host, windows, key))
  const hasKey = () => windows.get(key)?.window === window
  keepBounds(layer.clock, window, (bounds) => hasKey() && installed.setBounds(key, bounds))
  window.addView(view)

  const strip = brand ? null : new Strip(host, window)
  strip?.watchPage(view.page)
  guardWindow(layer, window, { places: () => [] })

  const top = () => (strip ? stripHeight(layer.app.textScale()) : 0)
  let chatWidth = 0
  const layout = () => {
    const { width, height } = window.contentSize()
    view.setBounds({ x: 0, y: top(), width: Math.max(0, width - chatWidth), height: Math.max(0, height - top()) })
  }
  layout()
  window.on('resized', layout)
  const giveKeyboard = () => strip?.isOpen() || view.page.focus()
  let wasLeftInChat = false
  window.on('blur', () => {
    wasLeftInChat = window.views().some(({ page }) => page.isFocused() && page !== view.page && page !== strip?.page)
  })
  // The strip keeps the keyboard no longer than its window is in front.
  window.on('focus', () => wasLeftInChat || giveKeyboard())
  // The window would else open with the keyboard in its strip, which screen readers then name before the app.
  view.page.focus()

  const show = () => hasKey() && !window.isVisible() && window.show()
  view.page.once('document-ready', show)
  strip?.page.once('document-ready', show)
  const stopWaiting = layer.clock.after(WAITING_SHOWS_AFTER_MS, () => strip?.showWaiting())
  view.page.once('document-ready', stopWaiting)
  window.once('closed', stopWaiting)
  view.page.once('destroyed', () => window.close())
  // The chat beside the page would go with it, so this asks first, as when a person closes the window.
  view.page.on('closes-itself', ({ cancel }) => {
    cancel()
    void window.mayClose().then((may) => may && window.close())
  })
  window.once('closed', () => view.page.close())

  const makeRoomForChat = (width: number) => {
    // The chat had the keyboard, which would be lost when it closes.
    if (chatWidth > 0 && width === 0) giveKeyboard()
    chatWidth = width
    layout()
  }
  return { window, view, strip, top, makeRoomForChat }
}

function placeFor({ layer, installed }: Host, windows: OpenWindows, key: string): Bounds {
  const open = windows.all()
  return boundsFor(layer.displays, {
    last: installed.get(key)?.bounds,
    front: (layer.windows.focused() ?? open.at(-1)?.window)?.bounds(),
    others: open.filter((appWindow) => appWindow.key !== key).map(({ window }) => window.bounds()),
  })
}

function makeWindow(host: Host, key: string, form: AppForm, bounds: Bounds): DesktopWindow {
  const { layer, brand, files, installed, faceFiles, personList } = host
  const { system } = layer.app
  // On Linux it is the name of the app's desktop entry, by which the desktop finds the window's name and icon.
  const ownIdentity = system === 'linux' || (system === 'win32' && form === 'quick')
  const identityOf = (app: string) => appIdFor(applicationId(brand), app)
  const identity = identityOf(key)
  // Two keys can give the same, as those of "a_b" and "a-b" do. A stranger's window would be shown as the other app.
  const owner = installed.all().find((app) => identityOf(app.key) === identity)?.key ?? key
  return layer.windows.create({
    title: installed.get(key)?.name || personList.yourApp(key)?.name || 'My Orvek',
    bounds,
    background: groundColor(layer.app),
    iconFile: faceFiles.has(key) ? faceFiles.file(key) : files.neutralIcon,
    ...(ownIdentity && owner === key && { taskbarId: identity }),
    page: { ...remotePagePreferences('my-orvek-frame'), processGroup: 'frames', plain: true },
  })
}
