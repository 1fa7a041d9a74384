import { vi } from 'vitest'

/** Keeps the console silent for a test, and answers the first argument of each line by level. */
export function heardConsole(): Record<'error' | 'warn' | 'info', unknown[]> {
  const heard = { error: [] as unknown[], warn: [] as unknown[], info: [] as unknown[] }
  for (const level of ['error', 'warn', 'info'] as const) {
    vi.spyOn(console, level).mockImplementation((line) => void heard[level].push(line))
  }
  return heard
}
