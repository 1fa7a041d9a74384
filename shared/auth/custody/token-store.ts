import { bindCustodyClient } from './registry'
import { type SessionView, sessionViewOfToken } from './session-view'
import type { CustodyStatus, SessionCustodyStore, SessionEvent, SessionListener } from './store'

type Token = string | null | undefined

export interface TokenSessionOptions {
  /** Called at every read, because the store itself keeps no token. */
  readonly accessToken: () => Token | Promise<Token>
  readonly endpoint?: string
  readonly refresh?: () => Token | Promise<Token>
  /** Signs the person out at the token's source. */
  readonly signOut?: () => unknown
}

/** The error for something that only the host's own sign-in may do. */
export function hostsOwn(action: string): Error {
  return new Error(`${action} is done by this app's own sign-in, not through the database client.`)
}

function eventOf(status: CustodyStatus, held: string | undefined, next: string | undefined): SessionEvent | undefined {
  if (status === 'unknown') return 'INITIAL_SESSION'
  if (next === held) return undefined
  if (held === undefined) return 'SIGNED_IN'
  return next === undefined ? 'SIGNED_OUT' : 'TOKEN_REFRESHED'
}

/**
 * Makes a store over a source of tokens; `viewOf` decides which tokens name a person. The store notices changes only
 * when it is read: it has no timer, and nobody notifies it.
 */
export function custodyStoreOver(
  source: TokenSessionOptions,
  viewOf: (token: Token) => SessionView | null,
): SessionCustodyStore {
  // No set: the page's scripts can change what all sets do, and would be handed the session.
  let listeners: readonly SessionListener[] = []
  let status: CustodyStatus = 'unknown'
  let held: string | undefined

  function adopt(token: Token): SessionView | null {
    const view = viewOf(token)
    const event = eventOf(status, held, view?.access_token)
    status = view ? 'signed_in' : 'signed_out'
    held = view?.access_token
    if (event) for (const listener of listeners) listener(event, view)
    return view
  }
  const ask = async () => adopt(await source.accessToken())
  const refuse = (action: string) => Promise.reject(hostsOwn(`The session action "${action}"`))

  return {
    endpoint: source.endpoint ?? 'spa:token',
    get status() {
      return status
    },
    endedOnServer: false,
    twoAccountsSignedIn: false,
    problem: null,
    onProblem(listener) {
      listener(null)
      return () => {}
    },
    async retry() {
      await ask()
    },
    session: ask,
    accessToken: async () => (await ask())?.access_token ?? null,
    async refresh() {
      const view = source.refresh ? adopt(await source.refresh()) : await ask()
      if (!view) throw hostsOwn('Signing in')
      return view
    },
    reload: ask,
    act: refuse,
    call: refuse,
    async signOut(options) {
      if (!source.signOut || options?.scope === 'others') throw hostsOwn('Signing out')
      await source.signOut()
      await ask()
    },
    onChange(listener) {
      const others = () => listeners.filter((one) => one !== listener)
      listeners = [...others(), listener]
      return () => {
        listeners = others()
      }
    },
  }
}

export function tokenCustodyStore(options: TokenSessionOptions): SessionCustodyStore {
  return custodyStoreOver(options, sessionViewOfToken)
}

export function bindTokenSession(client: object, options: TokenSessionOptions): void {
  bindCustodyClient(client, tokenCustodyStore(options))
}
