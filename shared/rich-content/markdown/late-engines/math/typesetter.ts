// Loaded by itself, once a text holds a formula.

import type { ElementContent } from 'hast'
import { fromHtml } from 'hast-util-from-html'
import { formulaHtml } from './formula-html'
import type { Typesetter } from './math-engine'
import { addMathStyles } from './math-styles'

const MOST_KEPT = 500
/** For each text the typesetter keeps its formulas twice over, so that it still has them when the next piece arrives. */
const KEPT_FOR_EACH = 2
const kept = new Map<string, readonly ElementContent[]>()

/** An arriving answer is drawn again with each piece, and its formulas are the dearest part of that. */
const typesetter: Typesetter = (tex, { display, formulas = 1 }) => {
  const key = `${display ? 'd' : 'i'}${tex}`
  const known = kept.get(key)
  if (known) {
    kept.delete(key)
    kept.set(key, known)
    return known
  }
  const drawn = fromHtml(formulaHtml(tex, { display }), { fragment: true }).children.filter(
    (child) => child.type !== 'doctype',
  )
  kept.set(key, drawn)
  const oldest = kept.size > Math.max(MOST_KEPT, formulas * KEPT_FOR_EACH) ? kept.keys().next().value : undefined
  if (oldest !== undefined) kept.delete(oldest)
  return drawn
}

addMathStyles()

export default typesetter
