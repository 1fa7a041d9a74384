import type { CellMove } from '@quendal/data-table/model/grid/move-cell'
import { isTypingKey } from '@quendal/design-system/menu-search/keys'

type CellKeyAction =
  | { readonly kind: 'move' | 'extend'; readonly move: CellMove }
  | { readonly kind: 'editSeeded'; readonly seed: string }
  | {
      readonly kind:
        | 'edit'
        | 'selectRow'
        | 'selectColumn'
        | 'selectAll'
        | 'fillDown'
        | 'clearCell'
        | 'escape'
        | 'copy'
        | 'cut'
        | 'paste'
        | 'undo'
        | 'redo'
    }

interface CellKey {
  readonly key: string
  readonly ctrlKey: boolean
  readonly metaKey: boolean
  readonly shiftKey: boolean
  readonly altKey: boolean
  getModifierState?(key: 'AltGraph'): boolean
}

/** What the key does alone, and with Ctrl or Meta. */
const MOVES: Readonly<Record<string, readonly [CellMove, CellMove]>> = {
  ArrowUp: ['up', 'gridStart'],
  ArrowDown: ['down', 'gridEnd'],
  ArrowLeft: ['left', 'rowStart'],
  ArrowRight: ['right', 'rowEnd'],
  Home: ['rowStart', 'gridStart'],
  End: ['rowEnd', 'gridEnd'],
}
const MIRRORED: Readonly<Record<string, string>> = { ArrowLeft: 'ArrowRight', ArrowRight: 'ArrowLeft' }

const LETTERS = {
  a: 'selectAll',
  d: 'fillDown',
  c: 'copy',
  x: 'cut',
  v: 'paste',
  y: 'redo',
} as const

/** What a key does in a grid of cells. The arrows follow the eye, also where the page runs from right to left. */
export function cellKeyAction(event: CellKey, isRightToLeft = false): CellKeyAction | undefined {
  const { key, shiftKey } = event
  const mod = event.ctrlKey || event.metaKey
  // Opens a list of choices, as everywhere.
  if (key === 'ArrowDown' && event.altKey) return { kind: 'edit' }
  const moves = MOVES[(isRightToLeft && MIRRORED[key]) || key]
  if (moves) return { kind: shiftKey ? 'extend' : 'move', move: moves[mod ? 1 : 0] }
  switch (key) {
    case 'Tab':
      return { kind: 'move', move: shiftKey ? 'prevCell' : 'nextCell' }
    case 'Enter':
    case 'F2':
      return { kind: 'edit' }
    case ' ':
      return { kind: shiftKey ? 'selectRow' : mod ? 'selectColumn' : 'edit' }
    case 'Escape':
      return { kind: 'escape' }
    case 'Delete':
    case 'Backspace':
      return { kind: 'clearCell' }
  }
  if (mod && !event.altKey) {
    const letter = key.toLowerCase()
    if (letter === 'z') return { kind: shiftKey ? 'redo' : 'undo' }
    const kind = Object.hasOwn(LETTERS, letter) ? LETTERS[letter as keyof typeof LETTERS] : undefined
    if (kind) return { kind }
  }
  return isTypingKey(event) ? { kind: 'editSeeded', seed: key } : undefined
}
