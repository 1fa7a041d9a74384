import { useState } from 'react'
import { AskingForm } from '../asking-form'
import { useAttempt } from '../use-attempt'
import { EmailField, SignInErrorLine, SubmitButton, typedAddress } from './form-parts'
import type { ResetOperations } from './operations'

export function ResetEmailForm({ reset, onSent }: { reset: ResetOperations; onSent(email: string): void }) {
  const { busy, error, clearingError, run } = useAttempt()
  const [typedEmail, setEmail] = useState('')
  const email = typedAddress(typedEmail)

  function submit(): void {
    if (!email) return
    run(
      () => reset.send(email),
      () => onSent(email),
    )
  }

  return (
    <AskingForm busy={busy} busyWords="Sending the code…" onSubmit={submit}>
      <EmailField value={typedEmail} invalid={error !== null} disabled={busy} onText={clearingError(setEmail)} />
      <SignInErrorLine error={error} />
      <SubmitButton data-action="send-code" ready={email !== ''} busy={busy}>
        Send Code
      </SubmitButton>
    </AskingForm>
  )
}
