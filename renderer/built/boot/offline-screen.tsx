import { ownLook, WelcomeLayout } from '@quendal/auth/welcome'
import { AuthScreen, CENTRED_IN_PANE } from '../../pieces/auth-screen'
import { WaitingStatus } from '../../pieces/spinner'

/**
 * Stands where nobody could be asked who the person is, or what the app shows. It needs no button and no timer: the
 * desktop process watches the network, and loads the page again.
 */
export default function OfflineScreen() {
  return (
    <WelcomeLayout screen="built-offline" className="h-dvh">
      <AuthScreen icon={ownLook().icon} title="You’re offline" line="Reopens when online." className={CENTRED_IN_PANE}>
        <WaitingStatus label="Waiting for network" />
      </AuthScreen>
    </WelcomeLayout>
  )
}
