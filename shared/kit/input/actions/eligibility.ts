/*
 * Decides whether a menu shows an action and whether it is greyed. What the action declares is
 * checked first, so one that is ruled out never has its own `eligible` test run. What that test
 * throws passes through, like the errors for broken rules; the registry's resolve catches both,
 * captures them and leaves the action out.
 */
import type { ActionContext } from './context'
import type { Action, ActionRestriction, Eligibility } from './types'

const UNIVERSAL_VERBS = ['copy', 'cut', 'paste', 'undo', 'redo', 'find']

function isRuledOut(action: Action, context: ActionContext, restrict: ActionRestriction, canSignIn: boolean): boolean {
  const { id, category, surfaces = ['menu'], writes = [] } = action
  if (!surfaces.includes('menu') || context.excludedActionIds.has(id) || restrict.exclude?.includes(id)) return true
  if (restrict.categories && !restrict.categories.includes(category)) return true
  // One writable target is enough: an action that writes "x" and "note" stays where only "note" is
  // writable.
  if (writes.length > 0 && (context.readOnly || !context.writable.some(({ name }) => writes.includes(name))))
    return true
  // Where signing in is possible, a stranger is offered the action too.
  return Boolean(action.requiresAuth) && !context.auth.authenticated && !canSignIn
}

/** How a menu offers the action; nothing when it leaves it out. Throws when the action breaks the rules. */
export function menuEligibility(
  action: Action,
  context: ActionContext,
  restrict: ActionRestriction,
  canSignIn: boolean,
): Eligibility | undefined {
  if (isRuledOut(action, context, restrict, canSignIn)) return undefined
  const eligibility = action.eligible(context)
  const { status, verb = '', sentence } = eligibility
  const saysWhy = Boolean(sentence?.trim())
  // A sentence of mere blanks gives no reason.
  if (status === 'absent' || (status === 'unavailable' && !saysWhy)) return undefined
  if (status !== 'unavailable-verb') return eligibility
  if (action.category !== 'clipboard' || !UNIVERSAL_VERBS.includes(verb)) {
    throw new Error(
      `Action "${action.id}" answered unavailable-verb but only the six universal verbs (category "clipboard") may gray; it is absent instead.`,
    )
  }
  if (!saysWhy) throw new Error(`Universal verb "${action.id}" grayed without a sentence; a grayed verb must say why.`)
  return eligibility
}
