import { isTouchHost } from '@quendal/design-system/input-mode'
import { isImeKey } from '@quendal/kit/keys'
import { useMediaQuery } from '@quendal/kit/media-query'

/** "send-other" is the second way to send while an answer runs: into it, or behind it. */
export type ComposerKeyIntent = 'send' | 'send-other' | 'stop-and-send' | 'new-line'

export interface ComposerKey {
  readonly key: string
  readonly shiftKey?: boolean
  readonly metaKey?: boolean
  readonly ctrlKey?: boolean
  readonly isComposing?: boolean
  readonly keyCode?: number
}

export interface ComposerKeyRules {
  readonly submitOnEnter?: boolean
  /** An answer runs, and there is more than one way to send. */
  readonly supportsRunModes?: boolean
}

/** What a key in a message means, as the hints at the send button say; nothing for all keys but Enter. */
export function composerKeyIntent(
  key: ComposerKey,
  { submitOnEnter = false, supportsRunModes = false }: ComposerKeyRules,
): ComposerKeyIntent | undefined {
  if (key.key !== 'Enter' || isImeKey(key)) return undefined
  if (!key.metaKey && !key.ctrlKey) return submitOnEnter && !key.shiftKey ? 'send' : 'new-line'
  if (!supportsRunModes) return 'send'
  if (key.shiftKey) return 'stop-and-send'
  return submitOnEnter ? 'send-other' : 'send'
}

export const submitsMessage = (intent: ComposerKeyIntent | undefined): boolean =>
  intent !== undefined && intent !== 'new-line'

interface EnterRules extends ComposerKeyRules {
  /** The caller takes Enter. */
  readonly isCallers: boolean
  /** The field has more than one line. */
  readonly hasLines: boolean
  readonly sends: boolean
  /** Enter sends with ⌘ or Ctrl. */
  readonly submitOnCmdEnter?: boolean
}

/** What a key does in a field; nothing where it does what it does in every text. */
export function enterAct(
  key: ComposerKey,
  { isCallers, hasLines, sends, submitOnCmdEnter = true, submitOnEnter }: EnterRules,
): 'tell-caller' | 'new-line' | 'send' | undefined {
  if (key.key !== 'Enter' || isImeKey(key)) return undefined
  const hasModifier = key.metaKey || key.ctrlKey
  if (isCallers) {
    if (key.shiftKey) return undefined
    if (!hasModifier) return 'tell-caller'
    return hasLines ? 'new-line' : undefined
  }
  if (!sends || (hasModifier && !submitOnCmdEnter)) return undefined
  return submitsMessage(composerKeyIntent(key, { submitOnEnter })) ? 'send' : undefined
}

/** Whether hints about keys help here: a finger has none. */
export function useKeyboardHint(): boolean {
  // Asked for its changes; a host can also turn out to be used by touch without it.
  const coarse = useMediaQuery('(pointer: coarse)')
  return !coarse && !isTouchHost()
}

type PressedKeys = Pick<KeyboardEvent, 'key' | 'metaKey' | 'ctrlKey' | 'altKey' | 'shiftKey'>

const isShortcut = ({ key, metaKey, ctrlKey, altKey, shiftKey }: PressedKeys, own: string): boolean =>
  key.toLowerCase() === own && (metaKey || ctrlKey) && !altKey && !shiftKey

export const isMenuShortcut = (event: PressedKeys): boolean => isShortcut(event, '.')

export const isUndo = (event: PressedKeys): boolean => isShortcut(event, 'z')

export const MENU_SHORTCUTS = 'Meta+. Control+.'
