import { type DirectiveItem, itemDescription, itemFacts, ownItemTitle } from '@quendal/content-ir/directives'

/** A card shows so many items at first. */
export const ITEMS_SHOWN = 3
/** In letters: a title, and the text beside it. */
const LONGEST_LINE = 80

function isShownWhole(item: DirectiveItem): boolean {
  const title = ownItemTitle(item) ?? ''
  const facts = itemFacts(item).map(({ value }) => value)
  const text = (facts.length === 0 && itemDescription(item)) || ''
  const shown = [title, ...facts, ...(`${title} ${text}`.length <= LONGEST_LINE ? [text] : [])]
  return Object.values(item).every((value) => !value || shown.includes(`${value}`.trim()))
}

/** Whether the card of new records shows all that they will hold. */
export const areShownWhole = (items: readonly DirectiveItem[]): boolean =>
  items.length <= ITEMS_SHOWN && items.every(isShownWhole)
