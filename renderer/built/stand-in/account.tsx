import type { BuiltBridge } from '@quendal/bridges/contract'
import { type PageConnection, tokenClaims } from '@quendal/data'
import { textFieldOf } from '@quendal/kit/unknown-value'
import { useCallback } from 'react'
import { KitButton } from '../../kit/button'
import { KitText } from '../../kit/text'
import { useAttempt } from '../../use-attempt'
import { Note, Row, Section } from './section'
import { type Answer, useAnswer } from './use-answer'
import { useOrganization } from './use-organization'

export function Account({ bridge, connected }: { bridge: BuiltBridge; connected: Answer<PageConnection | null> }) {
  if (connected.at === 'waiting') return <Section title="Account" aria-busy />
  if (connected.at === 'failed') {
    return (
      <Section title="Account">
        <Note failed>{connected.sentence}</Note>
      </Section>
    )
  }
  return connected.value ? <SignedIn bridge={bridge} connection={connected.value} /> : <SignedOut bridge={bridge} />
}

function SignedIn({ bridge, connection }: { bridge: BuiltBridge; connection: PageConnection }) {
  const session = useAnswer(useCallback(() => bridge.session(), [bridge]))
  const notKept = useAnswer(useCallback(() => bridge.notKept(), [bridge]))
  const { organization } = useOrganization(connection)
  const signOut = (
    <KitButton size="sm" onClick={() => bridge.signOut()}>
      Sign Out
    </KitButton>
  )
  return (
    <Section title="Account" action={signOut}>
      <Row name="Signed in as" data-built-person={connection.userId}>
        {session.at === 'answered' && textFieldOf(tokenClaims(session.value?.accessToken), 'email')}
      </Row>
      <Row name="Organization" data-built-organization={organization?.id ?? ''}>
        {organization?.name}
      </Row>
      <Row name="Role" className="capitalize">
        {organization?.role}
      </Row>
      {notKept.at === 'answered' && notKept.value && (
        <KitText as="p" role="status" data-built-not-kept="" tone="secondary" variant="callout" className="py-1.5">
          {notKept.value}
        </KitText>
      )}
    </Section>
  )
}

/** After a sign-in the desktop process loads the page again. */
function SignedOut({ bridge }: { bridge: BuiltBridge }) {
  const { busy, error, run } = useAttempt()
  const signIn = async () =>
    (await bridge.signIn()) ? null : ((await bridge.signInProblem()) ?? 'Sign-in didn’t finish. Try again.')
  // A further press opens the browser again, since the person may have closed its tab.
  const press = () => void (busy ? bridge.signIn() : run(signIn))
  return (
    <Section title="Signed out" data-built-sign-in="">
      <div className="m-auto flex flex-col items-center gap-3 py-2 text-center">
        {error ? (
          <KitText as="p" role="alert" tone="danger" data-built-sign-in-problem="">
            {error}
          </KitText>
        ) : (
          <KitText as="p" role="status" tone="secondary">
            {busy ? 'Waiting for browser' : 'Sign in to open this app.'}
          </KitText>
        )}
        <KitButton variant="primary" onClick={press}>
          {error ? 'Try Again' : 'Sign In'}
        </KitButton>
      </div>
    </Section>
  )
}
