/*
 * Builds the "Line up" submenu, which aligns boxes or spaces them evenly through the host's
 * `lineUp`. The two tables pair each operation with its label, and their order is the order in the
 * menu. The boxes are those given when the submenu was built, so a later change of selection
 * doesn't alter what is moved.
 */
import type { Node } from '@xyflow/react'
import type { AlignOperation, DistributeOperation, GraphVerbs, MenuEntry } from './menu'

const ALIGNMENTS: readonly (readonly [AlignOperation, string])[] = [
  ['left', 'Left edges'],
  ['center', 'Centres'],
  ['right', 'Right edges'],
  ['top', 'Top edges'],
  ['middle', 'Middles'],
  ['bottom', 'Bottom edges'],
]

const SPACINGS: readonly (readonly [DistributeOperation, string])[] = [
  ['horizontal', 'Space evenly across'],
  ['vertical', 'Space evenly down'],
]

/** Nothing with fewer than two boxes. */
export function lineUpSubmenu(nodes: readonly Node[], lineUp: GraphVerbs['lineUp']): MenuEntry | undefined {
  if (!lineUp || nodes.length < 2) return undefined
  return {
    kind: 'submenu',
    id: 'line-up',
    label: 'Line up',
    items: [
      ...ALIGNMENTS.map(([align, label]): MenuEntry => {
        return { kind: 'item', id: `line-up:${align}`, label, onSelect: () => lineUp({ align }, nodes) }
      }),
      { kind: 'separator', id: 'line-up:sep' },
      ...SPACINGS.map(([distribute, label]): MenuEntry => {
        const entry = { kind: 'item', id: `line-up:space-${distribute}`, label } as const
        const onSelect = () => lineUp({ distribute }, nodes)
        // Two boxes have a single gap between them, so there is nothing to even out. The entries
        // stay visible but disabled, with the reason.
        return nodes.length > 2
          ? { ...entry, onSelect }
          : { ...entry, onSelect, disabled: true, disabledReason: 'Select 3 or more' }
      }),
    ],
  }
}
