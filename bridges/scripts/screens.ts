import { isChatKey, type Tells } from '../contract/chat'
import { SCREEN_NAMES, SCREENS_METHODS } from '../contract/screens'

/** Built pages are local files too. The handlers, which know the whole path, check once more. */
function isShellScreen(): boolean {
  return SCREEN_NAMES.some((name) => location.pathname.endsWith(`/renderer/${name}.html`))
}

/** The desktop process's own key hook usually takes this key first; this catches the presses that skip it. */
function forwardChatKey(event: KeyboardEvent): void {
  const { key, ctrlKey: control, metaKey: meta, shiftKey: shift, altKey: alt } = event
  if (!event.isTrusted || !isChatKey({ key, control, meta, shift, alt })) return
  event.preventDefault()
  event.stopImmediatePropagation()
  bridgeWorld.tell('shortcut:chat' satisfies keyof Tells)
}

if (bridgeWorld.scheme === 'file:' && isShellScreen()) bridgeWorld.expose('companyApp', SCREENS_METHODS)
if (bridgeWorld.scheme === 'https:') addEventListener('keydown', forwardChatKey, true)
