import { onTestFinished, vi } from 'vitest'

/** Time stands still until the test moves it, and runs again when the test ends. */
export function stopClock(): void {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
}
