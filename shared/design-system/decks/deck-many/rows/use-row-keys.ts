/*
 * Turns key presses into answers, moves, detail toggles and undo for the active row. A key is
 * tried first as an answer of that row, then as a move, then as Enter and last as undo, so an
 * answer's own key wins over J, K or Z. Presses with `isCommand` set skip all that and can only
 * undo.
 */
import type { DeckItem } from '@quendal/design-system/deck-rules/records'
import { isKeyOf } from '../item-facts'
import { type ListKey, useListKeys } from '../use-list-keys'
import type { ProposalRowsProps } from './props'
import { recordOf } from './use-row-answers'
import type { Rows } from './use-rows'

/** What each key does on the row that the person is at. */
export const ROW_KEYS = [
  { keys: 'J / K', does: 'Move' },
  { keys: 'Enter', does: 'Detail' },
  { keys: 'Esc', does: 'Close' },
  { keys: 'Z', does: 'Undo' },
]

const MOVES: Readonly<Record<string, 1 | -1>> = { j: 1, ArrowDown: 1, k: -1, ArrowUp: -1 }

/** The answer that a key gives at the row. */
function answerByKey(
  row: DeckItem,
  key: string,
  { proposalOf, answersOf }: Pick<ProposalRowsProps, 'proposalOf' | 'answersOf'>,
): string | undefined {
  // Named keys such as Enter or ArrowLeft are longer than one character, so they skip the offered
  // answers and can match only the row's left or right one.
  const proposal = key.length === 1 ? proposalOf(row.id) : undefined
  const offered = proposal ? answersOf(proposal).flatMap(({ id }) => recordOf(row, id) ?? []) : []
  const given = offered.find((answer) => isKeyOf(answer, key))
  const sideways = key === 'ArrowRight' ? row.answers.right : key === 'ArrowLeft' ? row.answers.left : null
  return (given ?? sideways)?.id
}

export function useRowKeys(props: ProposalRowsProps, rows: Rows): void {
  const { view, keyScope } = props
  const { root, active, answers, open, isBatchDone } = rows

  function press({ key, isCommand, element, act }: ListKey): void {
    if (isCommand) {
      if (key === 'z' && view.canUndo) act(answers.undo)
      return
    }
    const answerId = active && answerByKey(active, key, props)
    const by = MOVES[key]
    // A focused button or link keeps Enter for its own click; without this check the same press
    // would toggle the row too.
    const isOnControl = element !== root.current && element?.closest('button, a') != null
    if (active && answerId !== undefined) act(() => answers.press(active, answerId))
    else if (by && active) {
      // A held key goes on from row to row.
      act()
      rows.move(by)
    } else if (key === 'Enter' && !isOnControl) {
      // After a finished batch Enter brings the next one, but only while open rows remain;
      // otherwise it toggles the active row.
      act(() => (isBatchDone && open.length > 0 ? rows.nextBatch() : active && rows.toggle(active)))
    } else if ((key === 'z' || key === 'Backspace') && view.canUndo) act(answers.undo)
  }
  useListKeys({ root, scope: keyScope, press })
}
