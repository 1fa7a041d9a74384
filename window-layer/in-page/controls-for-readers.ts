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

/** The engine reads these out all the same with the line that they stand in, and ends the page's process at some. */
const HIDDEN_TEXTS = 'span[aria-hidden="true"]:not([role], :has(*))'

/** Where such a text has no visible character, the engine ends the page's process too. */
const NAMED_TEXTS = ':is(span, bdi)[title]:not([role], :has(*))'

const INVISIBLE = /^\p{Cf}+$/u

function hideText(text: Element): void {
  if (text.matches(NAMED_TEXTS) && INVISIBLE.test(text.textContent)) text.setAttribute('aria-hidden', 'true')
  if (text.matches(HIDDEN_TEXTS)) text.setAttribute('role', 'img')
}

const CONTROLS = 'a[href], button, input, select, textarea'

/** Around nothing but a control, as at the number of a footnote, these end the page's process in the same way. */
const AROUND_CONTROLS = `:is(sup, sub, ins, del, code, time, dfn, label):not([role]):has(${CONTROLS})`

function passOver(around: Element): void {
  const isControl = (node: Node) => (node instanceof Element ? node.matches(CONTROLS) : !node.textContent?.trim())
  if ([...around.childNodes].every(isControl)) around.setAttribute('role', 'none')
}

function makeButton(summary: Element): void {
  if (!summary.hasAttribute('role')) summary.setAttribute('role', 'button')
  summary.setAttribute('aria-expanded', String(summary.parentElement?.hasAttribute('open')))
}

function mendIn(root: ParentNode): void {
  for (const icon of root.querySelectorAll(ICONS)) makePicture(icon)
  for (const summary of root.querySelectorAll(SUMMARIES)) makeButton(summary)
  for (const text of root.querySelectorAll(`${HIDDEN_TEXTS}, ${NAMED_TEXTS}`)) hideText(text)
  for (const around of root.querySelectorAll(AROUND_CONTROLS)) passOver(around)
}

function mend(node: Node): void {
  if (!(node instanceof Element)) return
  if (node.matches(ICONS)) makePicture(node)
  if (node.matches(SUMMARIES)) makeButton(node)
  hideText(node)
  if (node.matches(AROUND_CONTROLS)) passOver(node)
  mendIn(node)
}

/** Mends the controls that stand in the document, and each that comes, before the reader can ask for it. */
export function mendControls(page: Document): void {
  mendIn(page)
  new MutationObserver((changes) => {
    for (const { addedNodes } of changes) addedNodes.forEach(mend)
  }).observe(page, { subtree: true, childList: true })
  // It does not bubble.
  const onToggle = ({ target }: Event) => {
    const summary = target instanceof HTMLDetailsElement && target.querySelector(':scope > summary')
    if (summary) makeButton(summary)
  }
  page.addEventListener('toggle', onToggle, true)
}
