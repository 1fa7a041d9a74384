import { LOAD_STOPPED, type LoadFailure } from '@quendal/window-layer/port'
import type { ErrorRecord } from '../errors'
import { isHttpsAddress } from '../places'
import { isOfflineCode, showScreen } from '../screens'
import { SIGN_IN_PANEL_SCRIPT } from '../sign-in'
import { USING_INPUT } from '../using-input'
import { reviveWhenStopped } from '../windows'
import { type QuickWindow, setUpdated, signInAppOf } from './app-window'
import type { AppWindowsHost } from './host'
import type { Loading } from './loading'
import type { WindowSignIns } from './sign-ins'
import type { WindowSignOuts } from './sign-outs'

/** True on the web site's page-wide refusal. A refusal inside a page that works has no such link home. */
export const NO_ACCESS_PAGE_SCRIPT =
  'document.querySelector(\'[data-orvek-access-refused][data-refusal-status="denied"] [data-org-space-go-home]\') !== null'

interface Neighbours {
  readonly loading: Loading
  readonly signIns: WindowSignIns
  readonly signOuts: WindowSignOuts
}

/** Follows what happens to a quick window's page, and shows one of our screens where the app cannot be. */
export function watchPage(
  { layer, files, signIn, record }: AppWindowsHost,
  { loading, signIns, signOuts }: Neighbours,
  appWindow: QuickWindow,
): void {
  const { key, page, window } = appWindow
  const report = (fields: Omit<ErrorRecord, 'profile'>) => record({ ...fields, profile: key })

  /**
   * Whether the script gives true on this page. A page that cannot run it, or has moved on meanwhile, counts as a no.
   */
  async function pageSays(script: string): Promise<boolean> {
    const { turn } = appWindow
    const said = await page.evaluate(script, 'apart').catch(() => false)
    return said === true && appWindow.turn === turn && !page.isDestroyed()
  }

  async function takeOverSignInPanel(): Promise<void> {
    if (signInAppOf(appWindow) === null || signIn.isWaiting(key)) return
    if (await pageSays(SIGN_IN_PANEL_SCRIPT)) await signIns.signInForPage(appWindow)
  }

  async function takeOverRefusal(address: string): Promise<void> {
    if (!(await pageSays(NO_ACCESS_PAGE_SCRIPT))) return
    report({ what: 'page-refused', message: "the website refused this account the app's page", route: address })
    const detail = `The website refused this account ${new URL(address).pathname}`
    showScreen(files, appWindow, 'problem', { kind: 'denied', detail })
  }

  function loadFailed({ code, description, address, topFrame }: LoadFailure): void {
    if (!topFrame || code === LOAD_STOPPED || signOuts.signOutFailed(appWindow)) return
    if (isHttpsAddress(address)) appWindow.lastAddress = address
    if (isOfflineCode(code)) loading.goOffline(appWindow, description, code)
    else report({ what: 'load-failed', message: `${description} loading ${address}`, code: `${code}`, route: address })
  }

  page.on('input', (kind) => {
    if (USING_INPUT.has(kind)) appWindow.used = true
  })
  page.on('navigated', (address) => {
    // Not only once all of the page has come: somebody may type there while a picture or a framed site is still on its way.
    appWindow.used = false
    setUpdated(appWindow, false)
    if (isHttpsAddress(address)) appWindow.lastAddress = address
  })
  page.on('loaded', () => {
    if (!isHttpsAddress(page.address())) return
    void takeOverSignInPanel()
    void takeOverRefusal(page.address())
  })
  page.on('load-failed', loadFailed)
  // One of our screens is drawn again when its process has died. This has to listen before the listener below, which puts such
  // a screen in the app's place.
  reviveWhenStopped(layer.clock, window, page, () => appWindow.showing !== 'app' && appWindow.drawAgain?.())
  page.on('process-ended', ({ reason, exitCode }) => {
    if (reason === 'clean-exit') return
    report({
      what: 'page-gone',
      message: `the page stopped: ${reason}`,
      code: `${exitCode}`,
      route: appWindow.lastAddress,
    })
    if (appWindow.showing !== 'app') return
    showScreen(files, appWindow, 'problem', { kind: 'crashed', detail: `${reason} (${exitCode})` })
  })
  page.on('unresponsive', () => {
    report({ what: 'page-unresponsive', message: 'the page stopped answering', route: appWindow.lastAddress })
  })
}
