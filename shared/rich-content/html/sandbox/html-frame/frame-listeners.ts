type Listener = (message: unknown) => void

const listeners = new Map<MessageEventSource, Set<Listener>>()

function hear({ source, data }: MessageEvent): void {
  if (source) for (const listener of [...(listeners.get(source) ?? [])]) listener(data)
}

/** Hears what the page in this frame says, and no other. One listener of the window serves all frames. */
export function listenToFrame({ contentWindow }: HTMLIFrameElement, listener: Listener): () => void {
  if (!contentWindow) return () => {}
  if (listeners.size === 0) window.addEventListener('message', hear)
  const ofFrame = listeners.get(contentWindow) ?? new Set()
  listeners.set(contentWindow, ofFrame)
  ofFrame.add(listener)
  return () => {
    ofFrame.delete(listener)
    if (ofFrame.size === 0 && listeners.get(contentWindow) === ofFrame) listeners.delete(contentWindow)
    if (listeners.size === 0) window.removeEventListener('message', hear)
  }
}
