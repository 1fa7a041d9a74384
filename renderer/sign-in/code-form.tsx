import type { Refusal } from '@quendal/bridges/contract'
import { useEffect, useState } from 'react'
import { AskingForm } from '../asking-form'
import { useAttempt } from '../use-attempt'
import { CodeField, isWholeCode, SignInErrorLine, SignInField, SubmitButton } from './form-parts'

export interface CodeFormProps {
  asksNewPassword: boolean
  submitLabel: string
  /** How the last resend ended. It shows in the form's error line. */
  note: Refusal
  onSubmit(code: string, newPassword: string): Promise<Refusal>
}

export function CodeForm({ asksNewPassword, submitLabel, note, onSubmit }: CodeFormProps) {
  const { busy, error, setError, clearingError, run } = useAttempt()
  const [code, setCode] = useState('')
  const [newPassword, setNewPassword] = useState('')
  const ready = isWholeCode(code) && (!asksNewPassword || newPassword !== '')
  useEffect(() => setError(note), [setError, note])

  return (
    <AskingForm
      data-code-form={asksNewPassword ? 'reset' : 'sign-up'}
      busy={busy}
      busyWords="Checking the code…"
      onSubmit={() => ready && run(() => onSubmit(code, newPassword))}
    >
      <CodeField value={code} invalid={error !== null} onText={clearingError(setCode)} />
      {asksNewPassword && (
        <SignInField
          id="new-password"
          type="password"
          label="New Password"
          autoComplete="new-password"
          value={newPassword}
          onText={clearingError(setNewPassword)}
        />
      )}
      <SignInErrorLine error={error} />
      <SubmitButton data-action={asksNewPassword ? 'reset' : 'verify'} ready={ready} busy={busy}>
        {submitLabel}
      </SubmitButton>
    </AskingForm>
  )
}
