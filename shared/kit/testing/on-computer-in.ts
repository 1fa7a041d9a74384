import { onTestFinished, vi } from 'vitest'

/** Until the test ends, days and numbers are written as in that language and country: "de-CH". */
export function onComputerIn(language: string): void {
  vi.stubGlobal('navigator', { language })
  onTestFinished(() => void vi.unstubAllGlobals())
}
