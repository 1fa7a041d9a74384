import type { FamilyId } from '@quendal/icons/app-icons/families'
import type { SourceIcon } from '../source'
import { BUSINESS } from './business'
import { CONNECT } from './connect'
import { CREATE } from './create'
import { GROW } from './grow'
import { INTELLIGENCE } from './intelligence'
import { KNOW } from './know'
import { PLAN } from './plan'
import { SOLUTIONS } from './solutions'
import { UTILITIES } from './utilities'

/** After a change: `npm run generate app-icons`, then judge it among the others with `npm run icon-sheet`. */
export const DRAWINGS: Readonly<Record<FamilyId, readonly SourceIcon[]>> = {
  intelligence: INTELLIGENCE,
  create: CREATE,
  plan: PLAN,
  connect: CONNECT,
  know: KNOW,
  grow: GROW,
  business: BUSINESS,
  utilities: UTILITIES,
  solutions: SOLUTIONS,
}
