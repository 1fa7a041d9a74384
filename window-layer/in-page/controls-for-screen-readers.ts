import type { Mend } from './mend-for-screen-readers'
import { renew } from './renew-for-screen-readers'
import { UNHEARD } from './texts-for-screen-readers'

/** The engine keeps from screen readers that these are buttons, and whether they are open. */
const SUMMARIES = 'details > summary:first-of-type'

const ICONS = 'a svg, button svg, summary svg'

/**
 * The engine ends the page's process when a reader asks for a line in which a control holds nothing but a drawing.
 * As a picture the drawing is safe. One without a name stays silent, as before.
 */
function makePicture(icon: Element): void {
  const role = icon.getAttribute('role')
  if (role !== null && role !== 'none' && role !== 'presentation') return
  const isNamed = role === null && (icon.hasAttribute('aria-label') || icon.querySelector(':scope > title') !== null)
  icon.setAttribute('role', 'img')
  if (!isNamed) icon.setAttribute('aria-hidden', 'true')
}

/** The engine gives these no name of what stands in them. */
const DRAWN_CONTROLS = 'svg :is(a, [role="button"]):not([aria-label], [aria-labelledby])'

function nameByContent(control: Element): void {
  const name = control.textContent.trim().replace(/\s+/g, ' ')
  if (name !== '') control.setAttribute('aria-label', name)
}

const CONTROLS = 'a[href], button, input, select, textarea'

/** Around nothing but a control, as at the number of a footnote, these end the page's process in the same way. */
const AROUND_CONTROLS = `:is(sup, sub, ins, del, code, time, dfn, label):not([role]):has(${CONTROLS})`

function passOver(around: Element): void {
  const isControl = (node: Node) => (node instanceof Element ? node.matches(CONTROLS) : !node.textContent?.trim())
  if ([...around.childNodes].every(isControl)) around.setAttribute('role', 'none')
}

/** Readers pass over the focus of a group, such as a card that a key turns. */
const GROUPS_WITH_KEYBOARD = '[role="group"][tabindex="0"]:is([aria-label], [aria-labelledby])'

const makeArticle = (group: Element) => group.setAttribute('role', 'article')

/** Such as the boxes of a graph: nothing would be said of them. */
const UNNAMED_GROUPS_WITH_KEYBOARD = '[role="group"][tabindex="0"]:not([aria-label], [aria-labelledby])'

const namedGroups = new WeakSet<Element>()

function nameGroup(group: Element): void {
  const texts = document.createTreeWalker(group, NodeFilter.SHOW_TEXT)
  const words: string[] = []
  while (texts.nextNode()) words.push(texts.currentNode.textContent?.trim() ?? '')
  const name = words.filter(Boolean).join(', ')
  if (name === '' || name === group.getAttribute('aria-label')) return
  namedGroups.add(group)
  group.setAttribute('aria-label', name)
  makeArticle(group)
}

function makeButton(summary: Element): void {
  if (!summary.hasAttribute('role')) summary.setAttribute('role', 'button')
  summary.setAttribute('aria-expanded', String(summary.parentElement?.hasAttribute('open')))
}

export const CONTROL_MENDS: readonly Mend[] = [
  [ICONS, makePicture],
  [SUMMARIES, makeButton],
  [DRAWN_CONTROLS, nameByContent],
  [AROUND_CONTROLS, passOver],
  [GROUPS_WITH_KEYBOARD, makeArticle],
  [UNNAMED_GROUPS_WITH_KEYBOARD, nameGroup],
]

/** The box of a graph may still get its words. */
export function renameGroup(changed: Node): void {
  const group = (changed instanceof Element ? changed : changed.parentElement)?.closest('[role="article"]')
  if (group && namedGroups.has(group)) nameGroup(group)
}

/** What each control last said. */
const known = new WeakMap<Element, string>()

/** A reader keeps what a control once said: "Stop" for what has become "Send", or "Running" for what has ended. */
export function renameControl(changed: Node): void {
  const control = (changed instanceof Element ? changed : changed.parentElement)?.closest<HTMLElement>(
    'button, a[href]:not(svg *), summary',
  )
  // One that has the keyboard would lose it to the reader.
  if (!control || control.contains(document.activeElement)) return
  const said = [control.ariaLabel, control.textContent.replaceAll(UNHEARD, ''), control.getAttribute('title')].join()
  if (known.get(control) === said) return
  known.set(control, said)
  renew(control)
}

/** Tells the reader when a part of the page opens or closes. */
export function watchSummaries(page: Document): void {
  const onToggle = ({ target }: Event) => {
    const summary = target instanceof HTMLDetailsElement && target.querySelector(':scope > summary')
    if (summary) makeButton(summary)
  }
  // It does not bubble.
  page.addEventListener('toggle', onToggle, true)
}
