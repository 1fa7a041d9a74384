import { isChatKey, type Tells } from '../contract/chat'
import { isScreenPath, SCREENS_METHODS } from '../contract/screens'

/** The desktop process's own key hook usually takes this key first; this catches the presses that skip it. */
function forwardChatKey(event: KeyboardEvent): void {
  const { key, ctrlKey: control, metaKey: meta, shiftKey: shift, altKey: alt } = event
  if (!event.isTrusted || !isChatKey({ key, control, meta, shift, alt })) return
  event.preventDefault()
  event.stopImmediatePropagation()
  bridgeWorld.tell('shortcut:chat' satisfies keyof Tells)
}

if (bridgeWorld.scheme === 'file:' && isScreenPath(location.pathname)) bridgeWorld.expose('companyApp', SCREENS_METHODS)
if (bridgeWorld.scheme === 'https:') addEventListener('keydown', forwardChatKey, true)
