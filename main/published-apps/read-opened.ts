import { messageOf } from '@quendal/kit/message-of'
import { elementsOf, fieldsOf } from '../outside-values'
import { isAppId, type Pointer } from '../pointer'
import { getJson, isGone, type Network, type ReadProfile } from '../requests'
import { appAnswerAddress, type OnDropped, type Opened, openedFrom, type SignInApp, siteOpened } from './opened'

/** The order in which a company's apps are preferred for signing in; any other kind comes last. */
export const SIGN_IN_KIND_ORDER: readonly string[] = ['company', 'workspace', 'portal', 'applet']

const APPS_NOT_READ = "The company's apps could not be read"

/** Reads how the app is published now. For a company site this never fails: trouble becomes its `signInProblem`. */
export async function readOpened(
  network: Network,
  pointer: Pointer,
  platform: string,
  onDropped: OnDropped,
  profile?: ReadProfile | null,
): Promise<Opened> {
  if (pointer.kind === 'site') {
    const signIn = await companySignInApp(network, platform, new URL(pointer.origin).host, profile)
    return siteOpened(pointer.origin, platform, signIn)
  }
  const json = await getJson(network, appAnswerAddress(platform, pointer.app), profile)
  return openedFrom(json, pointer.app, platform, onDropped)
}

/**
 * A window's profile is signed in only after the first read, and the platform hides an unshared app
 * from visitors. So a 404 there is asked again as the account.
 */
export async function readOpenedAsPerson(
  network: Network,
  pointer: Pointer,
  platform: string,
  onDropped: OnDropped,
  profile: ReadProfile | null,
  account: ReadProfile,
): Promise<Opened> {
  try {
    return await readOpened(network, pointer, platform, onDropped, profile)
  } catch (error) {
    if (!isGone(error) || profile?.name === account.name) throw error
    return readOpened(network, pointer, platform, onDropped, account)
  }
}

/** The company's app through which its site signs in. It never fails. */
export async function companySignInApp(
  network: Network,
  platform: string,
  host: string,
  profile?: ReadProfile | null,
): Promise<SignInApp> {
  try {
    const list = await getJson(network, `${platform}/api/company-app/apps?company=${encodeURIComponent(host)}`, profile)
    const app = preferredApp(fieldsOf(list).apps)
    if (app !== undefined) return { app }
    return { problem: `${host} has no published app to sign in to. Open the link to your company's app instead.` }
  } catch (error) {
    return { problem: `${APPS_NOT_READ} (${messageOf(error)}).` }
  }
}

/** Whether the company's apps could not be read. Otherwise the company has none. */
export function appsWereNotRead(signIn: SignInApp): boolean {
  return 'problem' in signIn && signIn.problem.startsWith(APPS_NOT_READ)
}

/** Without the failure that the problem may quote. */
export function signInProblemForPeople(problem: string): string {
  return problem.startsWith(APPS_NOT_READ) ? `${APPS_NOT_READ}. Try again.` : problem
}

function preferredApp(list: unknown): string | undefined {
  const apps = elementsOf(list)
    .map(fieldsOf)
    .flatMap(({ id, kind }) => (isAppId(id) ? { id, kind } : []))
  const preferred = SIGN_IN_KIND_ORDER.flatMap((kind) => apps.filter((app) => app.kind === kind))
  return (preferred[0] ?? apps[0])?.id
}
