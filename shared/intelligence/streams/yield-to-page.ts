interface PageScheduler {
  readonly scheduler?: { yield?(): Promise<void> }
}

/** Lets the page do other things first. A timer alone would wait for at least 4 ms each time. */
export function yieldToPage(): Promise<void> {
  const { scheduler } = globalThis as PageScheduler
  if (scheduler?.yield) return scheduler.yield()
  return new Promise((resolve) => {
    if (typeof MessageChannel === 'undefined') {
      setTimeout(resolve, 0)
      return
    }
    const { port1, port2 } = new MessageChannel()
    port1.onmessage = () => {
      port1.close()
      resolve()
    }
    port2.postMessage(null)
  })
}
