/*
 * Gathers what the first screen's page shows from the person's list, the installed apps and the
 * account. The list is read first and the account switch is told of it, because the account's view
 * and the rows rest on both. Missing names are filled in before the menu is rebuilt, so that it
 * can show them.
 */
import type { FirstScreenState, HomeApp, HomeStarter } from '@quendal/bridges/contract'
import type { AccountSwitch, PersonList } from '../account'
import type { Docking } from '../opening'
import { appKey } from '../pointer'
import type { Services } from '../services'
import { type ListedApp, SIGN_IN_PROVIDERS } from '../sign-in'
import type { FirstScreenWindow } from '../windows'
import { accountView } from './account-view'

export interface FirstScreenStateHost extends Pick<Services, 'installed' | 'signIn' | 'faces' | 'launchers' | 'state'> {
  readonly firstScreen: FirstScreenWindow
  readonly accountSwitch: AccountSwitch
  readonly personList: PersonList
  readonly docking: Docking
  readonly noteSignedIn: (on: boolean) => void
  readonly rebuildMenu: () => void
}

/** Reads the person's list afresh. It waits for no picture: each one that arrives has the page ask again. */
export async function firstScreenState(host: FirstScreenStateHost): Promise<FirstScreenState> {
  const { installed, signIn, launchers, state, firstScreen, accountSwitch, personList, docking } = host
  const read = await personList.read()
  // Awaited before `held()` is asked below, so that the answer takes this read into account.
  await accountSwitch.homeRead(read)
  const { list } = read
  // With a list, `accountView` reports no waiting anyway. Clearing the flag keeps a later read
  // that fails from bringing the wait back.
  if (list) state.accountWaiting = false
  else personList.forget()
  nameUnnamedApps(host)

  const account = accountView({
    read,
    held: accountSwitch.held() !== null,
    signedOut: installed.signedOut(),
    waiting: state.accountWaiting,
    problem: state.accountProblem,
  })
  // `signedIn` is also true while a known person's list has failed to come, so one failed read
  // does not note them as signed out.
  if (signIn.accountWide) host.noteSignedIn(account.signedIn)
  const email = account.signedIn ? await signIn.accountEmail() : null
  const last = installed.last()
  // An empty list and an unread one differ here: starters appear only for a list that was read and
  // has no apps, while an unread list leaves building allowed.
  const shown: FirstScreenState = {
    ...account,
    mode: firstScreen.mode,
    canSignIn: signIn.accountWide,
    lastCompany: (last && personList.yourApp(last.key)?.company) ?? null,
    apps: personList.listed.map((app) => homeApp(host, app)),
    starters: list?.length === 0 ? homeStarters(host) : [],
    canKeepInDock: launchers !== null,
    canBuild: list === null || signIn.canBuild,
    email,
    providers: SIGN_IN_PROVIDERS,
  }
  // Not awaited, so the page gets its state without waiting for the Dock.
  void docking.dockYourApps()
  host.rebuildMenu()
  return shown
}

/** An app whose answer was never read would stand in the menus as "App". */
function nameUnnamedApps({ installed, personList }: FirstScreenStateHost): void {
  for (const { id, name } of personList.yourApps()) {
    const entry = installed.get(appKey(id))
    if (name && entry && !entry.name && !entry.answer?.name) installed.upsert({ ...entry, name })
  }
}

/**
 * The row's own fields come first, so the face and logo at hand replace its addresses. Until the
 * logo's picture is there, its address stands in.
 */
function homeApp({ installed, faces, docking }: FirstScreenStateHost, app: ListedApp): HomeApp {
  const key = appKey(app.id)
  return {
    ...app,
    icon: faces.faceNow(app),
    companyLogo: faces.pictureNow(app.companyLogo) ?? app.companyLogo,
    added: installed.get(key) !== undefined,
    docked: docking.isDocked(key),
  }
}

function homeStarters({ signIn, faces }: FirstScreenStateHost): HomeStarter[] {
  return signIn.starters.map(({ key, name, icon }) => ({
    key,
    name,
    icon: faces.faceNow({ name, kind: 'applet', icon }),
  }))
}
