// Which proposals are selected, and which of them stand there as tiles.
import type { DeckView } from '@quendal/design-system/deck-answers/deck-controller'
import type { DeckItem } from '@quendal/design-system/deck-rules/records'
import { isOpen, sharedQuestion } from '../item-facts'

/** The proposals that are named; with `all` every other one. */
export interface Selection {
  readonly all: boolean
  readonly ids: ReadonlySet<string>
}

export const ALL: Selection = { all: true, ids: new Set() }
export const NONE: Selection = { all: false, ids: new Set() }

export function toggled({ all, ids }: Selection, id: string): Selection {
  const next = new Set(ids)
  if (!next.delete(id)) next.add(id)
  return { all, ids: next }
}

/** The selection once these are answered. One of all goes on to hold whatever comes. */
export const withoutAnswered = (selection: Selection, answered: ReadonlySet<string>): Selection =>
  selection.all ? selection : { all: false, ids: new Set([...selection.ids].filter((id) => !answered.has(id))) }

/** `leaving` are the answered ones that still move out of sight. */
export function tilesOf(view: DeckView, { all, ids }: Selection, leaving: ReadonlySet<string> | undefined) {
  const open = view.items.filter((item) => isOpen(view, item))
  const isSelected = (item: DeckItem) => isOpen(view, item) && all !== ids.has(item.id)
  const selected = open.filter(isSelected)
  const shown = view.items.filter((item) => isOpen(view, item) || (!item.readOnly && leaving?.has(item.id)))
  return {
    open,
    selected,
    isSelected,
    shown,
    isAll: open.length > 0 && selected.length === open.length,
    isDone: open.length === 0 && view.items.some(({ readOnly }) => !readOnly),
    question: shown.every(({ text }) => text) ? sharedQuestion(shown) : undefined,
  }
}

export const nameOf = ({ text, kicker, id }: DeckItem): string => text || kicker || id
