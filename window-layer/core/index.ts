// The desktop process's side of the window layer: the port's state and rules, over the wire to any host.
import { pictures } from '../pictures'
import type { Clock, UpdateEngine, WindowLayer } from '../port'
import type { NamesItself, SystemState } from '../wire'
import { type AppFacts, CoreApp } from './app'
import { superviseHost } from './app/supervisor'
import { CoreChannels } from './channels'
import { keyringCipher } from './cipher'
import { CoreClipboard } from './clipboard'
import { offScreenDrawer } from './drawing'
import { HostLink, type HostLinkOptions } from './host-link'
import { CoreMenus } from './menus'
import { standardActions } from './menus/standard-actions'
import { CoreOwnFiles } from './own-files'
import { Pages } from './pages'
import { Zoom } from './pages/zoom'
import { CoreProfile, type ProfileWorld, type ReadStoredCookies } from './profiles/profile'
import { System } from './system'
import { CoreWindows } from './windows'

export interface CoreOptions extends HostLinkOptions {
  readonly facts: AppFacts
  readonly clock: Clock
  readonly fetch: typeof fetch
  readonly localCertificate: string | null
  readonly namesItself?: NamesItself | null | undefined
  /** Without it, the host is asked for every cookie. */
  readonly storedCookies?: ReadStoredCookies
  updates(layer: Pick<WindowLayer, 'app' | 'clock' | 'fetch'>): UpdateEngine
  exit(status: number): void
  setDockIcon?(file: string): void
}

/** Starts a host and answers the layer over it, with the parts of it that the fake lets tests look at. */
export function createCore(options: CoreOptions) {
  const { clock, fetch, report, localCertificate, namesItself = null } = options
  const host = new HostLink(options)
  const system = new System()
  const app: CoreApp = new CoreApp(options.facts, {
    clock,
    host,
    system,
    setDockIcon: options.setDockIcon,
    closeAllWindows() {
      for (const window of windows.all()) window.close()
    },
    end(status) {
      host.stop()
      options.exit(status)
    },
  })
  const isSandboxed = () => !app.switches.has('no-sandbox')

  const profiles = new Map<string, CoreProfile>()
  const profileWorld: ProfileWorld = {
    host,
    fetch,
    storedCookies: options.storedCookies,
    isSandboxed,
    dataFolder: () => app.claimDataFolder(),
    pagesOf: (owner) => pages.all().filter((page) => page.profile === owner),
  }
  function profile(name = ''): CoreProfile {
    const found = profiles.get(name) ?? new CoreProfile(name, profileWorld)
    profiles.set(name, found)
    return found
  }

  const pages = new Pages(host, profile, clock, new Zoom(() => app.dataFolder()))
  const channels = new CoreChannels()
  const ownFiles = new CoreOwnFiles()
  const menus = new CoreMenus(app, host, standardActions(app, host, pages, clock))
  const menuBarHeight = () => (menus.hasBar ? system.state.menuBarHeight : 0)
  const windows = new CoreWindows(app, pages, { host, displays: system, menuBarHeight })

  function systemKnown(state: SystemState): void {
    const themeChanged = app.isReady() && state.dark !== system.state.dark
    system.state = state
    if (themeChanged) app.emit('theme-changed')
  }

  superviseHost({
    link: host,
    app,
    clock,
    report,
    systemKnown,
    loseWindows: () => windows.loseAll(),
    brief() {
      host.tell('start', { developerTools: !app.packaged, localCertificate, namesItself })
      if (menus.hasBar) menus.show()
    },
    handlers: {
      ...windows.handlers(),
      ...pages.handlers(channels),
      'system.changed': systemKnown,
      'system.link': ({ address }) => app.emit('link', address),
      'system.dock-pressed': () =>
        app.emit(
          'dock-pressed',
          windows.all().some((window) => window.isVisible() && !window.isMinimized()),
        ),
      'own-file.request': ({ address, page }) => ownFiles.answer(address, pages.get(page) ?? null),
      'menu.pressed': ({ action, window }) => void menus.press(action, windows.get(window)),
      'window.key'(question) {
        const swallowed = !question.unused && pages.get(question.page)?.passesKey(question.press) === false
        return swallowed || menus.pressShortcut(question, windows.get(question.window))
      },
    },
  })

  let lastDialog = 0
  const layer: WindowLayer = {
    app,
    clock,
    fetch,
    displays: system,
    windows,
    profile,
    channels,
    ownFiles,
    menus,
    pictures,
    drawOffScreen: offScreenDrawer(host, clock, isSandboxed),
    cipher: keyringCipher(async () =>
      app.switches.get('password-store') === 'basic' ? 'none' : host.ask('keyring.key', null),
    ),
    dialogs: {
      async message({ parent, signal, cancelButton = 0, buttons = [], ...dialog }) {
        if (signal?.aborted) return cancelButton
        const id = ++lastDialog
        const shown = { ...dialog, id, buttons: buttons.length > 0 ? buttons : ['OK'], parent: parent?.id }
        const close = () => host.tell('dialog.close', { id })
        signal?.addEventListener('abort', close)
        // A dialog that is lost with its host was closed, for all the caller can tell.
        const pressed = await host.ask('dialog.show', shown).catch(() => null)
        signal?.removeEventListener('abort', close)
        // A button may have been pressed while the dialog was being taken away.
        return signal?.aborted ? cancelButton : (pressed ?? cancelButton)
      },
    },
    clipboard: new CoreClipboard(host),
    notifications: {
      isOffered: () => system.state.notifications,
      show: (notification) => host.tell('notification.show', notification),
    },
    updates: options.updates({ app, clock, fetch }),
    shortcuts: null,
  }
  return { layer, app, host, windows, pages, channels, menus }
}
