import type { ProblemLine } from '@quendal/bridges/contract'

/** What the first screen can say about the account. */
export const PROBLEM_LINES = {
  held: { id: 'apps_not_read', line: 'Apps didn’t load. Retrying.', tone: 'neutral' },
  listFailed: { id: 'apps_read_failed', line: 'Apps didn’t load.', tone: 'danger', retry: true },
  cancelled: { id: 'browser_cancelled', line: 'Sign-in cancelled.', tone: 'neutral' },
  notLanded: { id: 'exchange_failed', line: 'Sign-in didn’t finish. Try again.', tone: 'danger' },
} as const satisfies Record<string, ProblemLine>
