import type { ProviderChoice, Refusal } from '@quendal/bridges/contract'
import { ownValue } from '@quendal/kit/own-value'
import { reported } from '../reported'
import { useAttempt } from '../use-attempt'
import { passwordOperations, type SignInBridge } from './operations'
import { providerMarks } from './provider-marks'
import { SignInPanel, type SignInPanelProps } from './sign-in-panel'

interface AccountSignInProps extends Omit<SignInPanelProps, 'password' | 'providers'> {
  bridge: SignInBridge
  providers: readonly ProviderChoice[]
  /** What the password form says before anything was tried. */
  firstError?: Refusal
}

/** The sign-in panel over a bridge, as the welcome and an app's signed-out screen both show it. */
export function AccountSignIn({ bridge, providers, firstError, ...panel }: AccountSignInProps) {
  const { busy, error, run, abandon } = useAttempt(firstError)
  return (
    <SignInPanel
      titleSize="quiet"
      continueLabel="Sign In"
      signUpLabel="Create Account"
      password={{
        busy,
        error,
        onSubmit: (email, password) => run(() => bridge.passwordSignIn(email, password)),
        onLeave: abandon,
        ...passwordOperations(bridge),
      }}
      providers={providers.map(({ id, label }) => ({
        id,
        label,
        mark: ownValue(providerMarks, id),
        onSelect: reported(() => {
          abandon()
          return bridge.signIn(id)
        }),
      }))}
      onContinue={reported(() => bridge.signIn())}
      onForgotPassword={reported(() => bridge.page('forgot_password'))}
      onSignUp={reported(() => bridge.page('sign_up'))}
      {...panel}
    />
  )
}
