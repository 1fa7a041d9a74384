import { WelcomeLayout } from '@quendal/auth/welcome'
import type { FirstScreenBridge } from '@quendal/bridges/contract'
import { useState } from 'react'
import { AskingForm } from '../asking-form'
import { ErrorLine } from '../error-line'
import { AuthScreen, CENTRED_IN_PANE } from '../pieces/auth-screen'
import { KitButton } from '../pieces/button'
import { KitInput } from '../pieces/fields'
import { reported } from '../reported'
import { useAttempt } from '../use-attempt'

export function AddAppScreen({ bridge, canGoBack }: { bridge: FirstScreenBridge; canGoBack: boolean }) {
  const { busy, error, clearingError, run } = useAttempt()
  const [text, setText] = useState('')
  const back = (
    <KitButton data-action="back" onClick={reported(() => bridge.home())}>
      Back
    </KitButton>
  )

  return (
    <WelcomeLayout screen="add">
      <AuthScreen title="Add App" footer={canGoBack ? back : null} className={CENTRED_IN_PANE}>
        <AskingForm busy={busy} busyWords="Checking the link…" onSubmit={() => run(() => bridge.open(text))}>
          <div className="flex gap-2">
            <KitInput
              id="link"
              size="xl"
              placeholder="App link"
              aria-label="App link"
              autoComplete="off"
              spellCheck={false}
              autoFocus
              value={text}
              invalid={error !== null}
              aria-describedby={error === null ? undefined : 'link-error'}
              onText={clearingError(setText)}
            />
            <KitButton
              type="submit"
              variant="primary"
              size="xl"
              data-action="add-link"
              aria-label="Add"
              className="min-w-18"
              disabled={text.trim() === ''}
              busy={busy}
              busyLabel=""
            >
              Add
            </KitButton>
          </div>
          <div className="-mb-3 min-h-4.5">
            <ErrorLine id="link-error" data-link-error="">
              {error}
            </ErrorLine>
          </div>
        </AskingForm>
      </AuthScreen>
    </WelcomeLayout>
  )
}
