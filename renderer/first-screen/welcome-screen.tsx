import { WelcomeLayout } from '@quendal/auth/welcome'
import type { FirstScreenState, Refusal } from '@quendal/bridges/contract'
import { useEffect, useMemo } from 'react'
import { reported } from '../reported'
import { AccountSignIn } from '../sign-in/account-sign-in'
import type { SignInBridge } from '../sign-in/operations'
import type { FirstScreenStore } from './store'

/**
 * Keeps the form busy until the home shows. That takes one more request after the sign-in, and an idle form would seem
 * to have failed.
 */
function busyUntilHome({ bridge, caughtUp }: FirstScreenStore): SignInBridge {
  async function thenHome(signIn: Promise<Refusal>): Promise<Refusal> {
    const refusal = await signIn
    if (!refusal) await caughtUp()
    return refusal
  }
  return {
    ...bridge,
    passwordSignIn: (...args) => thenHome(bridge.passwordSignIn(...args)),
    codeSignIn: (...args) => thenHome(bridge.codeSignIn(...args)),
  }
}

export function WelcomeScreen({ store, state }: { store: FirstScreenStore; state: FirstScreenState }) {
  const { bridge } = store
  const { waiting, signedOut, problem, providers } = state
  const cancel = useMemo(() => reported(() => bridge.cancel()), [bridge])

  useEffect(() => {
    if (!waiting) return
    const cancelOnEscape = (event: KeyboardEvent) => {
      if (event.key === 'Escape' && !event.defaultPrevented) cancel()
    }
    window.addEventListener('keydown', cancelOnEscape)
    return () => window.removeEventListener('keydown', cancelOnEscape)
  }, [waiting, cancel])

  return (
    <WelcomeLayout screen="welcome">
      <AccountSignIn
        bridge={busyUntilHome(store)}
        step={waiting ? 'waiting' : 'signed_out'}
        comesForward
        line={signedOut && 'You signed out.'}
        problem={problem}
        providers={providers}
        onCancelWait={cancel}
      />
    </WelcomeLayout>
  )
}
