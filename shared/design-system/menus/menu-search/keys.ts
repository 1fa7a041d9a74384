type KeyFacts = Pick<KeyboardEvent, 'key' | 'ctrlKey' | 'metaKey' | 'altKey'>

/** Whether the key types a character. The space does not count: it presses what has the focus. */
export function isTypingKey(event: KeyFacts & { getModifierState?(key: 'AltGraph'): boolean }): boolean {
  const { key, ctrlKey, metaKey, altKey } = event
  if (key?.length !== 1 || key === ' ' || metaKey) return false
  if (!ctrlKey && !altKey) return true
  if (/[a-z0-9]/i.test(key)) return false
  return event.getModifierState?.('AltGraph') === true || (!ctrlKey && /Mac|iPhone|iPad/.test(navigator.platform))
}

/** Whether the key begins a composition, which should then go on in a field. */
export const isComposingKey = ({ key, keyCode, ctrlKey, metaKey }: KeyFacts & { keyCode?: number }): boolean =>
  (key === 'Process' || key === 'Dead' || keyCode === 229) && !ctrlKey && !metaKey
