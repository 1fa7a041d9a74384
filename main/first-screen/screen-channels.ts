import type { Refusal } from '@quendal/bridges/contract'
import type { TypedSignIn } from '../account'
import { handleAsks } from '../channels'
import type { Removal } from '../opening'
import type { Services } from '../services'
import { SIGN_IN_PROVIDERS } from '../sign-in'
import type { AppWindows, FirstScreenWindow } from '../windows'
import { openWebPage } from './web-pages'

export interface ScreenChannelsHost extends Pick<Services, 'layer' | 'addresses' | 'signIn'> {
  readonly windows: AppWindows
  readonly firstScreen: FirstScreenWindow
  readonly typedSignIn: TypedSignIn
  readonly removal: Removal
}

/** The channels of the screens that an app's window shows in place of its app. */
export function handleScreenAsks(host: ScreenChannelsHost): void {
  const { layer, signIn, windows, firstScreen, typedSignIn, removal } = host
  const { signIns, loading } = windows
  const withAccount = <Answer>(answer: () => Answer) => (signIn.accountWide ? answer() : null)

  /** While it waits, the window is among those that the sign-in brings back. */
  async function waitingOnAccount(key: string, attempt: () => Promise<Refusal>): Promise<Refusal> {
    signIns.awaitAccount(key, true)
    const refusal = await attempt()
    if (refusal !== null) signIns.awaitAccount(key, false)
    return refusal
  }

  handleAsks(
    layer.channels,
    { group: 'screen', senderOf: (page) => windows.screenKeyOf(page) },
    {
      'screen:retry': (key) => void loading.load(key),
      'screen:sign-in': (key, provider) =>
        void signIns.startSignIn(key, typeof provider === 'string' ? provider : undefined),
      'screen:sign-in-choices': () => withAccount(() => ({ providers: SIGN_IN_PROVIDERS })),
      'screen:password'(key, email, password) {
        if (typeof email !== 'string' || typeof password !== 'string') return null
        return withAccount(() => waitingOnAccount(key, () => typedSignIn.passwordSignIn(email, password)))
      },
      'screen:create-account': (_, email, password) => withAccount(() => typedSignIn.createAccount(email, password)),
      'screen:code': (key, type, email, code, password) =>
        withAccount(() => waitingOnAccount(key, () => typedSignIn.codeSignIn(type, email, code, password))),
      'screen:mail-code': (_, type, email) => withAccount(() => typedSignIn.mailCode(type, email)),
      'screen:page'(_, name) {
        if (name === 'sign_up' || name === 'forgot_password') openWebPage(host, name)
      },
      'screen:remove': (key) => void removal.removeApp(key),
      'screen:home': () => firstScreen.show(),
    },
  )
}
