/** Answers the function that calls it off. */
export function afterTime(ms: number, run: () => void): () => void {
  const timer = setTimeout(run, ms)
  return () => clearTimeout(timer)
}

/**
 * The same, with a time that begins anew whenever the person comes back to this window: behind another one nobody reads
 * it. The keyboard may be in another page of the same window, so a pointer that moves here counts too.
 */
export function afterTimeInFront(ms: number, run: () => void): () => void {
  if (typeof window === 'undefined') return afterTime(ms, run)
  const waiting = new AbortController()
  const { signal } = waiting
  let pause: (() => void) | undefined
  const count = () => {
    pause ??= afterTime(ms, () => {
      waiting.abort()
      run()
    })
  }
  const stop = () => {
    pause?.()
    pause = undefined
  }
  signal.addEventListener('abort', stop)
  window.addEventListener('focus', count, { signal })
  window.addEventListener('pointermove', count, { signal })
  window.addEventListener('blur', stop, { signal })
  if (document.hasFocus()) count()
  return () => waiting.abort()
}
