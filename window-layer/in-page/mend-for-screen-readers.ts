import { CONTROL_MENDS, renameControl, renameGroup, watchSummaries } from './controls-for-screen-readers'
import { renew } from './renew-for-screen-readers'
import {
  isOfLeadIn,
  isWrittenIn,
  leadInAnew,
  makeParagraphs,
  sayFormula,
  TEXT_MENDS,
  withLayoutOf,
} from './texts-for-screen-readers'

/** Which elements, and what is done to each. Doing it again changes nothing. */
export type Mend = readonly [selector: string, mend: (element: Element) => void]

const MENDS = [...CONTROL_MENDS, ...TEXT_MENDS]

function mend(element: Element): void {
  for (const [selector, mendIt] of MENDS) if (element.matches(selector)) mendIt(element)
}

function mendAllIn(root: ParentNode & Node): void {
  for (const [selector, mendIt] of MENDS) {
    for (const element of root.querySelectorAll(selector)) if (!isWrittenIn(element)) mendIt(element)
  }
  makeParagraphs(root)
}

/** By then it is drawn. */
const PART_IS_SHOWN_MS = 150

/** What was laid out otherwise until a part of the page was complete has lost its place in it to readers. */
function renewWhenWhole(part: HTMLElement): void {
  if (!part.isConnected || part.ariaBusy === 'true' || part.contains(document.activeElement)) return
  renew(part)
}

function mendChanges(changes: readonly MutationRecord[]): void {
  leadInAnew(changes)
  const withNewTexts = new Set<Node>()
  for (const change of changes) {
    const { type, attributeName, target, addedNodes } = change
    if (attributeName === 'aria-busy') setTimeout(renewWhenWhole, PART_IS_SHOWN_MS, target)
    // A part that comes to fill the window is a dialog from then on, in which readers would say nothing.
    else if (attributeName === 'aria-modal') setTimeout(renew, PART_IS_SHOWN_MS, target)
    else if (!isOfLeadIn(change)) renameControl(target)
    if (attributeName === 'aria-label') sayFormula(target)
    if (type === 'attributes') continue
    renameGroup(target)
    // What came may have changed the element that it came into.
    if (target instanceof Element) mend(target)
    for (const node of addedNodes) {
      if (node instanceof Text) withNewTexts.add(target)
      if (!(node instanceof Element)) continue
      mend(node)
      mendAllIn(node)
    }
  }
  for (const around of withNewTexts) makeParagraphs(around)
}

/** Mends what stands in the document, and all that comes, before the reader can ask for it. */
export function mendForScreenReaders(page: Document): void {
  const mendPage = () => withLayoutOf([page], () => mendAllIn(page))
  mendPage()
  page.addEventListener('DOMContentLoaded', mendPage)
  new MutationObserver((all) => {
    const changes = all.filter(({ target }) => !isWrittenIn(target))
    const added = changes.flatMap(({ addedNodes }) => [...addedNodes])
    withLayoutOf(added, () => mendChanges(changes))
  }).observe(page, {
    subtree: true,
    childList: true,
    characterData: true,
    attributeFilter: ['aria-label', 'title', 'aria-busy', 'aria-modal'],
  })
  watchSummaries(page)
}
