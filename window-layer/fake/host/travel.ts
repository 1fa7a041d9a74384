/*
 * Takes one navigation, of a page or a frame, from its first address to an arrival. For each hop
 * `travel` asks the desktop side for a verdict, records the request and lets `answerTo` decide
 * what comes back: the test's script, the application's own files or a real request through
 * `goOut`. A redirect starts the next hop with a new question. The journey's signal is checked
 * after each wait, since it may have been aborted meanwhile.
 */
import { cookieHeader, isRedirect } from '../../core/profiles/profile'
import { isOwnAddress, LOAD_ERRORS, type NavigationQuestion, type ProfilePlace, toPortAddress } from '../../wire'
import type { LoadOutcome } from '../computer'
import type { FakeWorld } from './world'

const MOST_REDIRECTS = 20

/** One request of a page or of one of its frames. */
export interface PageLoad {
  /** As the port names it. */
  readonly address: string
  readonly topFrame: boolean
  /** What the profile's page-load hook added. */
  readonly headers: Readonly<Record<string, string>>
}

interface Journey extends NavigationQuestion {
  readonly profile: ProfilePlace
  /** Ends the journey, at whatever point it is. */
  readonly signal: AbortSignal
  /** The first address was allowed. */
  begun(): void
  requested(load: PageLoad): void
}

/** The response to a request that really went out. */
export interface Fetched {
  readonly status: number
  readonly text: string
}

export type Arrival =
  | { readonly at: 'page'; readonly address: string; readonly fetched?: Fetched }
  | { readonly at: 'failure'; readonly address: string; readonly code: number }
  | { readonly at: 'refusal'; readonly address: string; readonly markup?: string }

/**
 * `network` is left out because `answerTo` has by then turned it into the result of a real
 * request.
 */
type Answer = Exclude<LoadOutcome, 'network'> | Fetched

function codeOf(error: unknown): number {
  // `fetch` puts the system's error in `cause`. Wrapping with `Object` lets a missing cause or a
  // thrown non-object read as no code, which ends as a closed connection.
  const code = String(Object(Object(error).cause).code)
  if (/CERT|UNABLE_TO_VERIFY/.test(code)) return LOAD_ERRORS.ERR_CERT_INVALID
  if (/ENOTFOUND|EAI_AGAIN/.test(code)) return LOAD_ERRORS.ERR_NAME_NOT_RESOLVED
  return code === 'ECONNREFUSED' ? LOAD_ERRORS.ERR_CONNECTION_REFUSED : LOAD_ERRORS.ERR_CONNECTION_CLOSED
}

async function goOut({ fetch, profiles }: FakeWorld, { profile, signal }: Journey, load: PageLoad): Promise<Answer> {
  const cookie = cookieHeader(profiles.cookiesFor(profile, load.address))
  const headers = {
    accept: 'text/html',
    'sec-fetch-dest': load.topFrame ? 'document' : 'iframe',
    ...load.headers,
    ...(cookie && { cookie }),
  }
  try {
    // Redirects are not followed here, so that `travel` can ask about the next address and the
    // cookies of every hop are stored.
    const response = await fetch(load.address, { headers, signal, redirect: 'manual' })
    profiles.store(profile, load.address, response.headers.getSetCookie())
    const text = await response.text()
    return isRedirect(response)
      ? { redirect: response.headers.get('location') ?? '' }
      : { status: response.status, text }
  } catch (error) {
    return { fail: codeOf(error) }
  }
}

async function answerTo(world: FakeWorld, journey: Journey, address: string, load: PageLoad): Promise<Answer> {
  const page = world.pageOf(journey.page)
  const scripted = page && (await world.computer.onLoad(load.address, page))
  // A scripted outcome goes before all else, even being offline. `network` falls through, so own
  // addresses and the online state still count for it.
  if (scripted && scripted !== 'network') return scripted
  if (isOwnAddress(address)) {
    const verdict = await world.desktop.ask('own-file.request', { address, page: journey.page })
    if (!('error' in verdict)) return 'succeed'
    const excused = verdict.error === 'ERR_FILE_NOT_FOUND' && world.missingOwnPages === 'load'
    return excused ? 'succeed' : { fail: LOAD_ERRORS[verdict.error] }
  }
  if (!/^https?:/.test(address)) return 'succeed'
  if (!world.computer.system.online) return { fail: LOAD_ERRORS.ERR_INTERNET_DISCONNECTED }
  // Without a scripted outcome the world's `loads` setting decides whether the request really goes
  // out.
  return (scripted ?? world.loads) === 'network' ? world.activity.track(goOut(world, journey, load)) : 'succeed'
}

/** Follows a navigation through its redirects, asking the desktop process at each hop. Null: it hangs or was ended. */
export async function travel(world: FakeWorld, journey: Journey): Promise<Arrival | null> {
  const { page, topFrame, showing, signal } = journey
  let { address, cause, sendsForm } = journey
  // Hop 0 is the first address, so up to 21 requests are made: the first and 20 redirects.
  for (let hop = 0; hop <= MOST_REDIRECTS; hop++) {
    const verdict = await world.desktop.ask('page.navigation', { page, address, topFrame, cause, showing, sendsForm })
    if (signal.aborted) return null
    if (!verdict.allowed) return { at: 'refusal', address, markup: verdict.markup }
    // Waits for the first verdict, so a navigation refused at once does not disturb the load
    // before it.
    if (hop === 0) journey.begun()
    const load = { address: toPortAddress(address), topFrame, headers: verdict.headers }
    journey.requested(load)
    const answer = await answerTo(world, journey, address, load)
    if (signal.aborted || answer === 'hang') return null
    if (answer === 'succeed') return { at: 'page', address }
    if ('status' in answer) return { at: 'page', address, fetched: answer }
    if ('fail' in answer) return { at: 'failure', address, code: answer.fail }
    // Resolved against the present address: from the path /a/b, a redirect to c leads to /a/c.
    address = new URL(answer.redirect, address).href
    cause = 'redirect'
    // Most servers lead on to a page that is no answer to the form.
    sendsForm = false
  }
  return { at: 'failure', address, code: LOAD_ERRORS.ERR_TOO_MANY_REDIRECTS }
}
