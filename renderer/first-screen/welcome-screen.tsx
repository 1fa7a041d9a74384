import { WelcomeLayout } from '@quendal/auth/welcome'
import type { FirstScreenBridge, FirstScreenState } from '@quendal/bridges/contract'
import { useEffect, useMemo } from 'react'
import { reported } from '../reported'
import { AccountSignIn } from '../sign-in/account-sign-in'

export function WelcomeScreen({ bridge, state }: { bridge: FirstScreenBridge; state: FirstScreenState }) {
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
        bridge={bridge}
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
