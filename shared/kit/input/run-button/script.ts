import { faceRules } from './faces'
import { failureWords } from './failure-words'
import { spendingRules } from './spending'

/**
 * The same constants and functions, under the same names, as a script for a page that runs without this package.
 * It is the very source text of the three rule makers, so the two can never differ. That is why each maker holds
 * all it needs inside itself: a name from outside would not exist in the other page.
 */
export const RUN_BUTTON_SCRIPT = `(function (words) {
  Object.assign(globalThis, (${faceRules})(words), (${spendingRules})(words))
})((${failureWords})());`
