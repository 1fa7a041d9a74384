import { onTestFinished } from 'vitest'
import { registerToast, type ToastHost } from '../notices/notify'

const LEVELS = ['message', 'success', 'info', 'warning', 'error', 'dismiss'] as const

/** Registers a toast host with these methods for the running test. Answers its calls, as `[method, ...arguments]`. */
export function recordToasts(methods: readonly (keyof ToastHost)[] = LEVELS): unknown[][] {
  const calls: unknown[][] = []
  const record =
    (method: string) =>
    (...args: unknown[]) =>
      void calls.push([method, ...args])
  onTestFinished(registerToast(Object.fromEntries(methods.map((method) => [method, record(method)]))))
  return calls
}
