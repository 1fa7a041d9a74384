import type { FirstScreenState, HomeApp, HomeStarter, ProblemLine } from '@quendal/bridges/contract'
import { type AccountState, type AccountSwitch, PROBLEM_LINES } from '../account'
import type { ListedApp, PersonList, PersonListRead } from '../app-list'
import type { Docking } from '../launchers'
import { appKey } from '../pointer'
import type { Services } from '../services'
import { SIGN_IN_PROVIDERS } from '../sign-in'
import type { FirstScreenWindow } from './first-screen-window'

export interface FirstScreenStateHost extends Pick<Services, 'installed' | 'signIn' | 'faces' | 'launchers'> {
  readonly firstScreen: FirstScreenWindow
  readonly account: AccountState
  readonly accountSwitch: AccountSwitch
  readonly personList: PersonList
  readonly docking: Docking
}

interface FirstScreenRead {
  readonly read: PersonListRead
  readonly email: string | null
}

/** The person's list is read afresh each time. No picture is waited for: each one that arrives has the page ask again. */
export function firstScreenState(host: FirstScreenStateHost): Promise<FirstScreenState> {
  return host.firstScreen.state.give(
    () => readForFirstScreen(host),
    (found) => stateFrom(host, found),
  )
}

async function readForFirstScreen(host: FirstScreenStateHost): Promise<FirstScreenRead> {
  const { installed, signIn, account, accountSwitch, personList } = host
  const read = await personList.read()
  await accountSwitch.homeRead(read)
  if (!read.list) personList.forget()
  installed.nameUnnamed(personList.yourApps())
  const { signedIn, waiting } = accountView(host, read)
  if (signIn.accountWide) account.set({ signedIn, waiting })
  return { read, email: signedIn ? await signIn.accountEmail() : null }
}

function stateFrom(host: FirstScreenStateHost, { read, email }: FirstScreenRead): FirstScreenState {
  const { installed, signIn, launchers, firstScreen, personList } = host
  const last = installed.last()
  return {
    ...accountView(host, read),
    mode: firstScreen.mode,
    canSignIn: signIn.accountWide,
    lastCompany: (last && personList.yourApp(last.key)?.company) ?? null,
    apps: personList.listed.map((app) => homeApp(host, app)),
    starters: read.list?.length === 0 ? homeStarters(host) : [],
    canKeepInDock: launchers !== null,
    canBuild: read.list === null || signIn.canBuild,
    email,
    providers: SIGN_IN_PROVIDERS,
  }
}

/** A list that did not come is never shown as being signed out. */
function accountView(
  host: FirstScreenStateHost,
  read: PersonListRead,
): Pick<FirstScreenState, 'signedIn' | 'waiting' | 'signedOut' | 'problem'> {
  const { waiting, problem } = host.account.now
  if (read.list) return { signedIn: true, waiting: false, signedOut: false, problem }
  const listProblem = listProblemOf(host, read)
  return {
    signedIn: listProblem !== null,
    waiting,
    signedOut: host.installed.signedOut(),
    problem: listProblem ?? problem,
  }
}

/** Why the list of somebody who is signed in is missing; null when nobody is. */
function listProblemOf(
  { installed, accountSwitch }: FirstScreenStateHost,
  { person, failed }: PersonListRead,
): ProblemLine | null {
  if (installed.signedOut()) return null
  if (accountSwitch.held()) return PROBLEM_LINES.held
  return failed && person !== null ? PROBLEM_LINES.listFailed : null
}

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
