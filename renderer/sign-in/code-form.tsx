import { PASSWORD_TOO_WEAK, type Refusal } from '@quendal/bridges/contract'
import { useEffect, useRef, useState } from 'react'
import { AskingForm } from '../asking-form'
import { useAttempt } from '../use-attempt'
import { CodeField, isWholeCode, SignInErrorLine, SignInField, SmallLink, SubmitButton } from './form-parts'
import type { ResendNews } from './resend-button'
import { useLeaving } from './use-leaving'

interface CodeFormProps {
  asksNewPassword: boolean
  submitLabel: string
  /** Of the last resend. Its refusal shows in the form's error line. */
  news: ResendNews | null
  onSubmit(code: string, newPassword: string): Promise<Refusal>
  /** For a code that the link in its mail may have used up. The person can then sign in with their password. */
  onSignIn?: (() => void) | undefined
}

export function CodeForm({ asksNewPassword, submitLabel, news, onSubmit, onSignIn }: CodeFormProps) {
  const { busy, error, setError, clearingError, run } = useAttempt()
  const [code, setCode] = useState('')
  const [newPassword, setNewPassword] = useState('')
  const ready = isWholeCode(code) && (!asksNewPassword || newPassword !== '')
  const codeField = useRef<HTMLInputElement>(null)
  const passwordField = useRef<HTMLInputElement>(null)
  const isPasswordWeak = error === PASSWORD_TOO_WEAK

  // Without the code a password signs nobody in, and the mail may take its time.
  useLeaving(isWholeCode(code) ? code + newPassword : '', busy, () => {
    setCode('')
    setNewPassword('')
  })
  useEffect(() => {
    if (!news) return
    setError(news.refusal)
    if (!news.newCode) return
    setCode('')
    codeField.current?.focus()
  }, [setError, news])
  useEffect(() => {
    if (isPasswordWeak) passwordField.current?.focus()
  }, [isPasswordWeak])

  return (
    <AskingForm
      data-code-form={asksNewPassword ? 'reset' : 'sign-up'}
      busy={busy}
      busyWords="Checking the code…"
      onSubmit={() => ready && run(() => onSubmit(code, newPassword))}
    >
      <CodeField
        ref={codeField}
        value={code}
        invalid={error !== null && !isPasswordWeak}
        onText={clearingError(setCode)}
      />
      {asksNewPassword && (
        <SignInField
          ref={passwordField}
          id="new-password"
          type="password"
          label="New Password"
          autoComplete="new-password"
          value={newPassword}
          invalid={isPasswordWeak}
          onText={clearingError(setNewPassword)}
        />
      )}
      <SignInErrorLine
        error={error}
        wayOn={
          error &&
          onSignIn && (
            <SmallLink data-action="back-to-sign-in" className="-my-1" onClick={onSignIn}>
              Sign In
            </SmallLink>
          )
        }
      />
      <SubmitButton data-action={asksNewPassword ? 'reset' : 'verify'} ready={ready} busy={busy}>
        {submitLabel}
      </SubmitButton>
    </AskingForm>
  )
}
