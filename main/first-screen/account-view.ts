import type { FirstScreenState, ProblemLine } from '@quendal/bridges/contract'
import { type PersonListRead, PROBLEM_LINES } from '../account'

export interface AccountFacts {
  readonly read: PersonListRead
  /** An account switch waits for the new person's list. */
  readonly held: boolean
  /** The person signed out on this computer. */
  readonly signedOut: boolean
  readonly waiting: boolean
  readonly problem: ProblemLine | null
}

/** A list that did not come is never shown as being signed out. */
export function accountView(
  facts: AccountFacts,
): Pick<FirstScreenState, 'signedIn' | 'waiting' | 'signedOut' | 'problem'> {
  const { read, held, signedOut, waiting, problem } = facts
  if (read.list) return { signedIn: true, waiting: false, signedOut: false, problem }
  const failed = read.failed && read.person !== null
  const listProblem = signedOut ? null : held ? PROBLEM_LINES.held : failed ? PROBLEM_LINES.listFailed : null
  return { signedIn: listProblem !== null, waiting, signedOut, problem: listProblem ?? problem }
}
