import type { DesktopWindow } from '@quendal/window-layer/port'
import type { Starter } from '../app-list'
import type { AppWindows } from '../app-windows'
import { type Opener, Questions } from '../opening'
import { type Place, parseAddress } from '../places'
import { isAppId, quickPointer } from '../pointer'
import { ACCOUNT_KEY, profileName } from '../profile-session'
import { type GuardOptions, remotePagePreferences } from '../safety'
import type { Services } from '../services'
import { takeOverSignOut } from '../sign-in'
import { focusAgain, isWrittenIn, makeOwnWindow, markPageLoadsIn } from '../windows'
import type { FirstScreenWindow } from './first-screen-window'
import { patientPage } from './patient-page'

interface SiteWindowsHost
  extends Pick<Services, 'layer' | 'brand' | 'files' | 'addresses' | 'installed' | 'signIn' | 'record' | 'changes'> {
  readonly firstScreen: FirstScreenWindow
  readonly windows: AppWindows
  readonly opener: Opener
}

const LONGEST_IDEA = 2000
const ID_SHAPE = /^[0-9a-f-]{36}$/i

const APPLETS_PATH = '/intelligence/applets'

const BUILDER = 'builder'

interface SiteWindow {
  readonly window: DesktopWindow
  readonly load: (address: string) => void
}

/** The windows that show the platform's web site as the account: New App, and one for each starter. */
export class SiteWindows {
  readonly #host: SiteWindowsHost
  readonly #questions: Questions
  /** By a starter's key, or `BUILDER`. */
  readonly #open = new Map<string, SiteWindow>()
  /** Those that were seen in New App. Each becomes an app once, if at all. */
  readonly #seenApplets = new Set<string>()

  constructor(host: SiteWindowsHost) {
    this.#host = host
    this.#questions = new Questions(host)
  }

  async openBuilder(idea: string): Promise<void> {
    const { addresses, installed, signIn } = this.#host
    if (!signIn.accountWide || !signIn.canBuild) return
    const builder = parseAddress(signIn.builder ?? '')?.href ?? `${addresses.web}/make/app`
    const address = makeAddress(builder, idea, installed.last()?.answer?.companyId)
    const hasIdea = address.searchParams.has('prompt')
    if (hasIdea && !(await this.#mayBeginAnew())) return
    const open = this.#open.get(BUILDER)
    const { window, load } = open ?? this.#makeBuilder(address.origin)
    if (!open || hasIdea) load(address.href)
    if (open) focusAgain(window)
  }

  /** Another idea takes the place of what stands in New App. */
  async #mayBeginAnew(): Promise<boolean> {
    const open = this.#open.get(BUILDER)
    if (!open || !(await isWrittenIn(this.#host.layer.clock, open.window.page))) return true
    const detail = 'What you have typed there and not saved will be lost.'
    return this.#questions.confirmed('Begin anew in New App?', detail, 'Begin Anew')
  }

  /** Shows the starter on the web site. That alone makes no app for the person. */
  openStarter({ key, name, applet }: Starter): void {
    const origin = this.#host.addresses.web
    const open = this.#open.get(key)
    if (open) focusAgain(open.window)
    else {
      const { load } = this.#make(key, name, { places: () => [{ origin, prefix: APPLETS_PATH }] })
      load(`${origin}${APPLETS_PATH}/${encodeURIComponent(applet)}`)
    }
  }

  /** To be called when the person signs out, so that the next one does not find their work on the screen. */
  closeAll(): void {
    for (const { window } of [...this.#open.values()]) window.destroy()
  }

  #makeBuilder(origin: string): SiteWindow {
    const { firstScreen, opener } = this.#host
    const places = makePlaces(origin)
    const intercept = (address: string, byFrame: boolean) => {
      if (byFrame) this.#ledByFrame(address)
      const app = byFrame ? null : madeAppAt(address, origin)
      if (app === null) return false
      opener.open(quickPointer(app))
      setImmediate(() => window.close())
      return true
    }
    const made = this.#make(BUILDER, 'New App', { places: () => places, intercept })
    const { window } = made
    const { page } = window
    markPageLoadsIn(page.profile, (pageId) => (pageId === page.id ? places : []))
    page.on('navigated', (address) => void this.#appletBuilt(address))
    page.on('address-changed', (address) => void this.#appletBuilt(address))
    window.once('closed', () => firstScreen.refresh())
    return made
  }

  #make(key: string, title: string, guard: GuardOptions): SiteWindow {
    const { addresses, windows } = this.#host
    const page = remotePagePreferences(profileName(ACCOUNT_KEY))
    const signOut = () => windows.signOuts.signOutByPage()
    const intercept = (address: string, byFrame: boolean) =>
      takeOverSignOut(window.page, address, addresses.web, signOut) || guard.intercept?.(address, byFrame) === true
    const options = { title, contentSize: { width: 1200, height: 820 }, page }
    const window: DesktopWindow = makeOwnWindow(this.#host, options, { ...guard, intercept })
    const made = { window, load: patientPage(this.#host, window) }
    this.#open.set(key, made)
    window.once('closed', () => this.#open.delete(key))
    // Whose work it showed is no longer signed in.
    window.page.once('emptied', () => window.destroy())
    return made
  }

  /** A framed site can lead the page to any Applet, and would so give the person an app that they haven't made. */
  #ledByFrame(address: string): void {
    const id = appletAt(address)
    if (id !== null) this.#seenApplets.add(id)
  }

  /** An Applet that the person has built becomes one of their apps. */
  async #appletBuilt(address: string): Promise<void> {
    const { signIn, record, firstScreen } = this.#host
    const id = appletAt(address)
    if (id === null || this.#seenApplets.has(id)) return
    this.#seenApplets.add(id)
    const made = await signIn.openSuggestion(`applet:${id}`)
    if ('why' in made)
      record({ what: 'built-applet-not-added', message: made.detail ?? made.why, profile: ACCOUNT_KEY })
    firstScreen.refresh()
  }
}

function makeAddress(builder: string, idea: string, companyId: string | null | undefined): URL {
  const address = new URL(builder)
  const prompt = idea.trim().slice(0, LONGEST_IDEA)
  if (prompt) address.searchParams.set('prompt', prompt)
  if (companyId && ID_SHAPE.test(companyId)) address.searchParams.set('org', companyId)
  return address
}

function makePlaces(origin: string): Place[] {
  return ['/make/app', '/organizations', APPLETS_PATH].map((prefix) => ({ origin, prefix }))
}

/** The app that was just made: the make pages end by going to its shared link. */
function madeAppAt(address: string, origin: string): string | null {
  const url = parseAddress(address)
  const app = url?.origin === origin ? /^\/app\/([^/]+)\/?$/.exec(url.pathname)?.[1] : null
  return isAppId(app) ? app : null
}

/** The id of the Applet whose page this is. */
function appletAt(address: string): string | null {
  const path = parseAddress(address)?.pathname ?? ''
  const id = path.startsWith(`${APPLETS_PATH}/`) ? path.slice(APPLETS_PATH.length + 1).split('/')[0] : undefined
  return id !== undefined && ID_SHAPE.test(id) ? id : null
}
