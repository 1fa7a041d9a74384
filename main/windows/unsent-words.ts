import { withinTime } from '@quendal/kit/within-time'
import type { Clock, Page } from '@quendal/window-layer/port'
import { isTypedIn, isUsed } from './typing'

const LOOK_FOR_WORDS_MS = 1000

/** Other inputs have a value too. */
const WRITTEN_IN = [
  'textarea',
  'input:not([type=checkbox], [type=radio], [type=color], [type=button], [type=submit], [type=reset], [type=range], [type=search])',
  '[contenteditable]:not([contenteditable=false])',
].join()

/** Forms that only ask to be shown something else. */
const SEARCHES = 'form:is([role=search], [method=get i], [action]:not([method=post i]), :has([type=search]))'

/**
 * What somebody has chosen in a form, which takes no key. Lists, boxes to tick, days, colours and the like mostly are a filter's, so
 * they count only where a button sends them. The engine knows what a person has changed, and marks the button too once it has sent.
 */
const IS_ANSWERED = `(element.form && (element.files?.length > 0 ||
  (element.type === 'radio' && element.checked && !element.defaultChecked) ||
  (element.matches(':is(select, input):user-valid') && element.value !== '' && !element.form.matches('${SEARCHES}') &&
    [...element.form.elements].some((button) => button.type === 'submit' && !button.matches(':user-valid')))))`

/**
 * Whoever searches has written nothing that they will miss, and what an applet's form marks as sent can't be lost. Nobody can look
 * into a frame, so the one that had the keyboard last counts as filled.
 */
export const FILLED_FIELD_SCRIPT = `(function isFilled(root) {
  return root.activeElement?.localName === 'iframe' || [...root.querySelectorAll(':not([data-applet-sent] *)')].some((element) =>
    (element.shadowRoot && isFilled(element.shadowRoot)) || ${IS_ANSWERED} ||
    (element.matches('${WRITTEN_IN}') && element.checkVisibility() && (element.value ?? element.textContent).trim() !== ''))
})(document)`

/** Whether the engine could take back anything that was written there. It knows nothing of what a page writes itself, at a key. */
export const IS_CHANGED_SCRIPT = `Document.prototype.queryCommandEnabled.call(document, 'undo') ||
  [...document.querySelectorAll('input, select')].some((element) => ${IS_ANSWERED})`

/** Whether somebody has written in what the page shows, by keys or by the mouse alone, as with the menu's "Paste". */
export async function isWrittenIn(clock: Clock, page: Page): Promise<boolean> {
  if (isTypedIn(page)) return true
  if (!isUsed(page)) return false
  const isChanged = async () => (await page.evaluate(IS_CHANGED_SCRIPT, 'apart')) === true
  return withinTime(clock, LOOK_FOR_WORDS_MS, 'a page', isChanged).catch(() => false)
}

/** Whether some of it still stands there. A page that can't tell counts as one that holds some, if they have written in it. */
export async function holdsWords(clock: Clock, page: Page): Promise<boolean> {
  if (!(await isWrittenIn(clock, page))) return false
  const holds = async () => (await page.evaluate(FILLED_FIELD_SCRIPT, 'apart')) !== false
  return withinTime(clock, LOOK_FOR_WORDS_MS, 'a page', holds).catch(() => true)
}
