import { afterAll, vi } from 'vitest'

// Test files share a process, which spares each of them its start and its libraries. They must not notice each other: a
// file gets modules of its own, and nothing that an earlier one has left on the global object.
vi.resetModules()
for (const key of Object.getOwnPropertySymbols(globalThis)) {
  if (/^@?(quendal|orvek)\b/.test(Symbol.keyFor(key) ?? '')) Reflect.deleteProperty(globalThis, key)
}

afterAll(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
  vi.unstubAllEnvs()
})
