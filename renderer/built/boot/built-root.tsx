import type { BuiltBridge } from '@quendal/bridges/contract'
import { companyAppBridge, connectPage, type PageConnection } from '@quendal/data'
import { cn } from '@quendal/design-system/cn'
import { peopleErrorSentence } from '@quendal/kit/error-sentences'
import { lazyWithRecovery } from '@quendal/kit/lazy'
import { type ReactNode, Suspense, useEffect, useState } from 'react'
import { KitText } from '../../pieces/text'
import { keepAppletStorageFor } from '../applet-view/keepers'
import { BusyLine } from '../busy-line'
import { CompanyPage } from '../company-page'
import { OPENS_IN_QUICK_VERSION } from '../quick-version'

const OfflineScreen = lazyWithRecovery(() => import('./offline-screen'))
const SignInScreen = lazyWithRecovery(() => import('./sign-in-screen'))
// A company's site does without all that applets need.
const AppletView = lazyWithRecovery(() => import('../applet-view'))

type RootState =
  | { readonly at: 'opening' }
  | { readonly at: 'signed-out' }
  | { readonly at: 'offline' }
  | { readonly at: 'failed'; readonly sentence: string }
  | { readonly at: 'ready'; readonly connection: PageConnection; readonly accessToken: string }

/** An application that is older than this page doesn't have it. */
type RootBridge = Omit<BuiltBridge, 'awaitNetwork'> & Partial<Pick<BuiltBridge, 'awaitNetwork'>>

async function connect(bridge: RootBridge, isSignedOut: boolean): Promise<RootState> {
  try {
    if (isSignedOut) return { at: 'signed-out' }
    const connection = await connectPage(bridge)
    const session = connection && (await bridge.session())
    if (session) {
      keepAppletStorageFor(connection.userId)
      return { at: 'ready', connection, accessToken: session.accessToken }
    }
    // What was written here stays for whoever comes back. A sign-out empties it, and so does another person's sign-in.
    return { at: (await bridge.awaitNetwork?.()) ? 'offline' : 'signed-out' }
  } catch (failure) {
    console.error('company-app: the page could not connect', failure)
    return { at: 'failed', sentence: peopleErrorSentence(failure) }
  }
}

/** What the page was opened for, by its address. */
function readTarget() {
  const query = new URLSearchParams(location.search)
  return {
    applet: query.get('applet'),
    company: query.get('company'),
    organizationId: query.get('org')?.toLowerCase(),
    isOffline: query.has('offline'),
    /** The platform shows the app to nobody who is signed out, so the page does not know what it is to draw. */
    isSignedOut: query.has('signed-out'),
  }
}

export function BuiltRoot() {
  const [bridge] = useState(() => companyAppBridge<BuiltBridge>())
  const [{ applet, company, organizationId, isOffline, isSignedOut }] = useState(readTarget)
  const [state, setState] = useState<RootState>(() => {
    if (!bridge) return { at: 'failed', sentence: 'This page runs inside the My Orvek app.' }
    return { at: isOffline ? 'offline' : 'opening' }
  })

  useEffect(() => {
    let isMounted = true
    if (bridge && !isOffline) void connect(bridge, isSignedOut).then((next) => isMounted && setState(next))
    return () => {
      isMounted = false
    }
  }, [bridge, isOffline, isSignedOut])

  switch (state.at) {
    case 'opening':
      return <BusyLine aria-busy="true" />
    case 'signed-out':
      return (
        <Suspense fallback={<div aria-busy="true" />}>
          <SignInScreen />
        </Suspense>
      )
    case 'offline':
      return (
        <Suspense fallback={<div aria-busy="true" />}>
          <OfflineScreen />
        </Suspense>
      )
    case 'failed':
      return <Line role="alert">{state.sentence}</Line>
    case 'ready': {
      const { connection, accessToken } = state
      if (!applet && !company) {
        return (
          <Line role="status" data-built-cannot-draw="">
            {OPENS_IN_QUICK_VERSION}
          </Line>
        )
      }
      return (
        <PageRoom isApplet={Boolean(applet)}>
          {bridge && <NotKeptLine bridge={bridge} />}
          {applet ? (
            <Suspense fallback={<BusyLine aria-busy="true" />}>
              <AppletView connection={connection} applet={applet} organizationId={organizationId} />
            </Suspense>
          ) : (
            <CompanyPage
              client={connection.backendClient}
              accessToken={accessToken}
              slug={company ?? ''}
              companyId={organizationId}
              organization={connection.organization}
            />
          )}
        </PageRoom>
      )
    }
  }
}

/** Applets leave free what lies over the bottom edge of the window. A company's site does so by itself. */
export function PageRoom({ isApplet, children }: { isApplet: boolean; children: ReactNode }) {
  // A chat or a form fills what the line above it leaves of the window, so that its message field stays in sight.
  const appletRoom = 'pb-(--covered-bottom) has-data-applet-layout:h-screen'
  return <div className={cn('flex min-h-screen flex-col', isApplet && appletRoom)}>{children}</div>
}

/** A sentence in the place of a page. */
function Line({ children, ...props }: { role: 'alert' | 'status'; children: ReactNode }) {
  return (
    <KitText as="p" tone="secondary" selectable className="mx-auto max-w-form text-balance p-8 text-center" {...props}>
      {children}
    </KitText>
  )
}

/** Says that the sign-in ends with this run. The application says it once on each computer, so it has to be drawn. */
function NotKeptLine({ bridge }: { bridge: BuiltBridge }) {
  const [line, setLine] = useState<string | null>(null)
  useEffect(() => {
    bridge
      .notKept()
      .then(setLine, (failure) => console.error('company-app: asking whether the sign-in is kept failed', failure))
  }, [bridge])
  return (
    line && (
      <p
        role="status"
        data-built-not-kept=""
        className="border-b bg-window px-4 py-1.5 text-center text-callout text-label-secondary"
      >
        {line}
      </p>
    )
  )
}
