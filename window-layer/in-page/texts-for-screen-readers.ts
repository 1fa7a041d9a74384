import type { Mend } from './mend-for-screen-readers'
import { renew } from './renew-for-screen-readers'

/** An editor would take what is changed in its text for the person's own doing. */
export function isWrittenIn(node: Node): boolean {
  const element = node instanceof Text ? node.parentElement : node
  return element instanceof HTMLElement && element.isContentEditable
}

/** How the elements are laid out, for as long as that stays so. */
let displays: Map<Element, string> | undefined

function displayOf(element: Element): string {
  // Before the styles have come, everything would seem to stand in a sentence.
  if (document.readyState === 'loading') return ''
  const display = displays?.get(element) ?? getComputedStyle(element).display
  displays?.set(element, display)
  return display
}

function layOutAs(element: HTMLElement, display: string): void {
  element.style.display = display
  displays?.set(element, display)
}

/**
 * For mends of all that stands in these nodes. After each, the engine works out styles anew, for which a list of 1,000 rows would
 * stand still for many seconds. So it is asked for all of them before.
 */
export function withLayoutOf(nodes: readonly Node[], mend: () => void): void {
  displays = new Map()
  try {
    for (const node of nodes) {
      if (node instanceof Element) displayOf(node)
      if (node instanceof Element || node instanceof Document) node.querySelectorAll('*').forEach(displayOf)
    }
    mend()
  } finally {
    displays = undefined
  }
}

const isInSentence = (element: Element) => /^(?:inline|contents)/.test(displayOf(element))

/** The block that lays out what stands in an element, or the element itself. */
function blockAround(element: Element | null): Element | null {
  let block = element
  while (block && isInSentence(block)) block = block.parentElement
  return block
}

/** The engine reads these out all the same with the line that they stand in, and ends the page's process at some. */
const HIDDEN_TEXTS = 'span[aria-hidden="true"]:not([role], :has(*))'

const hideText = (text: Element) => text.setAttribute('role', 'img')

/** The engine shows these to readers twice: within their sentence, and once more as a text of their own. */
const WORDS = `:is(cite, code, del, dfn, ins, kbd, label, samp, sub, sup, time, var,
  :is(abbr, b, bdi, em, i, mark, q, s, small, span, strong, u)[title]):not([role], [tabindex], [aria-label])`

function joinSentence(word: Element): void {
  if (word.textContent.trim() === '' || displayOf(word) !== 'inline') return
  word.setAttribute('role', 'none')
  // With newer engines, a control in a label would lose its place in the page.
  for (const control of word.querySelectorAll<HTMLElement>('input')) renew(control)
}

/** Within their sentence, these are a single character, and their words a text of its own. */
const INSERTS = 'a[href]:not(svg *), [role="img"]:not(svg, svg *, img, .katex, [aria-hidden="true"])'

/** Longer than a line of text can be. */
const MOST_CHARACTERS = 500

/** At least how many characters stand in the line before an insert. */
function charactersBefore(insert: Element): number {
  const block = blockAround(insert.parentElement)
  if (!block) return 0
  const before = new Range()
  before.setStart(block, 0)
  before.setEndBefore(insert)
  const { length } = before.toString().trim()
  if (length === 0 && !insert.previousElementSibling) return 0
  // Each picture and control is one too.
  return Math.min(length + 20, MOST_CHARACTERS)
}

const LEAD_IN = 'data-reader-lead-in'

/** A character that nobody sees or hears. */
export const UNHEARD = '\u200c'

/**
 * Asked for the line of an insert, the engine leaves out as many of its characters as stand in the line before it. Where
 * it has fewer, and any is outside Latin-1, the page's process ends. So the first ones are some that nobody sees or hears.
 */
function leadIn(insert: Element): void {
  const display = displayOf(insert)
  if (!display.startsWith('inline')) return
  const count = charactersBefore(insert)
  const first = insert.firstElementChild
  if (first?.hasAttribute(LEAD_IN)) {
    if (first.textContent.length < count) first.textContent = UNHEARD.repeat(count)
    return
  }
  if (count === 0) return
  const unheard = document.createElement('span')
  for (const [name, value] of Object.entries({ [LEAD_IN]: '', role: 'none', 'aria-hidden': 'true' })) {
    unheard.setAttribute(name, value)
  }
  // In a row with gaps it would take up one.
  unheard.style.cssText = display === 'inline' ? 'font-size: 0' : 'font-size: 0; position: absolute'
  unheard.textContent = UNHEARD.repeat(count)
  insert.prepend(unheard)
}

