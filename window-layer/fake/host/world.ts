import type { Page } from '../../port'
import type { Desktop } from '../../wire'
import type { Activity } from '../activity'
import type { FakeComputer } from '../computer'
import type { FakeProfiles } from './profiles'

export interface FakeHostOptions {
  readonly computer: FakeComputer
  readonly activity: Activity
  readonly fetch: typeof fetch
  readonly loads: 'succeed' | 'network'
  readonly missingOwnPages: 'load' | 'fail'
  /** The port's page, to hand to a test's scripts. */
  pageOf(id: number): Page | undefined
}

/** What the parts of one fake host share. */
export interface FakeWorld extends FakeHostOptions {
  readonly desktop: Desktop
  readonly profiles: FakeProfiles
}
