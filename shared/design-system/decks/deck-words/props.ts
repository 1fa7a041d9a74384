/*
 * The contract between the part screen and its host, used by usePart and the chips as well. The
 * item, its parts and the deck's state come in; changes go out through the callbacks.
 */
import type { CategoryRow } from '@quendal/design-system/deck-answers/source'
import type { DeckItem, DeckRules, DeckState, EdgeMap, PartMark } from '@quendal/design-system/deck-rules/records'
import type { DeckLabels } from '@quendal/design-system/deck-rules/texts'
import type { WordRange } from './word-selection'

export interface PartScreenProps {
  item: DeckItem
  parts: readonly PartMark[]
  keyMap: EdgeMap
  state: DeckState
  rules: DeckRules
  labels: DeckLabels
  /**
   * Both ends are included. If its start lies in a part, that whole part opens.
   */
  initial: WordRange
  categories: readonly string[]
  rows?: readonly CategoryRow[]
  allowNewCategories: boolean
  onPlace(mark: PartMark): void
  onForget(range: WordRange): void
  onCategoryAnswer(name: string, answer: string, row: string | undefined): void
  onClose(): void
  announce(text: string): void
}
