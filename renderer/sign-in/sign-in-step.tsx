import type { ProblemLine } from '@quendal/bridges/contract'
import { AuthScreen, type AuthScreenProps } from '../pieces/auth-screen'
import { KitButton } from '../pieces/button'
import { ProblemBanner } from '../problem-banner'
import { SmallLink } from './form-parts'
import type { PasswordSignIn } from './operations'
import { PasswordForm } from './password-form'
import type { Provider } from './provider-buttons'

export interface SignInStepProps extends Pick<AuthScreenProps, 'icon' | 'titleSize' | 'line' | 'className'> {
  title?: string
  problem?: ProblemLine | null
  continueLabel?: string
  signUpLabel?: string
  /** Without it the step is one button, which continues in the browser. */
  password?: PasswordSignIn
  providers?: readonly Provider[]
  onContinue?(): void
  onForgotPassword?(): void
  onSignUp?(): void
  onEnterCode?(email: string, password: string): void
  onCancel?(): void
}

export function SignInStep({
  title = 'Quendal account',
  problem,
  continueLabel = 'Continue',
  signUpLabel = 'Don’t Have an Account?',
  password,
  providers = [],
  onContinue,
  onForgotPassword,
  onSignUp,
  onEnterCode,
  onCancel,
  ...screen
}: SignInStepProps) {
  const notices = problem && <ProblemBanner problem={problem} />
  const cancel = onCancel && (
    <KitButton data-action="close" onClick={onCancel}>
      Cancel
    </KitButton>
  )
  const signUp = onSignUp && (
    <SmallLink data-action="sign-up" onClick={onSignUp}>
      {signUpLabel}
    </SmallLink>
  )

  if (password) {
    return (
      <AuthScreen {...screen} title={title} notices={notices} footer={cancel ?? null} links={signUp}>
        <PasswordForm
          password={password}
          continueLabel={continueLabel}
          providers={providers}
          onForgot={onForgotPassword}
          onEnterCode={onEnterCode}
        />
      </AuthScreen>
    )
  }

  const footer = (
    <>
      {cancel}
      <KitButton data-action="sign-in" variant="primary" onClick={onContinue}>
        {continueLabel}
      </KitButton>
    </>
  )
  const links = (onForgotPassword || signUp) && (
    <>
      {onForgotPassword && (
        <SmallLink data-action="forgot-password" onClick={onForgotPassword}>
          Forgot Password
        </SmallLink>
      )}
      {signUp}
    </>
  )
  return <AuthScreen {...screen} title={title} notices={notices} footer={footer} links={links} />
}
