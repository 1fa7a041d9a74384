import type { GlyphRow } from '../drawing'
import type { FamilyId } from '../families'
import { BUSINESS_GLYPHS } from './business.generated'
import { CONNECT_GLYPHS } from './connect.generated'
import { CREATE_GLYPHS } from './create.generated'
import { GROW_GLYPHS } from './grow.generated'
import { INTELLIGENCE_GLYPHS } from './intelligence.generated'
import { KNOW_GLYPHS } from './know.generated'
import { PLAN_GLYPHS } from './plan.generated'
import { SOLUTIONS_GLYPHS } from './solutions.generated'
import { UTILITIES_GLYPHS } from './utilities.generated'

/** The icons are drawn in `tools/generate/app-icons/drawings`. */
export const GLYPHS_BY_FAMILY: Readonly<Record<FamilyId, readonly GlyphRow[]>> = {
  intelligence: INTELLIGENCE_GLYPHS,
  create: CREATE_GLYPHS,
  plan: PLAN_GLYPHS,
  connect: CONNECT_GLYPHS,
  know: KNOW_GLYPHS,
  grow: GROW_GLYPHS,
  business: BUSINESS_GLYPHS,
  utilities: UTILITIES_GLYPHS,
  solutions: SOLUTIONS_GLYPHS,
}
