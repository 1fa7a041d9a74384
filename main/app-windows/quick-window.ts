import type { Profile } from '@quendal/window-layer/port'
import type { WindowChats } from '../chat'
import { ChatPanel, onChatShortcut } from '../chat'
import { upToQuery } from '../places'
import type { Pointer } from '../pointer'
import { profileName } from '../profile-session'
import { guardWindow, type OnRefused, remotePagePreferences } from '../safety'
import { showScreen } from '../screens'
import { isSignInScreen } from '../sign-in'
import { markPageLoadsIn } from '../windows'
import type { QuickWindow } from './app-window'
import { type Frame, makeFrame } from './frame'
import type { AppWindowsHost } from './host'
import type { Loading } from './loading'
import type { OpenWindows } from './open-windows'
import { watchPage } from './page-events'
import type { SignInFromAccount } from './sign-in-from-account'
import type { WindowSignIns } from './sign-ins'
import type { WindowSignOuts } from './sign-outs'

const LONGEST_ADDRESS = 200

interface Windows extends OpenWindows {
  readonly loading: Loading
  readonly signIns: WindowSignIns
  readonly signOuts: WindowSignOuts
  readonly chats: WindowChats
  readonly fromAccount: SignInFromAccount
}

/** A window for the platform's own pages, in the app's storage profile. Nothing is loaded into it yet. */
export function makeQuickWindow(host: AppWindowsHost, windows: Windows, key: string, pointer: Pointer): QuickWindow {
  const { layer, addresses, files, lookTimes, record } = host
  const { loading, chats } = windows
  const profile = profileName(key)
  const bridge = files.bridge('screens')
  const frame = makeFrame(host, windows, key, 'quick', { ...remotePagePreferences(profile), bridge })
  const { window, strip } = frame
  const { page } = frame.view
  const toggleChat = () => chats.toggleChat(key)

  const appWindow: QuickWindow = {
    form: 'quick',
    key,
    pointer,
    window,
    page,
    strip,
    chat: new ChatPanel({
      layer,
      addresses,
      window,
      profile,
      bridge,
      signIn: () => windows.fromAccount.carrySignIn(appWindow),
      signOut: () => windows.signOuts.signOutByPage(),
      places: () => appWindow.opened?.places ?? [],
      top: frame.top,
      onLayout: frame.makeRoomForChat,
      onShortcut: toggleChat,
      onProblem: (message) => record({ what: 'chat-organization-not-set', message, profile: key }),
    }),
    opened: null,
    lastAddress: null,
    showing: 'app',
    turn: 0,
    lookedAt: 0,
    used: false,
    updated: false,
    stopWatchingOnline: null,
  }

  guardPage(host, windows, appWindow, frame)
  markPageLoads(page.profile, windows, key)
  watchPage(host, windows, appWindow)
  for (const typedIn of strip ? [page, strip.page] : [page])
    onChatShortcut(typedIn, toggleChat, () => chats.chatOn(key))

  const lookAgain = () => void loading.lookAgain(key)
  const stopLooking = layer.clock.every(lookTimes.everyMs, lookAgain)
  window.on('focus', lookAgain)
  window.once('closed', () => {
    stopLooking()
    appWindow.stopWatchingOnline?.()
    if (!host.state.quitting) windows.signOuts.endHops(appWindow)
  })
  return appWindow
}

/**
 * Marks the loads of whichever window has the key at that time. The hook outlives each of them, and must keep none in
 * memory.
 */
function markPageLoads(profile: Profile, windows: OpenWindows, key: string): void {
  markPageLoadsIn(profile, () => windows.quick(key)?.opened?.places ?? [])
}

function guardPage(
  host: AppWindowsHost,
  { signIns, signOuts }: Windows,
  appWindow: QuickWindow,
  { view }: Frame,
): void {
  const { layer, addresses, files, record } = host
  const { key } = appWindow
  const companyHost = () => appWindow.opened?.companyHost

  function intercept(address: string): boolean {
    if (signOuts.signOutLanded(appWindow, address)) return true
    if (!isSignInScreen(address, addresses.web, companyHost())) return false
    void signIns.signInForPage(appWindow)
    return true
  }

  const onRefused: OnRefused = (kind, address) => {
    // What follows can be the person's own words, as of a message that they wanted to send.
    const refused = upToQuery(address).slice(0, LONGEST_ADDRESS)
    const message = kind === 'scheme' ? `refused to hand ${refused} to the system` : `refused a frame on ${refused}`
    record({ what: `refused-${kind}`, message, profile: key })
  }

  guardWindow(layer, view, {
    places: () => appWindow.opened?.places ?? [],
    frames: () => appWindow.opened?.frames,
    ownOrigins: () => (companyHost() ? [addresses.web, `https://${companyHost()}`] : [addresses.web]),
    intercept,
    onRefused,
    onLeftEmpty(address) {
      const detail = `The app led to ${upToQuery(address).slice(0, LONGEST_ADDRESS)}`
      showScreen(files, appWindow, 'problem', { kind: 'failed', detail })
    },
  })
  view.page.on('will-navigate', (navigation) => signOuts.noteNavigation(appWindow, navigation))
}
