import type { ScreensBridge, SignInChoices } from '@quendal/bridges/contract'
import { useEffect, useState } from 'react'
import { AccountSignIn } from '../sign-in/account-sign-in'
import { ReasonLine, ScreenButton, ScreenPanel } from './screen-parts'

interface SignedOutScreenProps {
  bridge: ScreensBridge
  reason: string
  /** Set when the app asks for a sign-in. Otherwise the person has signed out. */
  asked: boolean
}

export function SignedOutScreen({ bridge, reason, asked }: SignedOutScreenProps) {
  const [choices, setChoices] = useState<SignInChoices | null | 'unknown'>('unknown')
  useEffect(() => {
    // If this fails, the screen shows one button, which continues in the browser.
    bridge.signInChoices().then(setChoices, () => setChoices(null))
  }, [bridge])

  if (choices === 'unknown') return null
  if (!choices) {
    return (
      <ScreenPanel
        title={asked ? 'Sign In' : 'You signed out'}
        line={asked ? 'This app asks who you are.' : 'Every app on this computer is signed out.'}
        notices={<ReasonLine reason={reason} />}
        footer={<ScreenButton id="sign-in" label="Sign In" autoFocus action={() => bridge.signIn()} />}
      />
    )
  }
  return (
    <AccountSignIn
      bridge={bridge}
      step="signed_out"
      title={asked ? 'Sign In' : 'You signed out'}
      providers={choices.providers}
      firstError={reason || null}
    />
  )
}
