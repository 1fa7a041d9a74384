import { onTestFinished, vi } from 'vitest'

/** Keeps what is written to the console at this level until the test ends, and prints none of it. */
export function consoleLines(level: 'debug' | 'info' | 'warn' | 'error'): unknown[][] {
  const lines: unknown[][] = []
  const spy = vi.spyOn(console, level).mockImplementation((...line) => void lines.push(line))
  onTestFinished(() => spy.mockRestore())
  return lines
}
