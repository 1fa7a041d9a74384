// A power cut, a crash or a quit can come while apps are being emptied of a person, and emptying one can fail. The next start
// then ends that work, or it would show their data to whoever opens it.
import { rmSync } from 'node:fs'
import { join } from 'node:path'
import { messageOf } from '@quendal/kit/message-of'
import { readFields } from '../built/read-fields'
import { recording } from '../errors'
import { elementsOf } from '../outside-values'
import { isSafeKey } from '../pointer'
import { ACCOUNT_KEY } from '../profile-session'
import type { Services } from '../services'
import { everyStep } from '../steps'
import { writeWholeFile } from '../whole-file'
import type { Application } from './application'

const keptFile = ({ layer }: Pick<Services, 'layer'>) => join(layer.app.dataFolder(), 'unfinished-emptying.json')

export function keepUnfinishedEmptying(services: Pick<Services, 'layer' | 'state' | 'record'>): void {
  const file = keptFile(services)
  const keys = services.state.emptying.keys()
  try {
    if (keys.length === 0) rmSync(file, { force: true })
    else writeWholeFile(file, JSON.stringify({ keys }))
  } catch (error) {
    services.record({ what: 'sign-out-failed', message: messageOf(error) })
  }
}

/** Before anything is loaded or signed in there. */
export async function finishEmptying(application: Application): Promise<void> {
  const { state, windows, record } = application
  const { keys } = readFields(keptFile(application))
  state.emptying.emptyAgain = async (key) => {
    try {
      await windows.profiles.emptyAgain(key)
    } catch (error) {
      record({ what: 'sign-out-failed', message: messageOf(error), profile: key })
      throw error
    }
  }
  state.emptying.writeDown = () => keepUnfinishedEmptying(application)
  // A moment later, as work with nothing to do has ended by then.
  state.emptying.onChanged = () => setImmediate(state.emptying.writeDown)
  // Whoever signs in after this start must not be signed out by the next.
  rmSync(keptFile(application), { force: true })
  const unfinished = elementsOf(keys)
    .filter((key) => typeof key === 'string')
    .filter((key) => key === ACCOUNT_KEY || isSafeKey(key))
  if (unfinished.length === 0) return
  const { profiles } = windows
  const emptying = everyStep(
    unfinished.map((key) => () => (key === ACCOUNT_KEY ? profiles.forgetAccount() : profiles.forgetSignIn(key))),
  )
  state.emptying.during(unfinished, emptying)
  await recording(record, { what: 'sign-out-failed' }, () => emptying)
}
