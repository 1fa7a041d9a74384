import type { DesktopWindow } from '@quendal/window-layer/port'
import type { Opener } from '../opening'
import { parseAddress } from '../places'
import { quickPointer } from '../pointer'
import { ACCOUNT_KEY, keptProfile } from '../profile-session'
import { type GuardOptions, remotePagePreferences } from '../safety'
import type { Services } from '../services'
import type { Starter } from '../sign-in'
import { whicheverWay } from '../whichever-way'
import type { FirstScreenWindow } from '../windows'
import { focusAgain, makeOwnWindow, markPageLoadsIn } from '../windows'
import { APPLETS_PATH, appletAt, madeAppAt, makeAddress, makePlaces } from './make-address'

export interface SiteWindowsHost
  extends Pick<Services, 'layer' | 'brand' | 'files' | 'addresses' | 'installed' | 'signIn' | 'record'> {
  readonly firstScreen: FirstScreenWindow
  readonly opener: Opener
}

const BUILDER = 'builder'

/** The windows that show the platform's web site as the account: New App, and one for each starter. */
export class SiteWindows {
  readonly #host: SiteWindowsHost
  /** By a starter's key, or `BUILDER`. */
  readonly #open = new Map<string, DesktopWindow>()
  readonly #madeApplets = new Set<string>()

  constructor(host: SiteWindowsHost) {
    this.#host = host
  }

  openBuilder(idea: string): void {
    const { addresses, installed, signIn } = this.#host
    if (!signIn.accountWide || !signIn.canBuild) return
    const builder = parseAddress(signIn.builder ?? '')?.href ?? `${addresses.web}/make/app`
    const address = makeAddress(builder, idea, installed.last()?.answer?.companyId)
    const open = this.#open.get(BUILDER)
    const window = open ?? this.#makeBuilder(address.origin)
    if (!open || address.searchParams.has('prompt')) void whicheverWay(window.page.load(address.href))
    if (open) focusAgain(open)
  }

  /** It makes no app for the person. */
  openStarter({ key, name, applet }: Starter): void {
    const origin = this.#host.addresses.web
    const open = this.#open.get(key)
    if (open) focusAgain(open)
    else {
      const { page } = this.#make(key, name, { places: () => [{ origin, prefix: APPLETS_PATH }] })
      void whicheverWay(page.load(`${origin}${APPLETS_PATH}/${encodeURIComponent(applet)}`))
    }
  }

  /** When the person leaves: the next one must not find their work on the screen. */
  closeAll(): void {
    for (const window of [...this.#open.values()]) window.destroy()
  }

  #makeBuilder(origin: string): DesktopWindow {
    const { firstScreen, opener } = this.#host
    const places = makePlaces(origin)
    const intercept = (address: string) => {
      const app = madeAppAt(address, origin)
      if (app === null) return false
      opener.open(quickPointer(app))
      setImmediate(() => window.close())
      return true
    }
    const window = this.#make(BUILDER, 'New App', { places: () => places, intercept })
    const { page } = window
    markPageLoadsIn(page.profile, (pageId) => (pageId === page.id ? places : []))
    page.on('navigated', (address) => void this.#appletBuilt(address))
    page.on('address-changed', (address, topFrame) => topFrame && this.#appletBuilt(address))
    window.once('closed', () => firstScreen.refresh())
    return window
  }

  #make(key: string, title: string, guard: GuardOptions): DesktopWindow {
    const page = remotePagePreferences(keptProfile(ACCOUNT_KEY))
    const window = makeOwnWindow(this.#host, { title, contentSize: { width: 1200, height: 820 }, page }, guard)
    this.#open.set(key, window)
    window.once('closed', () => this.#open.delete(key))
    return window
  }

  /** An Applet that the person has built becomes one of their apps. */
  async #appletBuilt(address: string): Promise<void> {
    const { signIn, record, firstScreen } = this.#host
    const id = appletAt(address)
    if (id === null || this.#madeApplets.has(id)) return
    this.#madeApplets.add(id)
    const made = await signIn.openSuggestion(`applet:${id}`)
    if ('why' in made) record({ what: 'built-applet-not-added', message: made.why, profile: ACCOUNT_KEY })
    firstScreen.refresh()
  }
}
