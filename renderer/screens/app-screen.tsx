/*
 * Turns a screen description into the panel that a window shows in place of its app. The name of
 * the screen picks the panel, and its buttons call methods of the bridge. The sign-in panel keeps
 * its own state in another module; the panels here are drawn from their props alone.
 */
import { WelcomeLayout } from '@quendal/auth/welcome'
import type { ScreensBridge } from '@quendal/bridges/contract'
import type { ReactElement } from 'react'
import { ABSENT_SCREENS_BRIDGE } from '../absent-bridges'
import { WaitingStatus } from '../pieces/spinner'
import { PROBLEM_KINDS, type ProblemKind, type ProblemWords, type Screen } from './screen-at'
import { DetailsDisclosure, ReasonLine, ScreenButton, ScreenPanel } from './screen-parts'
import { SignedOutScreen } from './signed-out-screen'

interface AppScreenProps {
  screen: Screen
  bridge: ScreensBridge
}

/** What an app window shows while it cannot show its app. */
export function AppScreen(props: AppScreenProps) {
  return <WelcomeLayout screen={props.screen.name}>{panelOf(props)}</WelcomeLayout>
}

/**
 * There is no default case: a new member of Screen without a case leaves a path without a result,
 * which the type checker reports under strict null checks.
 */
function panelOf({ screen, bridge }: AppScreenProps): ReactElement {
  switch (screen.name) {
    case 'signed-out':
      return <SignedOutScreen bridge={bridge} reason={screen.reason} asked={screen.asked} />
    case 'signing-in':
      return <SigningInScreen bridge={bridge} reason={screen.reason} />
    case 'problem':
      return <ProblemScreen bridge={bridge} kind={screen.kind} detail={screen.detail} />
    case 'offline':
      return <OfflineScreen bridge={bridge} detail={screen.detail} />
  }
}

/**
 * An empty reason means that the browser is still awaited: waiting line, quiet button. With a
 * reason the waiting line goes and the button becomes the primary one.
 */
function SigningInScreen({ bridge, reason }: { bridge: ScreensBridge; reason: string }) {
  return (
    <ScreenPanel
      title="Continue in browser"
      notices={<ReasonLine reason={reason} />}
      footer={<ScreenButton id="sign-in" label="Try Again" quiet={!reason} action={() => bridge.signIn()} />}
    >
      {!reason && <WaitingStatus label="Waiting for browser" />}
    </ScreenPanel>
  )
}

function ProblemScreen({ bridge, kind, detail }: { bridge: ScreensBridge; kind: ProblemKind; detail: string }) {
  // The wider type is needed because kinds without a retry have no `retryLabel` property in the
  // table's literal type.
  const { title, line, retryLabel }: ProblemWords = PROBLEM_KINDS[kind]
  const footer = (
    <>
      {!retryLabel && <ScreenButton id="remove" label="Remove" quiet action={() => bridge.remove()} />}
      <ScreenButton id="home" label="Home" quiet={Boolean(retryLabel)} action={() => bridge.home()} />
      {retryLabel && <ScreenButton id="retry" label={retryLabel} action={() => bridge.retry()} />}
    </>
  )
  // With a `retryLabel`, as for 'crashed', the panel offers details, a quiet Home and a primary
  // Reload. Without one, as for 'missing', it offers a quiet Remove and a primary Home, and the
  // detail is not shown.
  return (
    <ScreenPanel
      title={title}
      line={line}
      notices={retryLabel && <DetailsDisclosure detail={detail} />}
      footer={footer}
    />
  )
}

/**
 * It needs no timer: the desktop process watches the network and loads the page again. In the windows of the web site it
 * has nobody to ask for that, and so no button.
 */
function OfflineScreen({ bridge, detail }: { bridge: ScreensBridge; detail: string }) {
  // Compared by identity below, so a copy of the absent bridge would bring the button back.
  const retry = <ScreenButton id="retry" label="Try Again" quiet action={() => bridge.retry()} />
  return (
    <ScreenPanel
      title="You’re offline"
      line="Reopens when online."
      notices={<DetailsDisclosure detail={detail} />}
      footer={bridge !== ABSENT_SCREENS_BRIDGE && retry}
    >
      <WaitingStatus label="Waiting for network" />
    </ScreenPanel>
  )
}
