/** Notes whether the page is hidden at any time until `stop` is called. */
export function watchHidden(): { wasHidden(): boolean; stop(): void } {
  const page = globalThis.document
  const isHidden = () => page?.visibilityState === 'hidden'
  let hidden = isHidden()
  const note = () => {
    hidden ||= isHidden()
  }
  page?.addEventListener('visibilitychange', note)
  return { wasHidden: () => hidden, stop: () => page?.removeEventListener('visibilitychange', note) }
}

/** Settles at once when the page is visible, else when it is again. */
export function whenVisible(): Promise<void> {
  const page = globalThis.document
  return new Promise((resolve) => {
    function look(): void {
      if (page?.visibilityState === 'hidden') return
      page?.removeEventListener('visibilitychange', look)
      resolve()
    }
    page?.addEventListener('visibilitychange', look)
    look()
  })
}
