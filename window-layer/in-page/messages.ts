import { HEADINGS } from './headings-for-screen-readers'

const REGIONS = '[aria-live], [role="alert"], [role="status"], [role="log"], output'

/** These are said as a whole, whatever in them has changed. */
const WHOLE = '[role="alert"], [role="status"], output'

/** What comes in pieces, such as a sentence and its button, is one message. */
const COMES_TOGETHER_MS = 150

const MOST_CHARACTERS = 400

const PARAGRAPH_END = '\0'

const isSilent = (region: Element) =>
  region.getAttribute('aria-live') === 'off' || region.closest('[aria-busy="true"]:not([role="status"])') !== null

const isWhole = (region: Element) =>
  region.getAttribute('aria-atomic') === 'true' || (region.matches(WHOLE) && !region.hasAttribute('aria-atomic'))

/** What only says that it is on its way. An answer has many such parts, and says itself when it is there. */
const ON_ITS_WAY = /^(?:still |table )?(?:loading|rendering|arriving|updating)\b[^.,:;!?]*(?:…|\.{3})?$/i

/** Between these a reader makes a pause. */
const PARAGRAPHS = 'p, div, li, tr, h1, h2, h3, h4, h5, h6, dt, dd, section'

/** What a node says: its texts, and the names of what shows none. Each paragraph is a line. */
function wordsOf(node: Node): string {
  if (node instanceof Text) return node.data
  if (node instanceof HTMLBRElement) return PARAGRAPH_END
  if (!(node instanceof Element) || node.matches('[aria-hidden="true"], script, style, iframe')) return ''
  if (!node.checkVisibility({ visibilityProperty: true })) return ''
  const name = node.getAttribute('aria-label') ?? node.getAttribute('alt')
  const words = (!node.matches(REGIONS) && name) || Array.from(node.childNodes, wordsOf).join('') || name || ''
  if (node.matches(PARAGRAPHS)) return `${PARAGRAPH_END}${words}${PARAGRAPH_END}`
  return getComputedStyle(node).display === 'inline' && words !== name ? words : ` ${words} `
}

const sentenceOf = (nodes: Iterable<Node>) =>
  Array.from(nodes, wordsOf)
    .join(PARAGRAPH_END)
    .split(PARAGRAPH_END)
    .map((words) => words.replace(/\s+/g, ' ').trim())
    .filter(Boolean)
    .reduce((text, words) => text + (text === '' || /[.,:;!?…]$/.test(text) ? ' ' : ', ') + words, '')
    .trim()

const shortened = (text: string) =>
  text.length > MOST_CHARACTERS ? `${text.slice(0, MOST_CHARACTERS).replace(/\s+\S*$/, '')} …` : text

/** What lies in another one of them is said with it. */
function outermost(nodes: ReadonlySet<Node>): Node[] {
  const isInside = (node: Node) => {
    for (let around = node.parentNode; around; around = around.parentNode) if (nodes.has(around)) return true
    return false
  }
  return [...nodes].filter((node) => node.isConnected && !isInside(node))
}

/** What has the keyboard is another thing after a press, such as a card that was turned, and shows something else. */
function tellChange(holder: Element, say: (text: string) => void): void {
  const ids = holder.matches('button, a') ? '' : holder.getAttribute('aria-describedby')
  const shown = (ids ?? '').split(/\s+/).flatMap((id) => holder.ownerDocument.getElementById(id) ?? [])
  say(shortened([holder.ariaLabel, sentenceOf(shown)].filter(Boolean).join('. ')))
}

const LISTS_THAT_CLOSE = 'button[role="combobox"][aria-expanded="false"]'

const CHOSEN_TAB = '[role="tab"][aria-selected="true"]'

/** Readers say that the list has closed, and not what was chosen in it; and of a tab, only what the space bar does. */
function tellChoice(control: Element, isByEnter: boolean, say: (text: string) => void): void {
  if (control !== control.ownerDocument.activeElement) return
  const shown = sentenceOf(control.childNodes)
  if (control.matches(LISTS_THAT_CLOSE)) say(shortened(shown))
  else if (control.matches(CHOSEN_TAB) && isByEnter) say(`${shortened(shown)}, selected`)
}

/** Tells what the page's live regions say, as browsers tell it to screen readers. Returns how to say its status once more. */
export function watchMessages(page: Document, say: (text: string) => void): () => void {
  /** The regions that have changed, each with what is new in it. */
  const changed = new Map<Element, Set<Node>>()
  const said = new WeakMap<Element, string>()

  function note(region: Element | null | undefined, news: Node): void {
    if (!region) return
    if (changed.size === 0) setTimeout(tell, COMES_TOGETHER_MS)
    const noted = changed.get(region)
    if (noted) noted.add(news)
    else changed.set(region, new Set([news]))
  }

  function noteRegionsIn(node: Node): void {
    if (!(node instanceof Element)) return
    for (const region of [node, ...node.querySelectorAll(REGIONS)]) if (region.matches(REGIONS)) note(region, region)
  }

  function tell(): void {
    const regions = [...changed]
    changed.clear()
    for (const [region, news] of regions) {
      const isInside = regions.some(([other]) => other !== region && other.contains(region) && isWhole(other))
      if (isInside || !region.isConnected || isSilent(region)) continue
      const text = sentenceOf(isWhole(region) ? [region] : outermost(news))
      // A region that is drawn anew with the same words has nothing new to say, until it has been empty.
      if (text !== '' && text !== said.get(region) && !ON_ITS_WAY.test(text)) say(shortened(text))
      said.set(region, text)
    }
  }

  // Pages give the keyboard to the heading of what they have just opened, and readers pass over it there.
  page.addEventListener('focusin', ({ target }) => {
    if (target instanceof Element && target.matches(HEADINGS)) say(shortened(sentenceOf([target])))
  })

  let isByEnter = false
  const noteKey = ({ key }: KeyboardEvent) => {
    isByEnter = key === 'Enter'
  }
  page.addEventListener('keydown', noteKey, true)

  new MutationObserver((changes) => {
    for (const { type, attributeName, target, addedNodes, removedNodes } of changes) {
      if (attributeName === 'aria-expanded' || attributeName === 'aria-selected') {
        // By then the keyboard is back, and the control shows what was chosen.
        if (target instanceof Element) setTimeout(tellChoice, COMES_TOGETHER_MS, target, isByEnter, say)
        continue
      }
      if (attributeName === 'aria-label' && target === page.activeElement) tellChange(target as Element, say)
      const region = (target instanceof Element ? target : target.parentElement)?.closest(REGIONS)
      if (type === 'childList') {
        for (const node of addedNodes) {
          if (region) note(region, node)
          else noteRegionsIn(node)
        }
        if (removedNodes.length > 0 && addedNodes.length === 0 && region && isWhole(region)) note(region, region)
      } else if (region) note(region, target)
      else if (type === 'attributes') noteRegionsIn(target)
    }
  }).observe(page, {
    subtree: true,
    childList: true,
    characterData: true,
    attributeFilter: ['hidden', 'aria-hidden', 'aria-busy', 'aria-label', 'aria-expanded', 'aria-selected'],
  })

  return () => {
    for (const region of page.querySelectorAll('[role="status"]')) {
      said.delete(region)
      note(region, region)
    }
  }
}
