import type { AppWindows } from '../app-windows'
import { ACCOUNT_KEY } from '../profile-session'
import type { Services } from '../services'
import type { AccountState } from './account-state'

export interface EndedSessionHost extends Pick<Services, 'installed' | 'signIn'> {
  readonly windows: AppWindows
  readonly account: AccountState
  /** Closes the windows that show the web site to the account, but for those in which somebody has written. */
  readonly closeUnwrittenAccountWindows: () => Promise<void>
}

/**
 * The platform can end the account's session alone, and the apps would stay open to whoever comes next. None opens then
 * until somebody signs in. Nothing is emptied, and a window in which the person has written stays as it is, since they may
 * not have sent that yet.
 */
export async function shutIfSessionEnded(host: EndedSessionHost): Promise<void> {
  const { installed, signIn, windows, account, closeUnwrittenAccountWindows } = host
  if (installed.person() === null || installed.signedOut()) return
  // Cookies that cannot be read say nothing.
  const person = await signIn.person().catch(() => undefined)
  const isOut = person === null || (person !== undefined && (await signIn.isSessionRefused(ACCOUNT_KEY)))
  if (!isOut) return
  installed.noteSessionEnded()
  account.set({ signedIn: false })
  const shut = windows.all().map(async ({ key, showing }) => {
    const isChatGone = await windows.chats.leaveChat(key)
    const isShut = isChatGone && showing === 'app' && !(await windows.isWrittenIn(key))
    if (isShut && installed.signedOut()) void windows.loading.load(key)
  })
  await Promise.all([closeUnwrittenAccountWindows(), ...shut])
}
