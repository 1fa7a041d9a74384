import { AccountSignIn, AccountSwitch, PersonList, TypedSignIn } from '../account'
import { hearTell } from '../channels'
import { handleFirstScreenAsks, handleScreenAsks, SiteWindows } from '../first-screen'
import { AppMenus, UpdateMenuRow } from '../menus'
import { AppNames, Docking, FaceDrawer, FollowUp, handleStripAsks, Opener, Removal } from '../opening'
import type { Services } from '../services'
import { AppWindows, FirstScreenWindow } from '../windows'

/** A running copy, as its events and its start and quit sequences see it. */
export interface Application extends Services {
  readonly windows: AppWindows
  readonly firstScreen: FirstScreenWindow
  readonly accountSwitch: AccountSwitch
  readonly opener: Opener
  readonly docking: Docking
  readonly menus: AppMenus
  readonly updates: UpdateMenuRow
  readonly noteSignedIn: (on: boolean) => void
  /** The menus and the strips follow. */
  readonly onAppsChanged: () => void
}

/**
 * Hands each part the others that it needs, and registers the channels. A part that needs a later one is given a
 * function, which nothing calls before this has ended.
 */
export function wireApplication(services: Services, env: NodeJS.ProcessEnv): Application {
  const { layer, state, signIn, faces } = services
  const rebuildMenu = (): void => menus.rebuild()
  const showAnApp = (): void => opener.showAnApp()
  const onAppsChanged = (): void => {
    rebuildMenu()
    windows.stripsChanged()
  }
  const noteSignedIn = (on: boolean): void => {
    state.accountSignedIn = on
    rebuildMenu()
  }
  const onSignedOut = (): void => {
    state.accountWaiting = false
    personList.forget()
    siteWindows.closeAll()
    noteSignedIn(false)
    windows.stripsChanged()
    firstScreen.refresh()
  }

  const personList = new PersonList(signIn)
  const firstScreen = new FirstScreenWindow(services)
  faces.onArrived = () => firstScreen.pictureArrived()
  const windows: AppWindows = new AppWindows({
    ...services,
    onOpened: (key, opened, window) => followUp.onOpened(key, opened, window),
    onAnswer: onAppsChanged,
    onBackOnline() {
      firstScreen.refresh()
      windows.stripsChanged()
    },
    onSignedOut,
    startAccountSignIn: (provider) => accountSignIn.start(provider),
  })
  const shown = { ...services, personList, firstScreen, windows, rebuildMenu, showAnApp, onAppsChanged, noteSignedIn }

  const faceDrawer = new FaceDrawer(shown)
  const removal = new Removal({ ...shown, faceDrawer })
  const accountSwitch = new AccountSwitch({
    ...shown,
    removeInstalled: (key) => removal.removeInstalled(key),
    showFirstScreen: () => firstScreen.show(),
    refreshFirstScreen: () => firstScreen.refresh(),
    closeAccountWindows: () => siteWindows.closeAll(),
  })
  const opener: Opener = new Opener({
    ...shown,
    accountSwitch,
    finishSignIn: (code) => accountSignIn.finishSignIn(code),
  })
  const names = new AppNames(shown)
  const docking = new Docking({ ...shown, accountSwitch, names, faceDrawer })
  const followUp: FollowUp = new FollowUp({ ...shown, names, faceDrawer, docking })
  const acting = { ...shown, accountSwitch, opener, docking, removal }

  const accountSignIn: AccountSignIn = new AccountSignIn({ ...acting, open: (pointer) => opener.open(pointer) })
  const typedSignIn = new TypedSignIn({ ...services, onSignedIn: () => accountSignIn.accountSignedInNow(false) })
  const siteWindows: SiteWindows = new SiteWindows(acting)
  const updates = new UpdateMenuRow({ ...services, env, rebuildMenu })
  const menus: AppMenus = new AppMenus({ ...acting, updates })

  handleFirstScreenAsks({ ...acting, accountSignIn, typedSignIn, siteWindows })
  handleStripAsks(acting)
  handleScreenAsks({ ...acting, typedSignIn })
  const { chats } = windows
  hearTell(
    layer.channels,
    'shortcut:chat',
    (page) => chats.keyOf(page),
    (key) => chats.toggleChat(key),
  )
  layer.ownFiles.allow(services.files.pagesFolder)
  return { ...acting, menus, updates }
}
