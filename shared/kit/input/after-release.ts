const GESTURE_ENDS = ['pointerup', 'pointercancel', 'pointermove', 'keyup', 'blur'] as const

/**
 * Runs this in the turn after what is being pressed now is released, so that the click still finds its control. Answers the
 * function that ends the waiting.
 */
export function afterRelease(run: () => void): () => void {
  const listening = new AbortController()
  let timer: ReturnType<typeof setTimeout> | undefined
  const release = (event: Event) => {
    // These listeners capture their events, and so also hear whenever an element loses the focus.
    if (event.type === 'blur' && event.target !== window) return
    // The system's own menus keep the release to themselves. The pointer then comes back without a button down.
    if (event.type === 'pointermove' && (event as PointerEvent).buttons !== 0) return
    listening.abort()
    timer = setTimeout(run)
  }
  for (const type of GESTURE_ENDS) window.addEventListener(type, release, { capture: true, signal: listening.signal })
  return () => {
    listening.abort()
    clearTimeout(timer)
  }
}
