import { describe } from 'vitest'
import type { Side } from '../stage'
import { appLife } from './app-life'
import { bridges } from './bridges'
import { keys } from './keys'
import { loads } from './loads'
import { navigation } from './navigation'
import { ownPages } from './own-pages'
import { profiles } from './profiles'
import { services } from './services'
import { windows } from './windows'

const TABLE = {
  'app life': appLife,
  windows,
  loads,
  navigation,
  'own pages': ownPages,
  bridges,
  profiles,
  keys,
  services,
}

/** The one table of what the layer does. The fake and the real host both run it, so that the fake cannot drift. */
export function describeBehaviour(side: Side): void {
  for (const [subject, tests] of Object.entries(TABLE)) describe(subject, () => tests(side))
}
