import type { DeckView } from '@quendal/design-system/deck-answers/deck-controller'
import type { CardChoice, DeckItem } from '@quendal/design-system/deck-rules/records'

/** Whether a proposal still waits for its answer. */
export const isOpen = ({ state, setAside }: DeckView, { id, readOnly }: DeckItem): boolean =>
  !readOnly && state.answers[id] === undefined && !setAside.has(id)

/** What all of several proposals ask, so that it need stand there only once. */
export function sharedQuestion(items: readonly DeckItem[]): string | undefined {
  const kicker = items[0]?.kicker
  return items.length > 1 && kicker && items.every((item) => item.kicker === kicker) ? kicker : undefined
}

/** Whether a key, as `useListKeys` tells it, is one of the answer's own. */
export const isKeyOf = (
  { shortcut, shortcuts = [] }: Pick<CardChoice, 'shortcut' | 'shortcuts'>,
  key: string,
): boolean => [shortcut, ...shortcuts].some((own) => own?.toLowerCase() === key)
