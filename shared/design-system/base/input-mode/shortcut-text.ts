import { capitalize } from '@quendal/kit/capitalize'

export interface TapShortcut {
  /** Command on Apple systems, Control elsewhere. Either key matches on both. */
  readonly mod: boolean
  readonly shift: boolean
  readonly alt: boolean
  readonly key: string
}

type ShortcutEvent = Pick<KeyboardEvent, 'key' | 'metaKey' | 'ctrlKey' | 'altKey' | 'shiftKey' | 'target'>

const IS_APPLE =
  typeof navigator !== 'undefined' && /Mac|iPhone|iPad|iPod/.test(navigator.platform || navigator.userAgent)

export function parseTapShortcut(shortcut: string): TapShortcut {
  const parts = shortcut.toLowerCase().split('+')
  // "mod++" ends in the plus key, which the split has taken for a joint.
  const key = parts.pop() || '+'
  return { mod: parts.includes('mod'), shift: parts.includes('shift'), alt: parts.includes('alt'), key }
}

export function formatTapShortcut(shortcut: string): string {
  const { mod, shift, alt, key } = parseTapShortcut(shortcut)
  const modifiers = IS_APPLE ? [alt && '⌥', shift && '⇧', mod && '⌘'] : [mod && 'Ctrl', alt && 'Alt', shift && 'Shift']
  return [...modifiers.filter(Boolean), capitalize(key)].join(IS_APPLE ? '' : '+')
}

export function matchesTapShortcut(event: ShortcutEvent, shortcut: string): boolean {
  const { mod, shift, alt, key } = parseTapShortcut(shortcut)
  // Whether punctuation needs Shift depends on the keyboard's layout.
  const comparesShift = /^(?:[a-z0-9]|[a-z][a-z0-9]+)$/.test(key)
  return (
    (event.metaKey || event.ctrlKey) === mod &&
    event.altKey === alt &&
    (!comparesShift || event.shiftKey === shift) &&
    (mod || !takesTyping(event.target)) &&
    // The key events of an autofill carry no key.
    event.key?.toLowerCase() === key
  )
}

function takesTyping(target: EventTarget | null): boolean {
  const element = target as Partial<HTMLElement> | null
  return element?.isContentEditable === true || ['INPUT', 'TEXTAREA', 'SELECT'].includes(element?.tagName ?? '')
}
