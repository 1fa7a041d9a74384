/*
 * Opens the root component at different addresses with a scripted bridge and checks the sentence a
 * person sees. The network fails throughout, so pages that get as far as loading show their error.
 * Later tests cover unsent words, the line about a sign-in that is not kept, and the room left for
 * a bar at the bottom edge.
 */
import { tokenFor } from '@quendal/auth/testing/tokens'
import type { BuiltBridge } from '@quendal/bridges/contract'
import { type Script, scriptedBuilt } from '@quendal/bridges/testing'
import { heardConsole } from '@quendal/kit/testing/console'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { show } from '../../testing/in-page'
import { BottomBar } from '../bottom-bar'
import { BuiltRoot, PageRoom } from './built-root'

const address = location.href
const network = window.fetch

beforeEach(() => {
  heardConsole()
  // Makes the outcome the same with or without a real network: the applet and company cases end in
  // the sentence about the unreachable server.
  window.fetch = () => Promise.reject(new TypeError('Load failed'))
})
afterEach(() => {
  window.fetch = network
  history.replaceState(null, '', address)
  // Without this, a bridge from an earlier test would remain, and the case outside the application
  // would find one.
  Reflect.deleteProperty(window, 'companyApp')
  vi.restoreAllMocks()
})

function open(query: string, script?: Script<BuiltBridge>) {
  // The address has to be set before drawing, because the root reads it once, for its first state.
  history.replaceState(null, '', `?${query}`)
  if (script) Object.assign(window, { companyApp: scriptedBuilt(script).bridge })
  return show(<BuiltRoot />)
}

const signedIn = (): { accessToken: string } => ({ accessToken: tokenFor('ada') })

// The address can settle the outcome before the session does. With `signed-out=1` the root returns
// before it connects, so the valid session in that row goes unused. With `offline=1` it starts on
// the offline screen and never connects.
test.for<[string, string, Script<BuiltBridge> | undefined, string]>([
  ['outside the application', 'company=north', undefined, 'This page runs inside the My Orvek app.'],
  ['signed out', 'company=north', { session: () => null }, 'Sign in to open this app.'],
  [
    'without a network, to somebody who may be signed in',
    'company=north',
    { session: () => null, awaitNetwork: () => true },
    'You’re offline',
  ],
  [
    'signed out of the platform, whoever this app was signed in as',
    'signed-out=1',
    { session: signedIn },
    'Sign in to open this app.',
  ],
  ['without a network, before it is known what it shows', 'offline=1', {}, 'You’re offline'],
  [
    'with a sign-in that names nobody',
    '',
    { session: () => ({ accessToken: 'x' }) },
    'The app handed this page a sign-in it cannot read.',
  ],
  [
    'with an applet beside a company',
    'applet=a&company=north',
    { session: signedIn },
    "We couldn't reach the server. Try again in a moment.",
  ],
  [
    'with neither',
    '',
    { session: signedIn },
    'This app opens in the quick version for now. Choose File, then Open the Quick Version.',
  ],
  [
    'with a company',
    'company=north',
    { session: signedIn },
    "This page could not be read: We couldn't reach the server. Try again in a moment.",
  ],
])('%s', async ([, query, script, words]) => {
  await open(query, script)
  await expect.element(page.getByText(words, { exact: true })).toBeVisible()
})

// Both addresses reach the sign-in screen without handing the applet storage to a user, which is
// why the words of `ada` must still be there.
test.for(['company=north', 'signed-out=1'])('what was written and not sent waits at %s', async (query) => {
  const name = 'quendal.applets.words/ada'
  localStorage.setItem(name, 'Dear makers')
  await open(query, { session: () => null })
  await expect.element(page.getByText('Sign in to open this app.')).toBeVisible()
  expect(localStorage.getItem(name)).toBe('Dear makers')
  localStorage.removeItem(name)
})

test('that the sign-in ends with this run is said on a company page, since it is said once', async () => {
  const notKept = vi.fn(() => 'Signed in until you quit')
  await open('company=north', { session: signedIn, notKept })
  await expect.element(page.getByText('Signed in until you quit')).toBeVisible()
})

// The chat takes the height of the window, while the form is 10px taller than it, so its last line
// starts out below the edge.
test.for([
  [
    'the message field of a chat',
    <section key="chat" data-applet-layout="chat" className="flex min-h-0 flex-1 flex-col justify-end">
      <p>Last</p>
    </section>,
  ],
  [
    'the last line of a form',
    <section key="form" style={{ height: 'calc(100vh + 10px)' }} className="flex flex-col justify-end">
      <p>Last</p>
    </section>,
  ],
] as const)('a line over the bottom edge does not cover %s', async ([, applet]) => {
  const screen = await render(<PageRoom isApplet>{applet}</PageRoom>)
  // An unset property parses to NaN, which counts as 0 here.
  const coveredPx = () => Number.parseFloat(document.documentElement.style.getPropertyValue('--covered-bottom')) || 0
  // Starting from 0 makes sure that the room measured below comes from the bar added next.
  await expect.poll(coveredPx).toBe(0)
  await screen.rerender(
    <PageRoom isApplet>
      {applet}
      <BottomBar>Offline</BottomBar>
    </PageRoom>,
  )
  const edgesOf = (words: string) => page.getByText(words).element().getBoundingClientRect()
  // Polls, because the room may be made only after the bar has been drawn.
  await expect.poll(() => edgesOf('Last').bottom <= edgesOf('Offline').top).toBe(true)
})
