let pressInProgress: PointerEvent | undefined

/** The pointer-down of the press in progress, for code that starts too late to have heard it. */
export const earlyPress = (): PointerEvent | undefined => pressInProgress

const isPrimary = (event: PointerEvent) => (event.pointerType === 'mouse' ? event.button <= 0 : event.isPrimary)

function forget(): void {
  pressInProgress = undefined
}

/** Keeps `earlyPress` current until the answered function is called. */
export function watchEarlyPress(): () => void {
  if (typeof window === 'undefined') return forget
  const watching = new AbortController()
  const options = { capture: true, signal: watching.signal }
  const keep = (event: PointerEvent) => {
    pressInProgress = isPrimary(event) ? event : undefined
  }
  window.addEventListener('pointerdown', keep, options)
  // Listeners of their own, so that one watch that ends takes nothing from another.
  for (const type of ['pointerup', 'pointercancel']) window.addEventListener(type, () => forget(), options)
  return () => {
    watching.abort()
    forget()
  }
}
