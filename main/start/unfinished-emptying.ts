import { recording } from '../errors'
import { isSafeKey } from '../pointer'
import { ACCOUNT_KEY } from '../profile-session'
import { allEnded } from '../steps'
import type { Application } from './application'

/** Ends what the last run left half done, before an app could show the person's data to whoever opens it. */
export async function finishEmptying({ state, windows: { profiles }, record }: Application): Promise<void> {
  const unfinished = state.emptying.unfinished().filter((key) => key === ACCOUNT_KEY || isSafeKey(key))
  const forget = (key: string) => (key === ACCOUNT_KEY ? profiles.forgetAccount() : profiles.forgetSignIn(key))
  await recording(record, { what: 'sign-out-failed' }, () =>
    state.emptying.during(unfinished, () => allEnded(unfinished.map(forget))),
  )
}
