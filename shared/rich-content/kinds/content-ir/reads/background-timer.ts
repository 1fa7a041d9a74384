import { pageWindow } from '@quendal/kit/page-window'

/** A timer that never keeps a server alive. Answers what stops it. */
export function backgroundTimer(run: () => void, delayMs: number): () => void {
  const timer: unknown = setTimeout(run, delayMs)
  if (typeof timer === 'object' && timer !== null && 'unref' in timer) (timer as { unref(): void }).unref()
  return () => clearTimeout(timer as ReturnType<typeof setTimeout>)
}

/** Runs once when the network is back. A read that was given up has its next chance then. */
export function whenNetworkReturns(run: () => void): void {
  pageWindow()?.addEventListener('online', run, { once: true })
}
