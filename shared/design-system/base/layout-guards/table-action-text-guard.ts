import { type LayoutGuard, startLayoutGuard } from './guard-loop'
import { elementsBetween, excerptOf, isDisplayed, isPositioned, textNodesIn } from './texts'

const isHidden = (element: Element) =>
  element.classList.contains('sr-only') ||
  element.getAttribute('aria-hidden') === 'true' ||
  !isDisplayed(element) ||
  getComputedStyle(element).visibility !== 'visible'

/** The text that can be seen in a strip of a row's actions, which should hold icons only. */
export function findTableActionText(element: HTMLElement): string | undefined {
  const texts = textNodesIn(element).filter((text) => {
    const between = elementsBetween(text, element)
    return ![...between, element].some(isHidden) && !between.some(isPositioned)
  })
  return excerptOf(texts.map(({ data }) => data).join(' ')) || undefined
}

const GUARD: LayoutGuard = {
  name: 'table-action-text-guard',
  selector: '[data-orvek-table-row-actions], [data-orvek-table-custom-actions]',
  noun: 'strip',
  mark: 'data-orvek-action-text-violation',
  find(strip) {
    const text = findTableActionText(strip)
    return (
      text &&
      `a table row action shows text "${text}" — row actions are icons only: put the words in ariaLabel + tooltip (TapTargetButtonTransparent, or rowActions descriptors).`
    )
  },
}

/** A check for developers: outlines the actions of table rows that show words. Answers what stops it. */
export const enableTableActionTextGuard = (options: { root?: Document | Element } = {}): (() => void) =>
  startLayoutGuard(GUARD, options.root)
