import { isDeepStrictEqual } from 'node:util'
import type { ProblemLine } from '@quendal/bridges/contract'

interface AccountFacts {
  /** False until it was first read. */
  readonly signedIn: boolean
  /** A sign-in waits for the browser. */
  readonly waiting: boolean
  readonly problem: ProblemLine | null
}

/** What the menus and the first screen say of the account. */
export class AccountState {
  readonly #onChanged: () => void
  #now: AccountFacts = { signedIn: false, waiting: false, problem: null }

  constructor(onChanged: () => void) {
    this.#onChanged = onChanged
  }

  get now(): AccountFacts {
    return this.#now
  }

  set(facts: Partial<AccountFacts>): void {
    const now = { ...this.#now, ...facts }
    if (isDeepStrictEqual(now, this.#now)) return
    this.#now = now
    this.#onChanged()
  }
}

/** The problems of the account, as the first screen words them. */
export const PROBLEM_LINES = {
  held: { id: 'apps_not_read', line: 'Apps didn’t load. Retrying.', tone: 'neutral' },
  notChecked: { id: 'apps_not_checked', line: 'Apps couldn’t be checked.', tone: 'neutral', retry: true },
  listFailed: { id: 'apps_read_failed', line: 'Apps didn’t load.', tone: 'danger', retry: true },
  cancelled: { id: 'browser_cancelled', line: 'Sign-in cancelled.', tone: 'neutral' },
  noBrowser: { id: 'browser_not_opened', line: 'No browser could be opened.', tone: 'danger' },
  notLanded: { id: 'exchange_failed', line: 'Sign-in didn’t finish. Try again.', tone: 'danger' },
} as const satisfies Record<string, ProblemLine>
