// Opens the list of answers over a card, and closes whatever box is open.

import type { Direction } from '@quendal/design-system/deck-rules/directions'
import type { CardChoice } from '@quendal/design-system/deck-rules/records'
import { chooserRows } from '../chooser'
import type { SharedRun } from './shared-run'

export function runBoxes({ parts, latest, patch, changeAtOnce }: SharedRun) {
  /** Lists the options of one answer, or else all that no edge gives by itself. */
  function openChooser(answer?: CardChoice, direction: Direction | null = null): void {
    const { item, state, props } = latest.current
    if (!item || parts.busy || parts.stopDemo || state.box?.kind === 'part') return
    const rows = answer
      ? chooserRows(answer, direction)
      : [
          ...item.more.filter(({ hidden }) => !hidden).flatMap((more) => chooserRows(more, null)),
          ...(['up', 'left', 'right', 'down'] as const).flatMap((edge) => {
            const choice = item.answers[edge]
            return choice?.options && !choice.hidden ? chooserRows(choice, edge) : []
          }),
        ]
    if (rows.length === 0) return
    const start = Math.max(
      0,
      rows.findIndex((row) => row.answer.id === item.suggested),
    )
    patch({ box: { kind: 'chooser', item, title: answer?.label ?? props.labels.more, rows, start } })
  }

  const closeBox = () => changeAtOnce((before) => ({ ...before, box: null }))

  return { openChooser, closeBox }
}

export type RunBoxes = ReturnType<typeof runBoxes>