/** What is led in here comes by as a change, too. */
export const isOfLeadIn = ({ target, addedNodes }: MutationRecord): boolean =>
  [target, ...addedNodes].some((node) => node instanceof Element && node.hasAttribute(LEAD_IN))

/** Words that arrive in a line, as a model writes them, leave more before its inserts. */
export function leadInAnew(changes: readonly MutationRecord[]): void {
  const isInLine = (node: Node) =>
    node instanceof Text || (node instanceof Element && !node.hasAttribute(LEAD_IN) && isInSentence(node))
  // Many of them may have changed the same block, and each insert costs time.
  const blocks = new Set<Element | null>()
  for (const { type, target, addedNodes } of changes) {
    const around = target instanceof Element ? target : target.parentElement
    // What is led in here comes by as a change too. The inserts behind it have counted it already.
    if (around?.closest(`[${LEAD_IN}]`)) continue
    const arrived = type === 'characterData' ? [target] : Array.from(addedNodes)
    if (arrived.some(isInLine)) blocks.add(blockAround(around))
  }
  for (const block of blocks) {
    for (const insert of block?.querySelectorAll(INSERTS) ?? []) if (!isWrittenIn(insert)) leadIn(insert)
  }
}

const FORMULAS = '.katex[aria-label]'
const FORMULA_WORDS = 'data-reader-words'

/**
 * Of a picture in a sentence, readers say what is drawn instead of its name, and in a formula their arrow keys go in
 * circles. So its words join the sentence, and what is drawn is hidden.
 */
export function sayFormula(formula: Node): void {
  if (!(formula instanceof HTMLElement && formula.matches(FORMULAS))) return
  const [markup, drawing] = formula.querySelectorAll<HTMLElement>(':scope > :is(.katex-mathml, .katex-html)')
  if (!markup || !drawing) return
  const known = formula.querySelector(`:scope > [${FORMULA_WORDS}]`)
  const words = known ?? document.createElement('span')
  words.textContent = formula.getAttribute('aria-label')
  if (!known) {
    words.setAttribute(FORMULA_WORDS, '')
    words.setAttribute('role', 'none')
    words.setAttribute('style', 'font-size: 0')
    formula.prepend(words)
  }
  layOutAs(markup, 'none')
  drawing.setAttribute('role', 'img')
  // Else the line would end at it. One with a line of its own keeps its width, at whose end its number stands.
  if (displayOf(drawing) === 'block') drawing.style.width = '100%'
  layOutAs(drawing, 'inline-block')
  for (const name of ['role', 'aria-label']) formula.removeAttribute(name)
}

export const TEXT_MENDS: readonly Mend[] = [
  [FORMULAS, sayFormula],
  [HIDDEN_TEXTS, hideText],
  [WORDS, joinSentence],
  [INSERTS, leadIn],
]

/** Readers hear the texts of these from them. */
const SAY_THEIR_TEXTS = `[contenteditable], a[href], button, summary, label, option, h1, h2, h3, h4, h5, h6,
  [role="heading"], [role="button"], [role="link"], [role="option"], [role="tab"], [role="treeitem"], [role^="menuitem"],
  [role="checkbox"], [role="radio"], [role="switch"], [role="img"]`

/** Where a paragraph lays these out as blocks, a reader that asks for the last one's line ends the page's process. */
const SINGLE_CHARACTERS = 'a[href], button, input, select, textarea, img, [role="img"]'

/** A row, or texts that stand beside blocks. */
const isMixed = (block: Element) =>
  /flex|grid/.test(displayOf(block)) || Array.from(block.children).some((child) => !isInSentence(child))

/**
 * Whether the engine keeps the text that stands directly in this block from readers: in each `span`, and in a `div`
 * that is mixed.
 */
const isUnheard = (block: Element) =>
  block.matches('span:not([role])') ||
  (block.matches('div:not([role])') && isMixed(block) && !block.querySelector(SINGLE_CHARACTERS))

/** Has readers hear each text, by making the block around it a paragraph. */
export function makeParagraphs(root: Node): void {
  if (document.readyState === 'loading') return
  const unheard = new Set<Element>()
  const texts = document.createTreeWalker(root, NodeFilter.SHOW_TEXT)
  while (texts.nextNode()) {
    if (!texts.currentNode.textContent?.trim()) continue
    const block = blockAround(texts.currentNode.parentElement)
    if (block && isUnheard(block) && !block.closest(SAY_THEIR_TEXTS)) unheard.add(block)
  }
  // Only now, since after each change the engine works out all styles anew.
  for (const block of unheard) block.setAttribute('role', 'paragraph')
}
