// Marks stretches of a card's words, which are then answered on their own.
import { marksOf } from '@quendal/design-system/deck-rules/marks'
import { stepOfOps } from '@quendal/design-system/deck-rules/operations'
import type { DeckItem, DeckOp, PartMark } from '@quendal/design-system/deck-rules/records'
import { cardStepId } from '@quendal/design-system/deck-rules/steps'
import type { SharedRun } from './shared-run'
import type { RunSigns } from './signs'

export function runMarking({ controller, parts, latest, patch }: SharedRun, { putBack }: RunSigns) {
  function openPart(word: number): void {
    const { item, props, state } = latest.current
    clearTimeout(parts.wordTap)
    if (!item || props.editParts === false || parts.busy || parts.stopDemo || state.locked || state.box) return
    putBack()
    patch({ box: { kind: 'part', item, start: word, end: word }, touched: cardStepId(item.id) })
  }

  /** The first word of the card's first mark, else its first word. */
  const firstMark = (item: DeckItem) => marksOf(controller.read().state, item)[0]?.start ?? 0

  function changeParts(item: DeckItem, marks: readonly PartMark[]): void {
    const op: DeckOp = { kind: 'parts', itemId: item.id, parts: marks }
    void controller.commit(stepOfOps(controller.read().state, [op], () => item))
  }

  return { openPart, firstMark, changeParts }
}
