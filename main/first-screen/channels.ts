/*
 * Answers what the first screen's page asks for, handing each ask to the state builder, the
 * sign-in objects, the site windows, docking or the opener. All state asks share one
 * `PatientList`, made when the handlers are set up. Opening an app from the home goes through
 * `openFromHome`, pasted text through `addApp`; both give null or a sentence for the person.
 */
import type { Refusal } from '@quendal/bridges/contract'
import { stringOrEmpty } from '@quendal/kit/unknown-value'
import type { AccountSignIn } from '../account'
import { PatientList } from '../app-list'
import { handleAsks } from '../channels'
import type { Removal } from '../opening'
import { appKey, quickPointer } from '../pointer'
import { ACCOUNT_KEY } from '../profile-session'
import type { TypedSignIn } from '../sign-in'
import { openWebPage } from '../web-pages'
import { type AddAppHost, addApp } from './add-app'
import type { SiteWindows } from './site-windows'
import { type FirstScreenStateHost, firstScreenState } from './state'

interface FirstScreenChannelsHost extends Omit<FirstScreenStateHost, 'patientList'>, AddAppHost {
  readonly accountSignIn: AccountSignIn
  readonly typedSignIn: TypedSignIn
  readonly siteWindows: SiteWindows
  readonly removal: Removal
}

export function handleFirstScreenAsks(host: FirstScreenChannelsHost): void {
  const { layer, signIn, account, firstScreen, accountSignIn, typedSignIn, siteWindows, removal, docking } = host
  // The refresh has the page ask for its state again, which comes back through the state handler
  // below. The returned value tells the list whether there is still a window to show it.
  const patientList = new PatientList(host.personList, layer.clock, () => {
    firstScreen.refresh()
    return firstScreen.window !== null
  })
  handleAsks(
    layer.channels,
    {
      group: 'first-screen',
      // The window is looked up at each ask, since it can be closed and made anew. With no window
      // open, no page matches.
      senderOf: (page) => (page === firstScreen.window?.page ? page : null),
      // Opening pasted text answers with a sentence when it fails, so a refused sender gets one
      // too; other channels get null.
      refuse: (channel) => (channel === 'first-screen:open' ? 'Not allowed here.' : null),
    },
    {
      async 'first-screen:state'() {
        const state = await firstScreenState({ ...host, patientList })
        // The Dock's launchers need faces, and those are drawn on this window, so they are made once it is in use.
        void docking.dockYourApps()
        return state
      },
      'first-screen:sign-in': (_, provider) => accountSignIn.start(provider),
      'first-screen:password'(_, email, password) {
        if (typeof email !== 'string' || typeof password !== 'string') return null
        // Cleared before the attempt, so that an earlier problem does not stand beside the new
        // one.
        account.set({ problem: null })
        return typedSignIn.passwordSignIn(email, password)
      },
      'first-screen:create-account': (_, email, password) => typedSignIn.createAccount(email, password),
      'first-screen:code': (_, type, email, code, password) => typedSignIn.codeSignIn(type, email, code, password),
      'first-screen:mail-code': (_, type, email) => typedSignIn.mailCode(type, email),
      'first-screen:abandon-reset': () => signIn.abandonReset(),
      'first-screen:sign-out': () => void removal.signOutEverywhere(),
      'first-screen:cancel': () => accountSignIn.cancel(),
      'first-screen:page'(_, name) {
        // An unknown name does nothing: only the names compared here lead anywhere.
        if (name === 'new_app') void siteWindows.openBuilder('')
        if (name === 'sign_up' || name === 'forgot_password' || name === 'help') openWebPage(host, name)
      },
      'first-screen:build': (_, idea) => void siteWindows.openBuilder(stringOrEmpty(idea)),
      'first-screen:home': () => firstScreen.backToWelcome(),
      'first-screen:add': () => firstScreen.show('add'),
      async 'first-screen:keep-in-dock'(_, id, on) {
        // Anything but a literal true is passed on as false.
        if (typeof id === 'string') await docking.keepInDock(id, on === true)
      },
      'first-screen:open-app': (_, id) => openFromHome(host, id),
      'first-screen:open': (_, text) => addApp(host, text),
    },
  )
}

/**
 * Looks for the id among the starters first, then in the person's list, then among the apps that
 * can be opened on this computer.
 */
async function openFromHome(host: FirstScreenChannelsHost, id: unknown): Promise<Refusal> {
  const { signIn, record, personList, siteWindows, accountSwitch, opener } = host
  const starter = signIn.starters.find(({ key }) => key === id)
  if (starter) siteWindows.openStarter(starter)
  const row = starter ? undefined : personList.listed.find((app) => app.id === id)
  if (!row) {
    // The installed apps stand in for a list that was not read. Those that are no apps of the list go by their keys.
    const app = accountSwitch.openable().find(({ key }) => key === id || key === appKey(String(id)))
    if (app) opener.open(app.pointer)
    return null
  }
  // A row with a suggestion has to be opened as one first, which gives either an app or the reason
  // why not. A plain row is already the app.
  const app = row.suggestion === undefined ? row : await signIn.openSuggestion(row.suggestion)
  if ('why' in app) {
    // The record gets the detail where there is one; the person gets only `why`.
    record({ what: 'suggestion-not-opened', message: app.detail ?? app.why, profile: ACCOUNT_KEY })
    return app.why
  }
  // The id is taken from `app`, not from the ask, because an opened suggestion brings its own.
  opener.open(quickPointer(app.id))
  return null
}
