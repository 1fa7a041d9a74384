import { EMAIL_NOT_CONFIRMED } from '@quendal/bridges/contract'
import { useRef, useState } from 'react'
import { AskingForm } from '../asking-form'
import { KitText } from '../pieces/text'
import { EmailField, SignInErrorLine, SignInField, SmallLink, SubmitButton, typedAddress } from './form-parts'
import type { PasswordSignIn } from './operations'
import { type Provider, ProviderButtons } from './provider-buttons'

interface PasswordFormProps {
  password: PasswordSignIn
  continueLabel: string
  providers: readonly Provider[]
  onForgot?(): void
  /** Leads to the code that was mailed when the account was made. */
  onEnterCode?(email: string, password: string): void
}

export function PasswordForm({ password: signIn, continueLabel, providers, onForgot, onEnterCode }: PasswordFormProps) {
  const { busy } = signIn
  const [typedEmail, setEmail] = useState('')
  const [password, setPassword] = useState('')
  /** The error that was showing when the person went on typing. */
  const [typedOver, setTypedOver] = useState<string | null>(null)
  const emailField = useRef<HTMLInputElement>(null)
  const passwordField = useRef<HTMLInputElement>(null)

  if (typedOver !== null && typedOver !== signIn.error) setTypedOver(null)
  const error = signIn.error === typedOver ? null : signIn.error
  const isUnconfirmed = error === EMAIL_NOT_CONFIRMED
  const email = typedAddress(typedEmail)
  const ready = email !== '' && password !== ''

  const typing = (setText: (text: string) => void) => (text: string) => {
    setText(text)
    setTypedOver(signIn.error)
  }

  function submit(): void {
    if (ready) {
      setTypedOver(null)
      signIn.onSubmit(email, password)
    } else {
      const missing = email ? passwordField : emailField
      missing.current?.focus()
    }
  }

  return (
    <AskingForm busy={busy} busyWords="Signing In…" onSubmit={submit}>
      <EmailField ref={emailField} value={typedEmail} disabled={busy} onText={typing(setEmail)} />
      <SignInField
        ref={passwordField}
        id="password"
        type="password"
        label="Password"
        autoComplete="current-password"
        value={password}
        invalid={Boolean(error) && !isUnconfirmed}
        disabled={busy}
        onText={typing(setPassword)}
      />
      <SignInErrorLine
        error={error}
        wayOn={
          isUnconfirmed &&
          onEnterCode && (
            <SmallLink
              data-action="enter-code"
              className="-my-1"
              autoFocus
              onClick={() => onEnterCode(email, password)}
            >
              Enter Code
            </SmallLink>
          )
        }
      />
      {onForgot && (
        <SmallLink data-action="forgot-password" className="-mt-1 -mr-1.5 -mb-1.5 self-end" onClick={onForgot}>
          Forgot Password
        </SmallLink>
      )}
      <SubmitButton data-action="sign-in" ready={ready} busy={busy} busyLabel="Signing In…">
        {continueLabel}
      </SubmitButton>
      {providers.length > 0 && (
        <>
          <div data-provider-divider="" className="my-1 flex items-center gap-2.5">
            <span className="flex-1 border-t" />
            <KitText variant="callout" tone="tertiary">
              or
            </KitText>
            <span className="flex-1 border-t" />
          </div>
          <ProviderButtons providers={providers} disabled={busy} />
        </>
      )}
    </AskingForm>
  )
}
