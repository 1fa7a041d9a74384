import { onPersonChange } from '@quendal/auth/custody/person-change'
import { createListeners } from '@quendal/kit/listeners'
import type { AppliedRecord, DirectiveHost, ValuesBefore } from './host'

export interface AppliedState {
  readonly status: 'applied'
  readonly applied: number
  readonly failed: number
  readonly message: string | null
  readonly records: readonly AppliedRecord[]
  /** How often the directive has run. */
  readonly copies: number
  readonly before: ValuesBefore | null
}

export type ApplyState =
  | { readonly status: 'idle' | 'checking' | 'finishing' | 'asking' }
  | { readonly status: 'applying'; readonly startedAt: number }
  | AppliedState
  | { readonly status: 'error'; readonly message: string }

type Confirm = NonNullable<DirectiveHost['confirm']>

/** How directives came out, by the host's `confirm` and the directive's key. All cards of one directive share it. */
let outcomes = new WeakMap<Confirm, Map<string, ApplyState>>()
const { subscribe, tell } = createListeners('[kind-directives] a listener of applied directives threw')

export const subscribeOutcomes = subscribe

export const sharedOutcome = (confirm: Confirm | undefined, key: string): ApplyState | undefined =>
  confirm && outcomes.get(confirm)?.get(key)

export function shareOutcome(confirm: Confirm, key: string, state: ApplyState): void {
  const known = outcomes.get(confirm) ?? new Map<string, ApplyState>()
  outcomes.set(confirm, known.set(key, state))
  tell()
}

let person = 0

/** Changes when another person takes over the page. What the one before had applied isn't theirs. */
export const personOfOutcomes = (): number => person

onPersonChange(() => {
  outcomes = new WeakMap()
  person += 1
  tell()
})
