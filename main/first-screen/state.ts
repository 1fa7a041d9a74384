import type { FirstScreenState, HomeApp, HomeStarter, ProblemLine } from '@quendal/bridges/contract'
import { type AccountState, type AccountSwitch, PROBLEM_LINES } from '../account'
import { isDrawnCompanyIcon, type ListedApp, type PatientList, type PersonList, type PersonListRead } from '../app-list'
import type { InstalledEntry } from '../installed-apps'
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
  readonly patientList: PatientList
  readonly docking: Docking
}

interface FirstScreenRead {
  /** Null while the platform takes long, and for somebody who is signed out. */
  readonly list: PersonListRead['list']
  readonly failed: boolean
  readonly signedIn: boolean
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
  const { installed, signIn, account, accountSwitch, personList, patientList } = host
  // With nothing to show meanwhile, the home goes on loading.
  const hasApps = () => personList.listed.length > 0 || accountSwitch.openable().length > 0
  const read = await (hasApps() ? patientList.read(hasApps) : personList.read())
  if (read) await accountSwitch.listRead(read)
  const list = read?.list ?? null
  const failed = read?.failed === true
  const signedIn = list !== null || (await isKeptSignedIn(host, read))
  if (!signedIn) personList.forget()
  installed.nameUnnamed(personList.yourApps())
  if (signIn.accountWide) account.set({ signedIn, ...(list && { waiting: false }) })
  return { list, failed, signedIn, email: signedIn ? await signIn.accountEmail() : null }
}

/** Only the platform's clear refusal signs somebody out here. A list that did not come never does. */
async function isKeptSignedIn(
  { installed, signIn, accountSwitch }: FirstScreenStateHost,
  read: PersonListRead | null,
): Promise<boolean> {
  if (installed.signedOut()) return false
  if (accountSwitch.held()) return true
  if (read) return read.failed && read.person !== null
  return (await signIn.person().catch(() => null)) !== null
}

function stateFrom(host: FirstScreenStateHost, read: FirstScreenRead): FirstScreenState {
  const { installed, signIn, launchers, firstScreen, account, personList } = host
  const { list, signedIn, email } = read
  const { waiting, problem } = account.now
  const last = installed.last()
  const apps = signedIn ? shownApps(host, list !== null) : []
  return {
    signedIn,
    waiting: waiting && list === null,
    signedOut: list === null && installed.signedOut(),
    problem: listProblemOf(host, read, apps.length > 0) ?? problem,
    mode: firstScreen.mode,
    canSignIn: signIn.accountWide,
    // The home keeps this order until it comes forward again, so the list can't be waited for.
    lastCompany: (last && (personList.yourApp(last.key)?.company ?? last.answer?.companyName)) ?? null,
    apps,
    starters: list?.length === 0 ? homeStarters(host) : [],
    canKeepInDock: launchers !== null,
    canBuild: list === null || signIn.canBuild,
    email,
    providers: SIGN_IN_PROVIDERS,
  }
}

/** Why the list of somebody who is signed in is missing. */
function listProblemOf(
  { accountSwitch }: FirstScreenStateHost,
  { list, failed, signedIn }: FirstScreenRead,
  hasApps: boolean,
): ProblemLine | null {
  if (list || !signedIn) return null
  if (accountSwitch.held()) return PROBLEM_LINES.held
  if (!failed) return null
  return hasApps ? PROBLEM_LINES.notChecked : PROBLEM_LINES.listFailed
}

/** The list as it was last read. Until it was, the apps that are installed here stand in. */
function shownApps(host: FirstScreenStateHost, wasRead: boolean): HomeApp[] {
  const { personList, accountSwitch } = host
  const { listed } = personList
  return wasRead || listed.length > 0
    ? listed.map((app) => homeApp(host, app))
    : accountSwitch.openable().map((app) => installedHomeApp(host, app))
}

function homeApp({ installed, faces, docking }: FirstScreenStateHost, app: ListedApp): HomeApp {
  const key = appKey(app.id)
  const installedApp = installed.get(key)
  return {
    ...app,
    icon: faces.faceWithStored(app, installedApp?.icon),
    awaitsPicture: !installedApp?.icon && faces.isBeingRead(app.icon),
    companyLogo: faces.pictureNow(app.companyLogo) ?? app.companyLogo,
    added: installedApp !== undefined,
    docked: docking.isDocked(key),
  }
}

function installedHomeApp({ installed, faces, docking }: FirstScreenStateHost, app: InstalledEntry): HomeApp {
  const { key, pointer, answer } = app
  const name = installed.shownName(app)
  const kind = answer?.kind ?? null
  return {
    id: pointer.kind === 'app' ? pointer.app : key,
    name,
    kind,
    company: answer?.companyName ?? '',
    icon: faces.faceFromFile({ name, kind }, app.icon),
    ownIcon: Boolean(app.icon) && !isDrawnCompanyIcon(answer?.iconUrl),
    section: null,
    companyLogo: null,
    added: true,
    docked: docking.isDocked(key),
    unlisted: true,
  }
}

function homeStarters({ signIn, faces }: FirstScreenStateHost): HomeStarter[] {
  return signIn.starters.map(({ key, name, icon }) => ({
    key,
    name,
    icon: faces.faceNow({ name, kind: 'applet', icon }),
  }))
}
