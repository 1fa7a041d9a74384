import { ownLook, WelcomeLayout } from '@quendal/auth/welcome'
import type { BuiltBridge } from '@quendal/bridges/contract'
import { companyAppBridge } from '@quendal/data'
import { useEffect, useRef, useState } from 'react'
import { ErrorLine } from '../../error-line'
import { AuthScreen, CENTRED_IN_PANE } from '../../pieces/auth-screen'
import { KitButton } from '../../pieces/button'
import { WaitingStatus } from '../../pieces/spinner'

/** From then on a further press opens the browser again: the person may have closed its tab. */
const PRESS_AGAIN_MS = 5000

/** The number of presses so far, the last of which is being waited for. */
type Waiting = number | null

/**
 * Asks a person who is signed out of this app to sign in. It never leaves by itself: after a sign-in the desktop process
 * loads the page again.
 */
export default function SignInScreen() {
  const bridge = companyAppBridge<Partial<BuiltBridge> & Pick<BuiltBridge, 'session'>>()
  const presses = useRef(0)
  const [waiting, setWaiting] = useState<Waiting>(null)
  const [failed, setFailed] = useState(false)
  const [problem, setProblem] = useState<string | null>(null)
  const canPress = useMayPressAgain(waiting)

  async function signIn(): Promise<void> {
    if (!bridge?.signIn) return
    const press = ++presses.current
    setWaiting(press)
    setFailed(false)
    const signedIn = await bridge.signIn().catch(() => false)
    // Further presses join the same sign-in, which ends for all of them at once.
    if (press !== presses.current) return
    setWaiting(null)
    setFailed(!signedIn)
    if (signedIn) return setProblem(null)
    try {
      if (bridge.signInProblem) setProblem(await bridge.signInProblem())
    } catch (failure) {
      console.error('company-app: asking why the sign-in did not finish failed', failure)
    }
  }

  return (
    <WelcomeLayout screen="built-sign-in" data-built-sign-in="" className="h-dvh">
      <AuthScreen
        icon={ownLook().icon}
        title="Signed out"
        line="Sign in to open this app."
        className={CENTRED_IN_PANE}
        notices={
          failed && (
            <ErrorLine variant="body" selectable data-built-sign-in-problem="">
              {problem ?? 'Sign-in didn’t finish. Try again.'}
            </ErrorLine>
          )
        }
        footer={
          <KitButton
            variant="primary"
            autoFocus
            className="window-no-drag min-w-22"
            disabled={!canPress || !bridge?.signIn}
            // The button gets no promise: it would stay busy for as long as the browser is open.
            onClick={() => void signIn()}
          >
            {failed ? 'Try Again' : 'Sign In'}
          </KitButton>
        }
      >
        {waiting !== null && <WaitingStatus label="Waiting for browser" />}
      </AuthScreen>
    </WelcomeLayout>
  )
}

/** False for the first seconds of each wait. */
function useMayPressAgain(waiting: Waiting): boolean {
  const [waitedFor, setWaitedFor] = useState<Waiting>(null)
  useEffect(() => {
    if (waiting === null) return
    const timer = setTimeout(() => setWaitedFor(waiting), PRESS_AGAIN_MS)
    return () => clearTimeout(timer)
  }, [waiting])
  return waiting === null || waitedFor === waiting
}
