import type { KeyQuestion, Keys } from '../../wire'

const KEY_NAMES: Readonly<Record<string, string>> = { plus: '+', space: ' ', esc: 'escape', return: 'enter' }

/** Reads a shortcut such as "CmdOrCtrl+Shift+R". */
export function parseShortcut(shortcut: string, system: NodeJS.Platform): Keys {
  const parts = shortcut.toLowerCase().split(/\+(?!$)/)
  const key = parts.pop() ?? ''
  const has = (...names: readonly string[]) => names.some((name) => parts.includes(name))
  const either = has('cmdorctrl', 'commandorcontrol')
  return {
    key: KEY_NAMES[key] ?? key,
    control: has('ctrl', 'control') || (either && system !== 'darwin'),
    meta: has('cmd', 'command', 'meta', 'super') || (either && system === 'darwin'),
    shift: has('shift'),
    alt: has('alt', 'option'),
  }
}

export function isPressed(keys: Keys, press: KeyQuestion['press']): boolean {
  if (press.control !== keys.control || press.meta !== keys.meta || press.alt !== keys.alt) return false
  const typed = press.key.toLowerCase()
  if (press.shift === keys.shift && typed === keys.key) return true
  // Some keyboards need Shift for a sign or a digit; and "=" stands for the "+" above it.
  return !keys.shift && /^[^\p{L}]$/u.test(keys.key) && (typed === keys.key || (typed === '=' && keys.key === '+'))
}
