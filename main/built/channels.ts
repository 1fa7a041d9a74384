import { cookiePortOf, heldOrganization, holdOrganization } from '@quendal/auth/desktop'
import type { DesktopWindow, Page } from '@quendal/window-layer/port'
import type { Handlers } from '../channels'
import { type WaitingPlace, watchOnline } from '../screens'
import type { BuiltApp } from './built-app'
import type { BuiltHost } from './host'
import type { PageTurns } from './page-turn'

/** What Sign In and Sign Out do in a built page. */
export interface PageSignIn {
  /** Returns whether somebody is signed in now. The page is then drawn again. */
  readonly signIn: () => Promise<boolean>
  /** Why the last one did not finish, when the person can do something about it. */
  readonly signInProblem: () => string | null
  /** It draws the page again. Without it, the person is signed out of this app alone. */
  readonly signOut?: () => Promise<void>
}

/** A page that the built form has opened. */
export interface BuiltPage extends WaitingPlace, PageSignIn {
  readonly openQuick?: () => void
  readonly page: Page
  readonly window: DesktopWindow
  readonly app: BuiltApp
  readonly turns: PageTurns
  /** Takes back all that the built form listens to. */
  readonly end: () => void
}

export function builtHandlers({ layer, addresses, chats }: BuiltHost): Handlers<'built', BuiltPage> {
  return {
    'built:session': ({ app }, refused) => app.session(typeof refused === 'string' ? refused : undefined),
    'built:not-kept': ({ app }) => app.notKeptLine(),
    'built:sign-in': ({ signIn }) => signIn(),
    'built:sign-in-problem': ({ signInProblem }) => signInProblem(),

    'built:await-network'(builtPage) {
      const { app, turns } = builtPage
      if (app.signIn.failure !== 'unreached') return false
      watchOnline(layer.clock, builtPage, addresses.web, () => {
        builtPage.stopWatchingOnline?.()
        turns.turn()
      })
      return true
    },

    async 'built:sign-out'({ app, page, turns, window, signOut }, hasEnded) {
      if (signOut && hasEnded !== true) return signOut()
      try {
        await app.signOut()
      } finally {
        // The session has ended even when its file could not be written.
        chats.resetBuiltChat(window)
        if (!page.isDestroyed()) turns.turnToStart()
      }
    },

    'built:organization-held'({ page }, userId) {
      if (typeof userId !== 'string') throw new Error('A person is needed to read the organization.')
      return heldOrganization(cookiePortOf(page.profile), addresses.web, userId)
    },

    'built:organization-hold'({ page }, userId, organizationId) {
      if (typeof userId !== 'string' || typeof organizationId !== 'string') {
        throw new Error('A person and an organization are needed.')
      }
      return holdOrganization(cookiePortOf(page.profile), addresses.web, userId, organizationId, layer.clock)
    },

    'built:keep': ({ app }, key, answer) => app.keep(key, answer),
    'built:kept': ({ app }, key) => app.reads.kept(key),
    'built:pages-version': ({ turns }) => turns.version,
    'built:reload': ({ turns }) => turns.turn(),
    'built:chat-on': ({ window }) => chats.builtChatOn(window),
    'built:chat-open': ({ window }) => chats.openBuiltChat(window),
    'built:open-quick': ({ openQuick }) => openQuick?.(),
  }
}
